/*
 * Steps through the pages that follow a match and plays the one about the rank. The controller's
 * Init hides the pages, copies the list for the match's mode and prepares each page in it. Next
 * then takes pages from the front, and a page that ends calls it again through onContentEnd. Init
 * has to come before Next, which otherwise finds no pages and goes straight to the next level.
 * Busy tokens keep a page's states apart: playing, settling, ending. The rank page also writes
 * didRankUp to the match subsystem, which a later page reads when its turn comes.
 */
#include "game/UI/MatchResult/MatchResultContent.h"

#include "engine/base/Enums.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/AnalyticsNames.h"

namespace tindlewick::results {

COMPONENT(MatchResultContent, hud::MatchWidget)
COMPONENT(MatchResultContentController, hud::MatchWidget)
COMPONENT(MatchResultRankedRanking, MatchResultContent)

using wire::Rank;

// ---- a page -------------------------------------------------------------------------------------------------------
void MatchResultContent::Init(const wire::MatchResultResponse&) { _fadeInTransition->PrepareTransition(); }

bool MatchResultContent::IsNecessary() const {
    return std::ranges::find(_skipTypeConfig, match().type()) == _skipTypeConfig.end();
}

// The token from playOn lives until this coroutine ends, so taps during the fade and during Play
// hurry, and the first one after that ends the page. Settle isn't awaited: its wait runs beside
// the fade.
Task<> MatchResultContent::Process() {
    co_await scope.join();
    auto playing = playOn();
    Settle().forget();
    co_await _fadeInTransition->StartTransition(false);
    co_await Play();
}

std::shared_ptr<void> MatchResultContent::playOn() {
    _isHurried = false;
    return _playing.take();
}

// Does nothing where the page has no actions or an earlier call still waits. While it holds
// _settling, Tap doesn't leave the page either.
Task<> MatchResultContent::Settle() {
    constexpr int secondTap = 300;    // milliseconds
    co_await scope.join();
    Ref<OpacityGroup> actions = this->actions();
    auto settling = actions ? _settling.take() : nullptr;
    if (!settling) co_return;
    actions->setTakesPointer(false);
    actions->setAlpha(0);    // what can be seen can be pressed
    co_await Delay(secondTap);
    actions->setAlpha(1);
    actions->setTakesPointer(true);
}

// The hurry stays on until the next playOn, so Update also completes tweens that Play starts after
// the tap.
void MatchResultContent::Continue() {
    if (_playing) _isHurried = true;
    else EndContent();
}
// What ends makes room for the next, which is hurried too.
void MatchResultContent::Update() {
    if (_isHurried && _playing) completeAllTweens();
}

Task<> MatchResultContent::end() {
    auto ending = _ending.take();    // a second tap would skip the page after this
    if (!ending) co_return;
    Leave();
    co_await _fadeOutTransition->StartTransition(true);
    onContentEnd();
}

// ---- all of them --------------------------------------------------------------------------------------------------
void MatchResultContentController::Init(const wire::MatchResultResponse& response) {
    for (auto& [mode, pages] : _gameModeContent)
        for (auto& page : pages) page->object().setActive(false);
    // A copy, since Next erases from it. A mode without an entry leaves _content as it was.
    if (auto* pages = _gameModeContent.find(match().mode())) _content = *pages;
    for (auto& page : _content) {
        page->Init(response);
        page->onContentEnd.add(this, &MatchResultContentController::Next);
    }
}

void MatchResultContentController::Next() {
    if (_currentContent) _currentContent->object().setActive(false);
    while (!_content.empty()) {
        _currentContent = _content.front();
        _content.erase(_content.begin());
        // Asked only now, not in Init, because the answer can depend on pages before it. With A,
        // B, C and B unnecessary, the end of A brings C.
        if (!_currentContent->IsNecessary()) continue;
        _currentContent->object().setActive(true);
        return _currentContent->Process().forget();
    }
    if (auto* levels = scenes::LevelController::Instance()) levels->Load(_nextLevel, true);
}

void MatchResultContentController::HandleMatchResultUpdated(const wire::MatchResultResponse& response) {
    for (auto& page : _content) page->HandleMatchResultUpdated(response);
    // Next has taken the current page out of _content, so the loop above misses it.
    if (_currentContent) _currentContent->HandleMatchResultUpdated(response);
}

// ---- the rank -----------------------------------------------------------------------------------------------------
void MatchResultRankedRanking::Init(const wire::MatchResultResponse& response) {
    _matchResult = response;
    _returnButtonContainer->setAlpha(0);
    _returnButtonContainer->setInteractable(false);
    _rankUpParticles->setActive(false);
    // As it was before the match: the player's own profile may already count the result.
    auto& before = match().profiles().player;
    _rankController->Setup(before.currentRank, before.rankingStars);
    _grandmasterValues->Init(response, before.currentRank, match().player());
    _matchSubsystem->didRankUp = false;
    if (response.winningPlayer == match().player()) _matchSubsystem->matchWon = true;
    MatchResultContent::Init(response);
}

bool MatchResultRankedRanking::IsNecessary() const {
    auto* own = resultOf(match().player(), _matchResult);
    const int change = own ? own->starChange : 0;
    // A win needs the page only if its stars complete a rank; otherwise one star lost is enough.
    // Without a result of his own the change counts as 0.
    const bool isChanged =
        _matchResult.winningPlayer == match().player() ? _rankController->isRankUpReady(change) : change != 0;
    return MatchResultContent::IsNecessary()
           && (isChanged || match().profiles().player.currentRank == Rank::Grandmaster);
}

Task<> MatchResultRankedRanking::Play() {
    co_await StartRankSequence();
    if (_matchSubsystem->didRankUp) {
        // A new rank ends the page by itself, and the return button stays hidden.
        co_await Pause(_newRankStays);
        co_return EndContent();
    }
    co_await _returnButtonContainer->tweenAlpha(1, 0.2f).ease(Ease::OutQuint);
    _returnButtonContainer->setInteractable(true);
}

Task<> MatchResultRankedRanking::StartRankSequence() {
    co_await Pause(_rankSequenceDelay);
    auto player = match().player();
    if (_matchResult.winningPlayer == player) {
        co_await _rankController->ApplyMatchResult(_matchResult, player);
        if (!_rankController->isRankUpReady()) co_return;
        co_await Pause(_rankUpDelay);
        auto reached = co_await _rankController->RankUp();
        _matchSubsystem->didRankUp = true;
        _rankUpParticles->setActive(true);
        int stars = match().profiles().player.rankingStars;
        // ApplyMatchResult has already run here, so Setup gets the stars with the change: 4 before
        // and 1 won make 5. After a defeat Setup gets the old stars, because ApplyMatchResult
        // follows it.
        if (auto* own = resultOf(player, _matchResult)) stars += own->starChange;
        _rankController->Setup(reached, stars);
        co_await _rankController->AnimateIn(true);
        _grandmasterValues->Init(_matchResult, reached, player);
        if (reached != Rank::Grandmaster)
            analytics::LogEvent(analytics::EventLevelUp, {{analytics::ParameterRank, nameOf(reached)}});
    } else {
        if (_rankController->isRankDownNeeded() && _matchResult.winningPlayer != wire::Player::None) {
            _grandmasterValues->Fade(false);
            auto reached = co_await _rankController->RankDown();
            _rankController->Setup(reached, match().profiles().player.rankingStars);
            co_await _rankController->AnimateIn(false);
        }
        co_await _rankController->ApplyMatchResult(_matchResult, player);
    }
}

}
