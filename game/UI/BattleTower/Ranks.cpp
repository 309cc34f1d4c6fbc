/*
 * Turns a place in the tower, a rank with a step, into pictures and text. BattleTowerPlayer::Init
 * takes a leaderboard entry and hands its parts to portrait and stats, and the stats pass rank and
 * step on to the rank controller. The order of the ranks matters throughout: up to Unranked there
 * is no step to show, between Unranked and Ranked steps are floors that can have names, and at
 * Ranked they are numbered places. The hub tile at the end draws itself anew on events and every
 * ten seconds.
 */
#include "game/UI/BattleTower/Ranks.h"

namespace tindlewick::battletower {

COMPONENT(BattleTowerRankController, Component)
COMPONENT(BattleTowerStats, Component)
COMPONENT(BattleTowerPortrait, Component)
COMPONENT(BattleTowerPlayer, Component)
COMPONENT(BattleTowerMiniController, Component)

std::string HoursAndMinutes(std::chrono::milliseconds duration) {
    // Rounded up, so that time still left never reads as none: 3 hours, 4 minutes and 1 second
    // make 185 minutes, "3h 5m", and a last second is "0h 1m". Hours run on past a day: 1500
    // minutes are "25h 0m".
    const auto minutes = std::chrono::ceil<std::chrono::minutes>(duration).count();
    return fmt::format("{}h {}m", minutes / 60, minutes % 60);
}

static bool HasFloors(BattleTowerRank rank) {
    // Both ends are excluded, and the comparison relies on the order of the enum's values.
    return rank > BattleTowerRank::Unranked && rank < BattleTowerRank::Ranked;
}
// Who reads that he is to climb from 3 to 1 wonders: floors are counted from below.
static void NameFloor(Text& text, const LocalizedString& tower, int subRank,
                      const std::vector<LocalizedString>& floors) {
    text.SetSubstitution("[TOWER]", tower);
    // Step 1 takes the first name. With three names, a step of 0 also takes the first and one of 5
    // the last. There has to be at least one name: clamp needs an upper bound no lower than 1.
    text.SetRef(floors[std::size_t(std::clamp(subRank, 1, int(floors.size())) - 1)]);
}

void BattleTowerRankController::Init(BattleTowerRank rank, int subRank, bool showRankName) {
    // A step may have a picture of its own; otherwise that of its rank is used. If neither is
    // known, picture and name are left alone.
    auto* appearance = _ranksConfig->GetSubRankAppearance(rank, subRank);
    if (!appearance) appearance = _ranksConfig->GetAppearance(rank);
    if (!appearance) return;
    _image->setSprite(appearance->image);
    if (!_rankName) return;
    if (showRankName && !_floors.empty() && HasFloors(rank))
        return NameFloor(*_rankName, appearance->name, subRank, _floors);
    const auto name = appearance->name.GetValue();
    // Without a step to show, the name appears even if the caller didn't ask for it. Above that,
    // step 2 of a rank called Gold reads "Gold 2", or just "2" without the name.
    if (rank <= BattleTowerRank::Unranked) _rankName->setText(name);
    else _rankName->setText(showRankName ? fmt::format("{} {}", name, subRank) : std::to_string(subRank));
}

void BattleTowerStats::Init(int playerPower, int playerRewardPerDay, BattleTowerRank rank, int subRank,
                            bool showRankName) {
    if (_playerPowerText) _playerPowerText->setText(culture().format(playerPower, "N0"));
    // An amount of 0 is shown, as it is a real answer; only a negative one means unknown. It is
    // the amount per day, as the suffix says, whatever the text is called.
    if (_playerRewardPerHourText && playerRewardPerDay >= 0)
        _playerRewardPerHourText->setText(fmt::format("{}<color=muted>/d</color>", playerRewardPerDay));
    if (_perDayText && playerRewardPerDay >= 0)
        _perDayText->SetSubstitution("[AMOUNT]", culture().format(playerRewardPerDay, "N0"));
    if (_battleTowerRankController && subRank >= 0 && rank != BattleTowerRank::None)
        _battleTowerRankController->Init(rank, subRank, showRankName);
    if (_floorText) ShowFloor(rank, subRank);
    // Looks the tower up only if there is a wall to paint, and leaves the wall alone for a rank
    // without an appearance.
    if (auto* tower = _wall ? _ranksConfig->GetAppearance(rank) : nullptr) _wall->setSprite(tower->floor);
}

void BattleTowerStats::ShowFloor(BattleTowerRank rank, int subRank) {
    auto* tower = _ranksConfig->GetAppearance(rank);
    // Has to come before the return below, so that a reused row doesn't go on showing the floor of
    // somebody else.
    SetActiveSafe(&_floorText->object(), tower && rank > BattleTowerRank::Unranked);
    if (!tower) return;
    // Place 4 reads as the tower's name and "#4". With a step of 0 or less the next check leaves
    // the bare name.
    if (rank == BattleTowerRank::Ranked && subRank > 0)    // each place there is a floor of its own
        return _floorText->setText(fmt::format("{} #{}", tower->name.GetValue(), subRank));
    if (!HasFloors(rank)) return _floorText->SetRef(tower->name);
    NameFloor(*_floorText, tower->name, subRank, _floors);
}

void BattleTowerPortrait::Init(CommanderType type, bool isOwn, bool isSecond) {
    auto show = [this](Sprite portrait, Color background) {
        _commanderImage->setSprite(portrait);
        if (_commanderBackgroundImage) _commanderBackgroundImage->setColor(background);
    };
    // The player's own picture comes from another table than those of opponents. A type missing
    // from its table changes nothing.
    if (isOwn) {
        if (auto own = _commanderConfig->GetAppearance(type)) show(own->portraitSquare, own->backgroundColor);
    } else if (auto* opponent = _commanderConfig->GetBattleTowerAppearance(type)) {
        // Only the second of two alike looks for a substitute, and without one it gets the usual
        // picture. The background is the same either way.
        auto* other = isSecond ? _others.find(type) : nullptr;
        show(other ? *other : opponent->image, opponent->backgroundColor);
    }
}

void BattleTowerPlayer::Init(const BattleTowerLeaderboardEntry& entry, bool showRankName, bool isSecond) {
    _playerName->setText(entry.username);
    if (_position) _position->setText(std::to_string(entry.position));
    // Found before the portrait, which needs it, and kept because the leaderboard later looks for
    // the own row through isOwn().
    _isOwn = entry.userId == _profileSubsystem->profile().userId;
    _portrait->Init(entry.commanderType, _isOwn, isSecond);
    // Without a bracket the earnings become -1, which the stats take as unknown and don't write.
    auto bracket = _configSubsystem->GetBattleTowerBracketConfig(entry.rank, entry.subRank);
    _battleTowerStats->Init(entry.ancientPower, bracket ? bracket->earnRatePerDay : -1, entry.rank, entry.subRank,
                            showRankName);
    SetActiveSafe(_own, _isOwn);
}

int TicketsNow(const BattleTowerSubsystem& tower, UtcTime now) {
    // Attempts come back with time, so the stored number is only a starting point and the present
    // one is worked out from it. Without a profile there are none.
    auto& own = tower.Profile();
    return own ? BattleTowerSubsystem::CalculateLimitedResource(own->attempts, own->maxAttempts, own->attemptStart,
                                                                own->attemptRefreshRate, now)
               : 0;
}

Task<> BattleTowerMiniController::Start() {
    _battleTowerSubsystem->OnChallengeTicketAdded.add(this, &BattleTowerMiniController::Init);
    _battleTowerSubsystem->OnCrystalRewardClaimed.add(this, &BattleTowerMiniController::Init);
    _battleTowerSubsystem->OnRefreshed.add(this, &BattleTowerMiniController::Init);
    co_await scope.join();
    for (;; co_await Delay(10'000)) Init();    // both grow by themselves
}

void BattleTowerMiniController::Init() {
    auto& own = _battleTowerSubsystem->Profile();
    if (!own) return;
    const auto now = _communicationSubsystem->GetServerTimeCached();
    const int tickets = TicketsNow(*_battleTowerSubsystem, now);
    const int produced = own->registered ? _battleTowerSubsystem->GetProducedBattleTowerRewards(now) : 0;
    // Lights up when attempts or crystals have reached their limit: 5 of 5 attempts, or 200
    // crystals of 200, but not 4 of 5 with 150. At least one crystal is required, because a limit
    // of 0 would otherwise count as reached with nothing to collect.
    SetActiveSafe(_notificationBadge, tickets >= own->maxAttempts || (produced >= 1 && produced >= own->earnLimit));
    _battleTowerRankController->Init(own->rank, own->subRank, false);
}

}
