/*
 * Brings and hides the panels around the board as the match moves on. Start hides them, and Follow
 * ties the events of one match to the handlers. A turn change runs through HandleTurnChanged to
 * announce, whose notice must pass before the cards for placing appear. Choosing and aiming at
 * pawns go through show and hide, which share the two pawn panels. At the end leave empties the
 * screen before the results come up, and when the subsystem holds another match, LateUpdate
 * replaces the whole object.
 */
#include "game/UI/HUD/HeadUpDisplay.h"

#include "game/Board/Board.h"
#include "game/Board/Entities/Overhead/PawnOverhead.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Core/Match/TutorialMatch.h"
#include "game/Kit/Platforms.h"
#include "game/Kit/Popovers/Popover.h"
#include "game/UI/HUD/VersusScreen.h"
#include "game/UI/MatchResult/MatchSummaryController.h"
#include "game/UI/Picking/PickingPhase.h"
#include "game/UI/Settings/SettingsController.h"

namespace tindlewick::hud {

COMPONENT(HeadUpDisplay, MatchWidget)

static void bring(Panel& panel, bool visible) {
    // Acts only on a difference, so handlers that run at turn after turn can ask for the same
    // state again without starting another Show or Hide.
    if (panel.isVisible() != visible) (visible ? panel.Show(false) : panel.Hide(false)).forget();
}

static void play(PlayerDisplay& display, match::Emote emote) {
    // An emote for a hidden display is dropped, not kept until it appears.
    if (display.isVisible()) display.emote().Play(emote);
}

static SceneObject* topLevel() {
    // Null while there is no top-level canvas. What hangs there isn't below this object, so a
    // search through the display's own children doesn't find it.
    auto& canvas = Application::current().get<kit::TopLevel>().canvas;
    return canvas ? &canvas->object() : nullptr;
}

Task<> HeadUpDisplay::Start() {
    _matchSubsystem->SetHeadUpDisplay(this);
    _turnNotice->Init();
    // Nothing is shown before its time: HandleTurnChanged and showPlacing bring these panels when
    // the phase asks for them, and the pawn events bring the pawn panels.
    for (Panel* panel : std::initializer_list<Panel*>{
             _leftPlayerDisplay.get(), _rightPlayerDisplay.get(), _armoryDisplay.get(), _leftPawnDisplay.get(),
             _rightPawnDisplay.get(), _turnDisplay.get(), _settings.get(), _flames.get()})
        panel->Hide(true).forget();
    for (auto& display : {_leftPlayerDisplay, _rightPlayerDisplay}) display->emote().Hide(true).forget();
    _turnNotice->Hide();
    return MatchWidget::Start();
}

// A match that takes the place of this one is shown by a display of its own.
void HeadUpDisplay::LateUpdate() {
    makeRoom();
    auto* match = _matchSubsystem->match();
    // _followed has a value only after Follow, so a display that was never tied to a match isn't
    // replaced. While the subsystem has no match at all, the old display stays.
    if (!_followed || !match || match == _followed->get()) return;
    // Emptied first, so that another LateUpdate before the object is gone can't create a second
    // successor.
    _followed.reset();
    Instantiate(library().get("HUD/HeadUpDisplay"), object().parent());
    Destroy(&object());
}

// On a long phone an opened panel reaches up to the opponent: the buttons stand beside him there, and he is brief.
void HeadUpDisplay::makeRoom() {
    const bool isLow = find<Rect>()->height() < _lowScreen;
    // The buttons are moved only when the screen crosses the limit, not in each frame. With the
    // default of 1180 a height of 1179 counts as low and 1180 doesn't.
    if (isLow != _isLow) {
        _isLow = isLow;
        _buttons->setColumns(isLow ? 1 : 2);
        _buttons->find<Rect>()->setAt(isLow ? _besideOpponent : _belowOpponent);
    }
    // The opponent's units give way in one case only: a low screen with the right pawn panel
    // visible and unfolded. Folding or hiding that panel brings them back in the next frame.
    const bool hasRoom = !isLow || !_rightPawnDisplay->isVisible() || _rightPawnDisplay->isFolded();
    if (_opponentsUnits->isActiveSelf() != hasRoom) _opponentsUnits->setActive(hasRoom);
}

void HeadUpDisplay::Follow(match::EventBus& events) {
    // Remembered for LateUpdate, which compares it with the match that the subsystem holds then.
    _followed = &match();
    events.Gameplay.OnTurnChanged.add(this, &HeadUpDisplay::HandleTurnChanged);
    // The panels begin to leave before the result arrives. HandleMatchEnded calls leave again,
    // which then takes only those that are still visible.
    events.Gameplay.OnPreEnd.add(this, [this](auto&) { leave().forget(); });
    events.Gameplay.OnEnded.add(this, &HeadUpDisplay::HandleMatchEnded);
    events.Gameplay.OnResultUpdated.add(this, &HeadUpDisplay::HandleResultUpdated);
    events.Messages.OnEmoteSent.add(this, [this](match::Emote emote) { play(*_leftPlayerDisplay, emote); });
    events.Messages.OnEmoteReceived.add(this, [this](match::Emote emote) { play(*_rightPlayerDisplay, emote); });
    events.Pawns.OnSelected.add(this, &HeadUpDisplay::HandlePawnSelected);
    events.Pawns.OnDeselected.add(this, &HeadUpDisplay::HandlePawnDeselected);
    events.Pawns.OnTargeted.add(this, &HeadUpDisplay::HandlePawnTargeted);
    events.Pawns.OnUntargeted.add(this, &HeadUpDisplay::HandlePawnUntargeted);
}

Task<> HeadUpDisplay::Introduce() {
    co_await scope.join();
    Ref<VersusScreen> screen = Instantiate<VersusScreen>(*_versusPrefab, topLevel());
    auto commander = [this](wire::Player player) { return match().GetPlayerInfo(player)->commander.type; };
    screen->Init(commander(match().player()), commander(match().opponent()));
    co_await screen->Show();
    // Show has been awaited in full by now, so the commanders are seen even if the preparation is
    // already over; in that case the screen goes at once.
    co_await While([this] { return match().isInPreparationPhase(); }, 0);
    co_await screen->Hide();
    Destroy(&screen->object());
}

// ---- picking ------------------------------------------------------------------------------------------------------
Task<> HeadUpDisplay::BeginPicking() {
    if (_picking) co_return _picking->Refresh();
    // Stored before Show is awaited: a second call during the showing finds it and refreshes it
    // instead of creating another screen.
    _picking = Instantiate<picking::PickingPhase>(*_pickingPhasePrefab, &object());
    co_await _picking->Show();
}

Task<> HeadUpDisplay::EndPicking(int countdown) {
    // A reference of its own to the screen that is being hidden, to be tested again after the
    // wait, when that screen may be gone.
    auto picking = _picking;
    if (!picking) co_return;
    auto hiding = picking->Hide(countdown);
    co_await IPromise(hiding).settled();
    if (!picking) co_return;    // a match that goes on after a break doesn't wait for the countdown
    Destroy(&picking->object());
    // HandleTurnChanged waits for this to become empty before it brings the panels of the turn.
    _picking = nullptr;
}

// ---- turns --------------------------------------------------------------------------------------------------------
Task<> HeadUpDisplay::HandleTurnChanged() {
    co_await scope.join();
    if (match().isInPickingPhase()) co_return;
    // The event can come before the match has started or while the picking screen still counts
    // down; the panels wait for both, so they don't appear around that screen.
    co_await Until([this] { return match().started() && !_picking; }, 0);

    _leftPlayerDisplay->Init(match().player());
    // An open panel of the chosen pawn goes first: the player's own display isn't brought beside
    // it.
    if (!_leftPawnDisplay->isVisible()) bring(*_leftPlayerDisplay, true);
    _rightPlayerDisplay->Init(match().opponent());
    bring(*_rightPlayerDisplay, true);
    bring(*_settings, !_matchSubsystem->GetMatch<match::TutorialMatch>());    // that has buttons above its lessons

    // During the preparation only both players and the settings are brought. The remaining panels
    // come with a later turn change.
    if (match().isInPreparationPhase()) co_return;
    bring(*_turnDisplay, true);
    bring(*_flames, match().isInPlayingPhase());
    for (auto& display : {_rightPlayerDisplay, _leftPlayerDisplay}) {
        // Emotes need a person at the other end and a running fight: they are hidden while pawns
        // are placed, and in matches that aren't online.
        const bool hasEmotes = match().isInPlayingPhase() && match().type() == match::MatchType::Online;
        if (auto& emote = display->emote(); emote.isVisible() != hasEmotes)
            (hasEmotes ? emote.Show(false) : emote.Hide(false)).forget();
    }
    // In the player's own placing turn the list isn't touched here; showPlacing brings it once the
    // notice has been read.
    if (match().isInPlayingPhase() || match().isOpponentTurn()) bring(*_armoryDisplay, false);
    _guideDisplay->SetActive(false);    // it points at the list, which comes after the notice
    announce().forget();
}

// A turn that changes meanwhile is announced instead.
Task<> HeadUpDisplay::announce() {
    co_await scope.join();
    co_await _notice.newest();
    // Marks the notice as running for as long as this token is held; WaitForTurnNotice looks at
    // nothing else.
    auto noticing = _noticing.take();
    // Read before the waits, so that _announcedTurn gets the number of the turn that was
    // announced, even if the match has moved on by then.
    const int turn = match().turns();
    _turnNotice->Show();
    OnTurnNoticeShown();
    if (match().isInPlacingPhase()) {
        co_await _turnNotice->Summoning();
        // The phase is asked for again because it may have changed during the wait; the cards
        // would otherwise come up in a turn without placing.
        if (match().isInPlacingPhase() && match().isPlayerTurn()) showPlacing();    // its title stays as a heading
    } else {
        co_await _turnNotice->Turn();
        _turnNotice->Hide();
    }
    // Released, and the turn noted, before the event goes out: its listeners then find no running
    // notice and the right announcedTurn.
    noticing = nullptr;
    _announcedTurn = turn;
    OnTurnNoticeHidden();
}

void HeadUpDisplay::showPlacing() {
    // The pawn panels make way before the list comes. The guide is switched on last, and its idle
    // time counts only from here.
    bring(*_rightPawnDisplay, false);
    bring(*_leftPawnDisplay, false);
    bring(*_armoryDisplay, true);
    _guideDisplay->SetActive(true);
}

Task<> HeadUpDisplay::WaitForTurnNotice() {
    co_await scope.join();
    co_await While([this] { return bool(_noticing); }, 0);
}

// ---- pawns --------------------------------------------------------------------------------------------------------
Task<> HeadUpDisplay::show(Ref<PawnDisplay> display, Ref<entities::Pawn> pawn) {
    co_await scope.join();
    // Commanders get no panel, whether chosen or aimed at.
    if (pawn->commander()) co_return;
    // Filled before it is shown, so that the pawn from last time isn't seen. A panel that is
    // already open just changes its content.
    display->Init(*pawn);
    if (!display->isVisible()) co_await display->Show(false);
}

// One that is chosen within the same frames takes the panel over.
Task<> HeadUpDisplay::hide(Ref<entities::Pawn> pawn) {
    co_await scope.join();
    // Copied before the wait, since the pawn may be gone two frames later. Its panel can then
    // still be found by the id and hidden.
    const auto id = pawn->id();
    co_await WaitFor::Frames(2);
    if (pawn && (pawn->selected() || pawn->targeted())) co_return;    // both at once, or one after the other
    // A panel that has meanwhile been filled with another pawn has another id and stays open.
    for (auto& display : {_leftPawnDisplay, _rightPawnDisplay})
        if (display->isVisible() && display->id() == id) display->Hide(false).forget();
}

Task<> HeadUpDisplay::HandlePawnSelected(Ref<entities::Pawn> pawn) {
    // In the player's own placing turn the chosen pawn appears on the right, otherwise on the
    // left. That is why hide searches both panels by id and doesn't rely on a side.
    bool isPlacing = match().isInPlacingPhase() && match().isPlayerTurn();
    return show(isPlacing ? _rightPawnDisplay : _leftPawnDisplay, pawn);
}
Task<> HeadUpDisplay::HandlePawnTargeted(Ref<entities::Pawn> pawn) { return show(_rightPawnDisplay, pawn); }
Task<> HeadUpDisplay::HandlePawnDeselected(Ref<entities::Pawn> pawn) { return hide(pawn); }
Task<> HeadUpDisplay::HandlePawnUntargeted(Ref<entities::Pawn> pawn) { return hide(pawn); }

// ---- the end ------------------------------------------------------------------------------------------------------
Task<> HeadUpDisplay::leave() {
    std::vector<IPromise> leaving;
    // Bubbles hang on the top-level canvas and need a search of their own. They are told to close
    // but not waited for.
    if (auto* all = topLevel())
        for (auto* bubble : all->findAllBelow<popovers::Bubble>(false)) bubble->Close().forget();
    // The hidings are started together and awaited as one: two of 0.2 and 0.5 seconds take 0.5,
    // not 0.7.
    for (auto* panel : object().findAllBelow<Panel>(false))
        if (panel->isVisible()) leaving.push_back(panel->Hide(false));
    co_await All(std::move(leaving));
}

Task<> HeadUpDisplay::HandleMatchEnded(wire::MatchResultResponse response) {
    // exchange hands back the old value, so the first call goes on and later ones return. It is
    // set before the first wait, which also turns away a second event that arrives in between.
    if (std::exchange(_matchEndedHandled, true)) co_return;
    co_await scope.join();
    // Ends an announcement that still runs; after its wait it could bring the list of cards back
    // onto the emptied screen.
    _notice.end();
    _turnNotice->Hide();
    co_await leave();
    // Who strikes is ready before the last one lies there.
    if (response.reason == wire::MatchResultReason::LastKnightKilled) co_await WaitFor::Seconds(_lastFall);
    if (Ref<board::Board> board = gameplay().Board)    // signs would stay sharp behind the pages, also of the fallen
        for (auto* overhead : board->object().findAllBelow<entities::OverheadController>())
            overhead->find<Canvas>()->setEnabled(false);
    _matchResultController = Instantiate<results::MatchSummaryController>(*_matchResultPrefab, topLevel());
    _matchResultController->Init(response);
}

Task<> HeadUpDisplay::HandleResultUpdated(wire::MatchResultResponse response) {
    co_await scope.join();
    // An update may overtake the results, which wait for the panels to leave and perhaps for the
    // last fall. It is held back until their controller exists.
    co_await Until([this] { return bool(_matchResultController); });
    co_await WaitFor::Frames(1);
    _matchResultController->FireMatchResultUpdated(response);
}

// ---- beside the match ---------------------------------------------------------------------------------------------
void HeadUpDisplay::OpenSettings() {
    auto* panel = Instantiate<settings::SettingsController>(*_settingsPrefab, topLevel());
    // The board takes no input while the settings are open. Closing them gives it back only if a
    // match is there and hasn't ended.
    _inputSubsystem->SetGameplayInputActive(false);
    OnSettingsOpened();
    panel->OnClose.add(this, [this] {
        auto* match = _matchSubsystem->match();    // the results may have come over it
        if (match && !match->ended()) _inputSubsystem->SetGameplayInputActive(true);
        OnSettingsClosed();
    });
}

// As if the own commander had been asked: the turn that runs knows what follows.
void HeadUpDisplay::Surrender() {
    auto* commander = board()->views().Pawns.Commander(match().player());
    // Without a view of the own commander on the board nothing is chosen and no action is sent.
    if (!commander) return;
    commander->Select();
    match().events().Actions.OnConfirmed(std::make_shared<actions::SurrenderAction>(commander->coordinates()));
}

}
