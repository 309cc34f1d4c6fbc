#include "game/UI/BattleTower/Lists.h"

namespace tindlewick::battletower {

COMPONENT(BattleTowerLeaderboardController, Component)
COMPONENT(BattleTowerBracketEntry, Component)
COMPONENT(BattleTowerRewardsController, Component)
COMPONENT(BattleTowerBattleResult, Component)
COMPONENT(BattleTowerHistoryEntryController, Component)
COMPONENT(BattleTowerHistoryController, Component)

/// The i-th row of a list, made when it is needed; FitRows hides what is left over.
template <class T>
static T& RowOf(std::vector<Ref<T>>& rows, std::size_t i, const SceneObject& source, SceneObject* in) {
    if (i == rows.size()) rows.push_back(Instantiate<T>(source, in));
    SetActiveSafe(&rows[i]->object(), true);
    return *rows[i];
}
template <class T> static void FitRows(std::vector<Ref<T>>& rows, std::size_t count) {
    for (auto i = count; i < rows.size(); ++i) SetActiveSafe(&rows[i]->object(), false);
}

// ---- the best ----------------------------------------------------------------------------------------------------
Task<> BattleTowerLeaderboardController::Init() {
    constexpr std::size_t most = 100;
    co_await scope.join();
    co_await _loading.newest();
    SetActiveSafe(_loadingContainer, _rows.empty());
    SetActiveSafe(_contentContainer, !_rows.empty());
    auto entries = co_await _battleTowerSubsystem->GetLeaderboardEntries();
    std::ranges::stable_sort(entries, {},
                             [](auto& one) { return std::tuple(-int(one.rank), one.subRank, one.position); });
    if (entries.size() > most) entries.resize(most);
    std::size_t row = 0;
    for (auto& entry : entries) {
        const auto place = std::size_t(entry.subRank);
        if (entry.rank == BattleTowerRank::Ranked && place > 0 && place <= _polePositions.size())
            _polePositions[place - 1]->Init(entry);
        else RowOf(_rows, row++, *_leaderboardEntryPrefab, _leaderboardEntryContainer.get()).Init(entry, true);
    }
    FitRows(_rows, row);
    SetActiveSafe(_loadingContainer, false);
    SetActiveSafe(_contentContainer, true);
}

// ---- what places earn --------------------------------------------------------------------------------------------
void BattleTowerBracketEntry::Init(BattleTowerRank rank, const wire::BattleTowerBracket& bracket, bool isOwn) {
    _battleTowerStats->Init(-1, bracket.earnRatePerDay, rank, bracket.subRank, true);
    _bracketRewardLimitText->setText(culture().format(bracket.earnLimit, "N0"));
    SetActiveSafe(_own, isOwn);
}

void BattleTowerRewardsController::Init() {
    std::vector<std::pair<BattleTowerRank, wire::BattleTowerBracket>> brackets;
    for (auto& [rank, config] : _configSubsystem->battleTower().ranks)
        for (auto& bracket : config.brackets)
            if (rank != BattleTowerRank::None) brackets.emplace_back(rank, bracket);
    std::ranges::stable_sort(brackets, {}, [](auto& one) { return std::pair(-int(one.first), one.second.subRank); });
    auto& own = _battleTowerSubsystem->Profile();
    std::size_t row = 0;
    for (auto& [rank, bracket] : brackets)
        RowOf(_rows, row++, *_bracketEntryPrefab, _rewardEntryContainer.get())
            .Init(rank, bracket, own && own->registered && own->rank == rank && own->subRank == bracket.subRank);
    FitRows(_rows, row);
}

// ---- what happened -----------------------------------------------------------------------------------------------
void BattleTowerBattleResult::Init(const BattleTowerHistoryEntry& entry) {
    using enum wire::MatchResultType;
    auto* appearance = _resultAppearances.find(entry.type);
    if (!appearance) return;
    _resultString->SetRef(entry.result == Win    ? appearance->WinResultString
                          : entry.result == Lose ? appearance->LoseResultString
                                                 : appearance->DrawResultString);
    if (auto* color = _matchResultColors.find(entry.result)) _resultString->setColor(*color);
}

void BattleTowerHistoryEntryController::Init(const BattleTowerHistoryEntry& entry) {
    auto& clock = Application::current().clock();
    _playerName->setText(entry.opponentName);
    const auto time = clock.localNow() + (entry.createTime.time - clock.utcNow());
    const auto minute = std::chrono::floor<std::chrono::minutes>(time - std::chrono::floor<std::chrono::days>(time));
    _timestamp->setText(
        fmt::format("{} {:02}:{:02}", culture().shortDate(time), minute.count() / 60, minute.count() % 60));
    _battleTowerRankController->Init(entry.opponentRank, entry.opponentSubRank, true);
    _battleTowerBattleResult->Init(entry);
    _portrait->Init(entry.commanderType);
}

Task<> BattleTowerHistoryController::Init() {
    co_await scope.join();
    co_await _loading.newest();
    auto entries = co_await _battleTowerSubsystem->GetHistory();
    std::size_t row = 0;
    for (auto& entry : entries) RowOf(_rows, row++, *_historyEntryPrefab, _historyEntryContainer.get()).Init(entry);
    FitRows(_rows, row);
    SetActiveSafe(_empty, entries.empty());
}

}
