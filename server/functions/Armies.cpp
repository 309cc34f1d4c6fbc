/*
 * Answers the requests about a player's armies, of which there is one list of pawns for each army
 * type. SavePawn() puts its pawn into a copy of the stored list and hands that to SavePawns(), so
 * both keep the same rules on ownership and sharing. Breaking those is refused, while the faults
 * that faultsOf() finds are only reported in the answer. Deleting and copying don't run the
 * ownership checks again.
 */
#include "server/Armies.h"
#include "engine/base/Collections.h"
#include "protocol/Armories.h"
#include "server/Functions.h"
#include "server/Items.h"

namespace tindlewick::server {
namespace {

using wire::ArmoryType, wire::ErrorCode;

void checkType(ArmoryType type) {
    // The type comes from the request and may be any number. The real ones must lie from Ranked up
    // to, but not including, None.
    if (type < ArmoryType::Ranked || type >= ArmoryType::None)
        throw Refusal(ErrorCode::InvalidFormation, "No such army");
}

// Who leads the pawn and what it wears must be the player's own, and fit.
void check(Call& call, const wire::ArmoryPawn& pawn) {
    auto& has = call.mine();
    auto hero = std::ranges::find(has.heroes, pawn.heroId, &heroes::Hero::id);
    if (hero == has.heroes.end() || hero->type != pawn.type)
        throw Refusal(ErrorCode::InvalidFormation, "You have no such hero");
    for (auto& [slot, id] : pawn.equipment) {
        // An empty id and "+" name no item: they are not looked up here, and wornBy() leaves them
        // out.
        if (id.empty() || id == "+") continue;
        auto* item = findItem(has, id);
        // An item that is about to leave the player is treated like one that isn't there, so it
        // can't be put on meanwhile.
        auto* type = !item || isLeaving(call.me(), id) ? nullptr : call.catalogue().find(item->type, item->level);
        if (!type || type->category != slot || type->pawnType != pawn.type)
            throw Refusal(ErrorCode::InvalidItem, "You have no such item for this slot");
    }
}

// Doubles stay in the list, since checkTogether() finds shared items by them.
std::vector<std::string> wornBy(const std::vector<wire::ArmoryPawn>& army) {
    std::vector<std::string> worn;
    for (auto& pawn : army)
        for (auto& [slot, id] : pawn.equipment)
            if (!id.empty() && id != "+") worn.push_back(id);
    return worn;
}

// A hero leads one pawn, and an item is worn once.
void checkTogether(const std::vector<wire::ArmoryPawn>& army) {
    // Items, pawns and heroes go into one list, and sorting brings equal ids side by side. This
    // also refuses two pawns with the same id, and it counts on ids of different kinds never being
    // equal.
    auto used = wornBy(army);
    for (auto& pawn : army) {
        used.push_back(pawn.id.text());
        used.push_back(pawn.heroId);
    }
    std::ranges::sort(used);
    if (std::ranges::adjacent_find(used) != used.end())
        throw Refusal(ErrorCode::InvalidFormation, "Two pawns can't share a hero or an item");
}

wire::ReadAllPawnsResponse ReadAllPawns(Call& call, const wire::ArmoryRequest& request) {
    checkType(request.armoryType);
    // An army that was never saved reads as an empty one.
    auto* army = call.mine().armories.find(request.armoryType);
    return {army ? *army : std::vector<wire::ArmoryPawn>(), faultsOf(call.world, call.userId, request.armoryType),
            extraSupport(call.world, call.me())};
}

wire::SaveArmoryPawnResponse SavePawns(Call& call, const wire::SaveArmoryPawnsRequest& request) {
    checkType(request.armoryType);
    constexpr std::size_t most = 50;
    if (request.pawns.size() > most) throw Refusal(ErrorCode::InvalidFormation, "Too many pawns");
    // All checks come before the change. The request then replaces the whole army, so pawns that
    // it leaves out are gone.
    for (auto& pawn : request.pawns) check(call, pawn);
    checkTogether(request.pawns);
    auto* saved = call.mine().armories.find(request.armoryType);
    // Taken before the new army overwrites the old one.
    const auto before = saved ? wornBy(*saved) : std::vector<std::string>();
    call.changeMine().armories.set(request.armoryType, request.pawns);
    // Counts one step however many items are new, and none if they are only moved between pawns.
    // From a and b to a and c is one step.
    if (std::ranges::any_of(wornBy(request.pawns), [&](auto& id) { return !Contains(before, id); }))
        reach(call.world, call.userId, achievements::AchievementGroup::EquipItem, 1);
    return {faultsOf(call.world, call.userId, request.armoryType)};
}

wire::SaveArmoryPawnResponse SavePawn(Call& call, const wire::SaveArmoryPawnRequest& request) {
    checkType(request.armoryType);
    auto* saved = call.mine().armories.find(request.armoryType);
    auto army = saved ? *saved : std::vector<wire::ArmoryPawn>();
    // A known id replaces its pawn, a new one is appended. SavePawns() then checks the other pawns
    // again too, so one whose item has gone since blocks the save.
    auto place = std::ranges::find(army, request.pawn.id, &wire::ArmoryPawn::id);
    if (place == army.end()) army.push_back(request.pawn);
    else *place = request.pawn;
    return SavePawns(call, {std::move(army), request.armoryType});
}

wire::DeleteArmoryPawnResponse DeletePawn(Call& call, const wire::DeleteArmoryPawnRequest& request) {
    checkType(request.armoryType);
    auto& army = call.changeMine().armories.slot(request.armoryType);
    // Nothing erased means that the id is unknown.
    if (!std::erase_if(army, [&](auto& pawn) { return pawn.id == request.id; }))
        throw Refusal(ErrorCode::NoPawn, "There is no such pawn");
    return {faultsOf(call.world, call.userId, request.armoryType)};
}

wire::SaveArmoryPawnResponse CopyArmory(Call& call, const wire::CopyArmoryRequest& request) {
    checkType(request.fromType);
    checkType(request.toType);
    auto* from = call.mine().armories.find(request.fromType);
    auto errors = faultsOf(call.world, call.userId, request.fromType);
    // Milder messages don't stop the copy. With checkErrors set, errors leave the target as it
    // was, and the answer names them; they are those of the source.
    const bool isSound =
        std::ranges::none_of(errors, [](auto& fault) { return fault.messageType == wire::ArmoryMessageType::Error; });
    if (from && (isSound || !request.checkErrors)) {
        auto copy = *from;    // the map may move while it gets the new entry
        call.changeMine().armories.set(request.toType, std::move(copy));
    }
    return {errors};
}

}

void Functions::addArmies() {
    add(Code::ReadAllPawns, ReadAllPawns);
    add(Code::SavePawn, SavePawn);
    add(Code::SavePawns, SavePawns);
    add(Code::DeletePawn, DeletePawn);
    add(Code::CopyArmory, CopyArmory);
}

}
