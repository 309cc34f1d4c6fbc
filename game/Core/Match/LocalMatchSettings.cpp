/*
 * Builds what a match needs to begin from a designer's asset rather than from a server's answer.
 * CustomProfiles gives the names and ranks that replace the account's, and MatchContext::From
 * calls it to find the rank each army is equipped for. From then joins board, armies, picking
 * slots, computer strengths and commanders into one context, which starts in the picking phase
 * with the settings' own player to act.
 */
#include "game/Core/Match/LocalMatchSettings.h"

#include "engine/base/Random.h"
#include "game/Core/Config/AuthoredRecord.h"
#include "game/Core/Config/GameConfig.h"

namespace tindlewick::match {

DATA_ASSET(LocalMatchSettings, DataAsset)

std::optional<Profiles> LocalMatchSettings::CustomProfiles() const {
    if (!_customPlayerProfile && !_customOpponentProfile) return {};
    Profiles profiles;
    // Only name and rank are taken over. A side without a custom profile keeps what a default
    // Profiles holds, even when the other side has one.
    auto take = [](auto& custom, profile::Profile& profile) {
        if (custom) profile.userName = custom->userName, profile.currentRank = custom->rank;
    };
    take(_customPlayerProfile, profiles.player);
    take(_customOpponentProfile, profiles.opponent);
    return profiles;
}

MatchContext MatchContext::From(const LocalMatchSettings& settings) {
    auto& gameplay = settings._configSubsystem->gameplay();
    MatchContext context;
    context.phase = MatchPhase::Picking;
    context.mode = settings._mode;
    context.layout = settings._layout->toLayout();
    context.player = context.activePlayer = settings._player;
    context.turnTime = gameplay.timePerTurn;
    context.placements = gameplay.maxPawnsInFormation / 2;
    context.commanders = settings._commanders;

    auto strengths = config::authored<std::vector<gameplay::ai::Parameters>>("Match/Strengths");
    // A strength is an index into the authored list, so one outside it makes at() throw instead of
    // playing on with wrong parameters.
    for (auto& [side, strength] : settings._strengths)
        context.parameters.set(side, strengths.at(std::size_t(strength)));

    auto profiles = settings.CustomProfiles();
    for (auto& [side, armory] : settings._armories) {
        bool isOwn = side == settings._player;
        auto rank = !profiles ? settings._profileSubsystem->profile().currentRank
                    : isOwn   ? profiles->player.currentRank
                              : profiles->opponent.currentRank;
        context.armories.set(
            side, armory->ToGameplayPawnsFor(side, rank, *settings._configSubsystem, *settings._itemSubsystem));
        std::vector slots(8, wire::PickingSlot::AsLocked());
        if (isOwn) std::fill_n(slots.begin(), 4, wire::PickingSlot::AsEmpty());
        context.pickingSlots.set(side, std::move(slots));
    }

    auto size = context.layout.boardSize;
    for (auto& [side, chosen] : settings._commanders) {
        auto commander = config::authored<wire::GameplayPawn>("Match/Commander");
        if (auto own = library().single<config::GameConfig>().GetPawnAttributes(wire::PawnType::Commander))
            commander.set(own->numbers());
        // Comes after the configured numbers, so that they can't overwrite the hitpoints told for
        // this side.
        if (auto* left = settings._hitpoints.find(side)) commander.hitpoints = *left;
        commander.id = Guid::random(Application::current().random());
        commander.player = side;
        // The commanders stand one row beyond either end of rows 1 to size.row: with 8 rows and 5
        // columns, A is at row 0 and B at row 9, both in column 2.
        commander.coordinates = {side == Player::A ? 0 : size.row + 1, size.column / 2};
        context.pawns.push_back(std::move(commander));
    }
    return context;
}

}
