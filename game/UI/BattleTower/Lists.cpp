/*
 * Fills the tower's lists: the leaderboard, what each step earns, the battle history and the
 * latest battles. They share one way of reusing rows: RowOf fetches or makes the next row, the
 * row's own Init fills it, and FitRows hides the surplus, so a reload creates no more than what is
 * lacking. Leaderboard and history await their entries from the subsystem, while rewards and
 * latest battles are drawn at once from what it and the config already hold. Leaderboard and
 * rewards each keep an _isOpening flag, set when enabled and used up by the next fill, to scroll
 * to the player's row once.
 */
#include "game/UI/BattleTower/Lists.h"

#include "engine/base/TimeOfDay.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::battletower {

COMPONENT(BattleTowerLeaderboardController, Component)
COMPONENT(BattleTowerBracketEntry, Component)
COMPONENT(BattleTowerRewardsController, Component)
COMPONENT(BattleTowerBattleResult, Component)
COMPONENT(BattleTowerHistoryEntryController, Component)
COMPONENT(BattleTowerHistoryController, Component)
COMPONENT(BattleTowerRecentBattlesController, Component)

/// The i-th row of a list, made when it is needed; FitRows hides what is left over.
template <class T>
static T& RowOf(std::vector<Ref<T>>& rows, std::size_t i, const SceneObject& source, SceneObject* in) {
    // Ask for rows from 0 upwards without gaps: one is added only when i equals the size, and a
    // greater i would read past the end.
    if (i == rows.size()) rows.push_back(Instantiate<T>(source, in));
    // A row from an earlier, longer list may have been hidden by FitRows.
    SetActiveSafe(&rows[i]->object(), true);
    return *rows[i];
}
template <class T> static void FitRows(std::vector<Ref<T>>& rows, std::size_t count) {
    // With five rows and a count of 3, rows 3 and 4 are hidden but stay in the vector for the next
    // longer list. A count of 0 hides them all.
    for (auto i = count; i < rows.size(); ++i) SetActiveSafe(&rows[i]->object(), false);
}

// ---- the best ----------------------------------------------------------------------------------------------------
Task<> BattleTowerLeaderboardController::Init() {
    constexpr std::size_t most = 100;
    co_await scope.join();
    co_await _loading.newest();
    // The loading sign stands in only for an empty list; on a reload the old rows stay in sight
    // until the new entries are there.
    SetActiveSafe(_loadingContainer, _rows.empty());
    SetActiveSafe(_contentContainer, !_rows.empty());
    auto entries = co_await _battleTowerSubsystem->GetLeaderboardEntries();
    // The negated rank puts the highest first, while steps and positions count upwards: ranks 5
    // and 4 become -5 and -4, so 5 leads, and within it step 1 comes before step 2. This has to
    // precede the cut, which drops whatever is at the end.
    std::ranges::stable_sort(entries, {},
                             [](auto& one) { return std::tuple(-int(one.rank), one.subRank, one.position); });
    // Without the check, resize would fill a shorter list up to a hundred with blank entries.
    if (entries.size() > most) entries.resize(most);
    std::size_t row = 0;
    for (auto& entry : entries) {
        // A negative step turns into a huge number here and so fails the upper bound below, just
        // as 0 fails the lower one.
        const auto place = std::size_t(entry.subRank);
        // Step 1 of the summit goes to _polePositions[0]. With three such places, step 4 is the
        // first in the scrolling list, as is anybody of a lower rank. The row counter moves on
        // only for the list, which keeps its rows without gaps.
        if (entry.rank == BattleTowerRank::Ranked && place > 0 && place <= _polePositions.size())
            _polePositions[place - 1]->Init(entry);
        else RowOf(_rows, row++, *_leaderboardEntryPrefab, _leaderboardEntryContainer.get()).Init(entry, true);
    }
    FitRows(_rows, row);
    SetActiveSafe(_loadingContainer, false);
    SetActiveSafe(_contentContainer, true);
    if (!std::exchange(_isOpening, false)) co_return;    // who reads on isn't led away
    // The pole positions aren't searched. With no own row among _rows, the list stays where it is.
    auto own = std::ranges::find_if(_rows, [](auto& one) { return one->isOwn(); });
    if (own != _rows.end()) (*own)->findAbove<ScrollView>()->showInMiddle(*(*own)->find<Rect>());
}

// ---- what places earn --------------------------------------------------------------------------------------------
void BattleTowerBracketEntry::Init(BattleTowerRank rank, const wire::BattleTowerBracket& bracket, bool isOwn) {
    _battleTowerStats->Init(-1, bracket.earnRatePerDay, rank, bracket.subRank, true);
    _bracketRewardLimitText->setText(culture().format(bracket.earnLimit, "N0"));
    for (auto& mark : {_own, _ownLabel}) SetActiveSafe(mark, isOwn);
}

