/*
 * Plays two notices as coroutines, one for placing pawns and one for an ordinary turn, each on its
 * own canvas group. Summoning shows a large title, waits for a tap or for time to pass, and then
 * moves the title up, where it stays as a heading. From then on _isHeading is set, and changes in
 * the placing rewrite that heading through sayPlacing. Turn clears away what is left of the
 * heading before it shows its own text. Each raises its completed event when it has played to its
 * end.
 */
#include "game/UI/HUD/TurnNotice.h"

#include "engine/base/Platform.h"
#include "engine/base/Screen.h"
#include "engine/motion/TransformTweens.h"
#include "game/Kit/Sides/Sides.h"

namespace tindlewick::hud {

COMPONENT(TurnNotice, MatchWidget)

static Tween scaleTo(Component& of, float scale, float seconds, Ease easing) {
    return tweenLocalScale(of.transform(), vec3(scale), seconds).ease(easing);
}

// Read before Summoning first moves the title up, since every later placing starts again from
// here.
void TurnNotice::Created() { _mainTextDefaultAnchoredPosition = _summonText->rect().at(); }

void TurnNotice::Init() {
    resetSummoning();
    resetTurn();
}

void TurnNotice::resetSummoning() {
    _background->setAlpha(0);
    _headingPlate->setAlpha(0);
    _key->setAlpha(0);
    // Turn takes a scale above 0 as the sign that a heading is still there, so the scale has to go
    // back to 0 and not the alpha alone.
    _summonText->transform().setLocalScale(vec3(0));
    _summonText->rect().setAt(_mainTextDefaultAnchoredPosition);
    _summonText->setAlpha(0);
    _subText->setAlpha(0);
}
void TurnNotice::resetTurn() { _turnTextContainer->transform().setLocalScale(vec3(0)); }

bool TurnNotice::isTurnKnown() const {
    // After a reconnect the notice is left out if the same player is still active. Then its
    // completed event doesn't come either. If the turn has passed on in the meantime, it is
    // announced as usual.
    return _matchSubsystem->DidReconnect()
           && match().activePlayer() == _matchSubsystem->lastActivePlayerBeforeReconnect();
}

void TurnNotice::say(Text& label, const LocalizedString& own, const LocalizedString& opponent) const {
    bool isOwn = match().isPlayerTurn();
    label.SetRef(isOwn ? own : opponent);
    // Takes over the alpha the label has now, so that a new text neither shows a hidden label nor
    // breaks into a fade.
    label.setColor((isOwn ? _playerMainTextColor : _opponentMainTextColor).withAlpha(label.color().a));
}

Task<> TurnNotice::clearHeading() {
    _key->setAlpha(0);
    _subText->tweenAlpha(0, _subTextFadeOutDuration);
    _headingPlate->tweenAlpha(0, _mainTextScaleDownDuration);
    scaleTo(*_summonText, 0, _mainTextScaleDownDuration, Ease::OutQuint);
    // Only this fade is waited for. The scale and the plate take just as long, while the smaller
    // text has a duration of its own.
    co_await _summonText->tweenAlpha(0, _mainTextScaleDownDuration).ease(Ease::OutQuint);
}

Task<> TurnNotice::Summoning() {
    co_await scope.join();
    if (isTurnKnown()) co_return;
    const bool isLesson = match().type() == match::MatchType::Tutorial;    // that says itself what comes next
    co_await WaitFor::Frames(1);    // whoever else hears of the new turn switches the board on first
    // Stays off until finishSummoning, which both ways out below this line go through.
    _inputSubsystem->SetGameplayInputActive(false);
    _summonCanvasGroup->setAlpha(1);
    _turnCanvasGroup->setAlpha(0);
    resetTurn();
    // Keeps HandleGhostsChanged from rewriting the title while it is being announced, and makes
    // sayPlacing pass over a pawn chosen earlier.
    _isHeading = false;
    co_await clearHeading();
    const bool isFirst = pawnsOf(match(), match().activePlayer()).size() < 2;    // the commander stands there already
    // In a lesson a later placing has no title of its own: the old one is cleared and the input
    // comes back at once.
    if (isLesson && !isFirst) co_return finishSummoning();

    _summonText->rect().setAt(_mainTextDefaultAnchoredPosition);
    sayPlacing();
    bool isMobile = Application::current().platform().kind() != Platform::Kind::Desktop;
    _subText->SetRef(isMobile ? _tabToContinueText : _clickToContinueText);
    _background->tweenAlpha(_backgroundFadeTarget, _backgroundFadeInDuration);
    // The title starts while the background is still fading in: with the defaults after 0.25 * 0.5
    // = 0.125 seconds.
    co_await WaitFor::Seconds(_backgroundFadeInDuration * _mainTextScaleUpStartBackgroundFadeDurationPercentage);
    auto tapped = _inputSubsystem->UI().ClickOrTap();    // who has read the title needn't wait for the hint
    scaleTo(*_summonText, _mainTextSummoningScale, _mainTextScaleUpDuration, Ease::OutBack);
    _summonText->tweenAlpha(1, _mainTextScaleUpDuration);
    co_await WaitFor::Seconds(_mainTextScaleUpDuration * _subTextFadeInStartMainTextScaleUpDurationPercentage);
    if (isLesson) co_await WaitFor::Seconds(_stillFrameDuration);
    else {
        if (isFirst) co_await _subText->tweenAlpha(1, _subTextFadeInDuration);
        co_await WaitFor::Frames(1);
        // Delay counts in milliseconds. By default the first placing waits up to 3000 and a later
        // one, which shows no hint, up to 1000.
        co_await Race({tapped, Delay(int(1000 * (isFirst ? _patience : _stillFrameDuration)))});    // time runs
    }

    // The phase may have ended during the waits, and then the sound would come too late.
    if (match().isInPlacingPhase()) audio::AudioController::PlayEffect(_summonSound);
    _background->tweenAlpha(0, _backgroundFadeOutDuration);
    _headingPlate->tweenAlpha(1, _mainTextMoveDuration);
    _subText->tweenAlpha(0, _subTextFadeOutDuration);
    scaleTo(*_summonText, _mainTextTopCenterScale, _mainTextScaleDownDuration, Ease::OutQuint);
    auto& title = _summonText->rect();
    // Half the height of the notice less half that of the title: 1000 and 100 give 500 - 50 = 450,
    // to which the offset is added.
    float top = find<Rect>()->height() / 2 - title.height() / 2 + _mainTextTopCenterOffset;
    co_await tweenTo([&title] { return title.at().y; }, [&title](float y) { title.setAtY(y); }, top,
                     _mainTextMoveDuration)
        .target(&title)
        .ease(Ease::OutBack);
    finishSummoning();
}

void TurnNotice::Follow(match::EventBus& events) {
    followGhosts(events, this, [this] { HandleGhostsChanged().forget(); });
    events.Placing.OnPawnSelected.add(this, [this](auto& pawn) {
        _chosen = pawn;
        HandleGhostsChanged().forget();
    });
    events.Placing.OnPointed.add(this, [this](bool isPointed) {
        _isPointed = isPointed;
        HandleGhostsChanged().forget();
    });
    events.Placing.OnPawnDeselected.add(this, [this](auto& pawn) {
        // Compares the ids, so that the deselection of an earlier pawn doesn't drop the one chosen
        // since.
        if (_chosen && _chosen->id == pawn.id) _chosen.reset();
        HandleGhostsChanged().forget();
    });
}

Task<> TurnNotice::HandleGhostsChanged() {
    co_await scope.join();
    co_await WaitFor::Frames(1);
    // Asked after the frame has passed, because the turn or the phase may have changed in it.
    if (_isHeading && match().isInPlacingPhase() && match().isPlayerTurn()) sayPlacing();
}

// What comes next: to choose somebody, to put him somewhere, or to summon those who stand there.
void TurnNotice::sayPlacing() {
    const bool isFirst = pawnsOf(match(), match().activePlayer()).size() < 2;    // the commander stands there already
    // Ghosts are those already put on the board but not yet summoned. With 3 placements and 1
    // ghost, 2 are missing.
    const int missing = match().placements() - int(ghostsOf(match(), match().player()).size());
    const bool isChosen =
        _isHeading && _chosen && !_chosen->name.empty() && match().type() != match::MatchType::Tutorial;
    const bool isTouch = Application::current().get<Screen>().isTouch;    // a finger is there already
    _key->setAlpha(isChosen && _isPointed && missing > 0 ? 1.f : 0.f);
    _summonText->SetSubstitution("{amount}", std::to_string(missing));
    _summonText->SetSubstitution("{name}", isChosen ? _chosen->name : "");
    // The first case that fits wins. With nobody missing the title speaks of summoning, even if a
    // pawn is still chosen. In the other side's turn none of these is used, but the last text.
    say(*_summonText,
        missing < 1              ? _playerSummonedText
        : isChosen && _isPointed ? (isTouch ? _playerReleaseText : _playerClickText)
        : isChosen               ? _playerChosenText
        : isFirst                ? _playerSummonText
                                 : _playerSummonAgainText,
        _opponentSummonText);
}

void TurnNotice::finishSummoning() {
    // Set before the event is raised, so that whoever hears it finds the heading and the input
    // ready.
    _isHeading = true;
    _inputSubsystem->SetGameplayInputActive(true);
    OnSummoningNoticeCompleted();
}

Task<> TurnNotice::Turn() {
    co_await scope.join();
    if (isTurnKnown()) co_return;
    // A heading left from placing fades out first; hiding its canvas group right away would cut it
    // off.
    if (_summonText->transform().localScale().x > 0) co_await clearHeading();
    _isHeading = false;
    _summonCanvasGroup->setAlpha(0);
    _turnCanvasGroup->setAlpha(1);
    // Done once the group is hidden, so that nobody sees the parts jump back.
    resetSummoning();

    say(*_turnText, _playerTurnText, _opponentTurnText);
    bool isOwn = match().isPlayerTurn();
    _turnTextBackdrop->setColor(isOwn ? _playerTurnBackdropColor : _opponentTurnBackdropColor);
    audio::AudioController::PlayEffect(isOwn ? _turnSound : _opponentTurnSound);
    co_await scaleTo(*_turnTextContainer, _mainTextTurnScale, _mainTextScaleUpDuration, Ease::OutBack);
    co_await WaitFor::Seconds(_stillFrameDuration);
    // Fades the group and not the text, which keeps its size until resetTurn. The next Turn sets
    // the group's alpha back to 1.
    co_await _turnCanvasGroup->tweenAlpha(0, _mainTextFadeOutDuration);
    resetTurn();
    OnTurnNoticeCompleted();
}

}