void BattleTowerRewardsController::Init() {
    std::vector<std::pair<BattleTowerRank, wire::BattleTowerBracket>> brackets;
    for (auto& [rank, config] : _configSubsystem->battleTower().ranks)
        for (auto& bracket : config.brackets)
            if (rank != BattleTowerRank::None) brackets.emplace_back(rank, bracket);
    // The same order as on the leaderboard: highest rank first, then step 1 before step 2.
    std::ranges::stable_sort(brackets, {}, [](auto& one) { return std::pair(-int(one.first), one.second.subRank); });
    auto& own = _battleTowerSubsystem->Profile();
    std::size_t row = 0;
    BattleTowerBracketEntry* ownRow = nullptr;
    for (auto& [rank, bracket] : brackets) {
        auto& entry = RowOf(_rows, row++, *_bracketEntryPrefab, _rewardEntryContainer.get());
        // Somebody who hasn't registered gets no row marked, even if rank and step of his profile
        // match one.
        const bool isOwn = own && own->registered && own->rank == rank && own->subRank == bracket.subRank;
        entry.Init(rank, bracket, isOwn);
        // Stays valid while more rows are added: RowOf returns the component itself, and a growing
        // vector moves only the references to it.
        if (isOwn) ownRow = &entry;
    }
    FitRows(_rows, row);
    // The exchange comes first so that the flag is cleared even when there is no own row; a later
    // refresh then doesn't scroll.
    if (std::exchange(_isOpening, false) && ownRow)
        ownRow->findAbove<ScrollView>()->showInMiddle(*ownRow->find<Rect>());
}

// ---- what happened -----------------------------------------------------------------------------------------------
void BattleTowerBattleResult::Init(const BattleTowerHistoryEntry& entry) {
    using enum wire::MatchResultType;
    // For a type without an appearance, picture, text and color all stay as they were.
    auto* appearance = _resultAppearances.find(entry.type);
    if (!appearance) return;
    // Bound by position, not by name: the order has to be that of the members of
    // BattleTowerResultAppearance. Two strings swapped there would still compile and name the
    // wrong result.
    auto& [wonString, lostString, drawnString, wonImage, lostImage, drawnImage] = *appearance;
    // Whatever is neither Win nor Lose is shown as a draw.
    _resultImage->setSprite(entry.result == Win ? wonImage : entry.result == Lose ? lostImage : drawnImage);
    if (_resultString)
        _resultString->SetRef(entry.result == Win ? wonString : entry.result == Lose ? lostString : drawnString);
    auto* color = _matchResultColors.find(entry.result);
    if (!color) return;
    _resultImage->setColor(*color);
    if (_resultString) _resultString->setColor(*color);
}

// Only the result is required. The other parts are optional, so one component serves both the full
// rows of the history and shorter ones.
void BattleTowerHistoryEntryController::Init(const BattleTowerHistoryEntry& entry) {
    const auto time = localTime(entry.createTime.time);
    if (_playerName) _playerName->setText(entry.opponentName);
    if (_timestamp) _timestamp->setText(culture().shortDate(time) + " " + shortTime(culture(), time));
    if (_battleTowerRankController) _battleTowerRankController->Init(entry.opponentRank, entry.opponentSubRank, true);
    _battleTowerBattleResult->Init(entry);
    if (_portrait) _portrait->Init(entry.commanderType);
}

static void Show(const std::vector<BattleTowerHistoryEntry>& battles, BattleRows& rows, const SceneObject& source,
                 SceneObject* in) {
    for (std::size_t i = 0; i < battles.size(); ++i) RowOf(rows, i, source, in).Init(battles[i]);
    FitRows(rows, battles.size());
}

Task<> BattleTowerHistoryController::Init() {
    co_await scope.join();
    co_await _loading.newest();
    auto entries = co_await _battleTowerSubsystem->GetHistory();
    Show(entries, _rows, *_historyEntryPrefab, _historyEntryContainer.get());
    // Decided after the answer, so that nobody is told of an empty history while it is still
    // loading.
    SetActiveSafe(_empty, entries.empty());
}

// ---- the latest --------------------------------------------------------------------------------------------------
// Of a new place the store tells once it knows the battle too.
Task<> BattleTowerRecentBattlesController::Start() {
    // The first fill is done by hand below, since a refresh that came before this line isn't
    // heard.
    _battleTowerSubsystem->OnRefreshed.add(this, &BattleTowerRecentBattlesController::Init);
    Init();
    return {};
}

void BattleTowerRecentBattlesController::Init() {
    const auto battles = _battleTowerSubsystem->GetRecentBattles();
    Show(battles, _rows, *_recentBattlesPrefab, _recentBattlesContainer.get());
    SetActiveSafe(_recentBattlesContainer, !battles.empty());
}

Task<> BattleTowerRecentBattlesController::ShowHistory() {
    // Held until the coroutine ends, so another press while the panel is being spawned or shown
    // does nothing.
    auto showing = _showing.take();
    if (!showing) co_return;
    co_await scope.join();
    auto panel = co_await ui::UIInstancer::Instance()->SpawnSlider(ui::SliderType::BattleTowerHistory,
                                                                   &findAbove<Canvas>()->object());
    if (!panel) co_return;
    // Not awaited, so the panel appears while its history is still loading.
    panel->findBelow<BattleTowerHistoryController>()->Init().forget();
    co_await panel->Show();
}

}
