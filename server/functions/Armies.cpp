#include "server/Armies.h"
#include "server/Functions.h"
#include "server/Items.h"
#include "server/NewPlayers.h"

namespace tindlewick::server {
namespace {

using wire::ArmoryType, wire::ErrorCode;

void checkType(ArmoryType type) {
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
        if (id.empty() || id == "+") continue;
        auto* item = findItem(has, id);
        auto* type = !item || isLeaving(call.me(), id) ? nullptr : call.catalogue().find(item->type, item->level);
        if (!type || type->category != slot || type->pawnType != pawn.type)
            throw Refusal(ErrorCode::InvalidItem, "You have no such item for this slot");
    }
}

// A hero leads one pawn, and an item is worn once.
void checkTogether(const std::vector<wire::ArmoryPawn>& army) {
    std::vector<std::string> used;
    for (auto& pawn : army) {
        used.push_back(pawn.id.text());
        used.push_back(pawn.heroId);
        for (auto& [slot, id] : pawn.equipment)
            if (!id.empty() && id != "+") used.push_back(id);
    }
    std::ranges::sort(used);
    if (std::ranges::adjacent_find(used) != used.end())
        throw Refusal(ErrorCode::InvalidFormation, "Two pawns can't share a hero or an item");
}

wire::ReadAllPawnsResponse ReadAllPawns(Call& call, const wire::ArmoryRequest& request) {
    checkType(request.armoryType);
    auto* army = call.mine().armories.find(request.armoryType);
    return {army ? *army : std::vector<wire::ArmoryPawn>(), faultsOf(call.world, call.userId, request.armoryType), 0};
}

wire::SaveArmoryPawnResponse SavePawns(Call& call, const wire::SaveArmoryPawnsRequest& request) {
    checkType(request.armoryType);
    constexpr std::size_t most = 50;
    if (request.pawns.size() > most) throw Refusal(ErrorCode::InvalidFormation, "Too many pawns");
    for (auto& pawn : request.pawns) check(call, pawn);
    checkTogether(request.pawns);
    call.changeMine().armories.set(request.armoryType, request.pawns);
    return {faultsOf(call.world, call.userId, request.armoryType)};
}

wire::SaveArmoryPawnResponse SavePawn(Call& call, const wire::SaveArmoryPawnRequest& request) {
    checkType(request.armoryType);
    auto* saved = call.mine().armories.find(request.armoryType);
    auto army = saved ? *saved : std::vector<wire::ArmoryPawn>();
    auto place = std::ranges::find(army, request.pawn.id, &wire::ArmoryPawn::id);
    if (place == army.end()) army.push_back(request.pawn);
    else *place = request.pawn;
    return SavePawns(call, {std::move(army), request.armoryType});
}

wire::DeleteArmoryPawnResponse DeletePawn(Call& call, const wire::DeleteArmoryPawnRequest& request) {
    checkType(request.armoryType);
    auto& army = call.changeMine().armories.slot(request.armoryType);
    if (!std::erase_if(army, [&](auto& pawn) { return pawn.id == request.id; }))
        throw Refusal(ErrorCode::NoPawn, "There is no such pawn");
    return {faultsOf(call.world, call.userId, request.armoryType)};
}

wire::SaveArmoryPawnResponse CopyArmory(Call& call, const wire::CopyArmoryRequest& request) {
    checkType(request.fromType);
    checkType(request.toType);
    auto* from = call.mine().armories.find(request.fromType);
    auto errors = faultsOf(call.world, call.userId, request.fromType);
    if (from && (errors.empty() || !request.checkErrors)) {
        auto copy = *from;    // the map may move while it gets the new entry
        call.changeMine().armories.set(request.toType, std::move(copy));
    }
    return {errors};
}

wire::ReadAllHeroDefinitionsResponse ReadHeroDefinitions(Call& call, const Nothing&) {
    return {call.catalogue().heroes};
}
wire::ReadAllHeroResponse ReadMercenarys(Call& call, const wire::ReadAllRequest&) { return {call.mine().heroes, {}}; }
wire::ReadAllHeroResponse ReadNftHeroes(Call&, const wire::ReadAllItemRequest&) { return {}; }    // none exist here

wire::ReadHeroResponse RecruitMercenary(Call& call, const wire::RecruitMercenaryRequest& request) {
    constexpr std::size_t most = 100;
    if (request.heroType <= heroes::HeroType::None || request.heroType > heroes::HeroType::MercenaryCleric)
        throw Refusal(ErrorCode::Generic, "There is no such mercenary");
    if (call.mine().heroes.size() >= most) throw Refusal(ErrorCode::Generic, "You lead as many heroes as one can");
    auto hero = newHero(call.world, call.catalogue().hero(request.heroType).class_, 1);
    call.changeMine().heroes.push_back(hero);
    return {hero};
}

heroes::Hero& changeHero(Call& call, const std::string& id) {
    auto& heroes = call.changeMine().heroes;
    auto hero = std::ranges::find(heroes, id, &heroes::Hero::id);
    if (hero == heroes.end()) throw Refusal(ErrorCode::Generic, "You have no such hero");
    return *hero;
}

void DismissMercenary(Call& call, const wire::HeroRequest& request) {
    changeHero(call, request.heroId);
    auto& has = call.changeMine();
    for (auto& [type, army] : has.armories)
        if (std::ranges::find(army, request.heroId, &wire::ArmoryPawn::heroId) != army.end())
            throw Refusal(ErrorCode::Generic, "This hero leads a pawn of an army");
    std::erase_if(has.heroes, [&](auto& hero) { return hero.id == request.heroId; });
}

wire::ReadHeroResponse RenameHero(Call& call, const wire::RenameHeroRequest& request) {
    if (request.newName.size() > 40) throw Refusal(ErrorCode::Generic, "This name is too long");
    auto& hero = changeHero(call, request.heroId);
    hero.name = request.newName;
    count(call.world, call.userId, achievements::AchievementGroup::RenameHero);
    return {hero};
}

}

void Functions::addArmies() {
    add(Code::ReadAllPawns, ReadAllPawns);
    add(Code::SavePawn, SavePawn);
    add(Code::SavePawns, SavePawns);
    add(Code::DeletePawn, DeletePawn);
    add(Code::CopyArmory, CopyArmory);
    add(Code::ReadHeroDefinitions, ReadHeroDefinitions);
    add(Code::ReadMercenarys, ReadMercenarys);
    add(Code::ReadNftHeroes, ReadNftHeroes);
    add(Code::RecruitMercenary, RecruitMercenary);
    add(Code::DismissMercenary, DismissMercenary);
    add(Code::RenameHero, RenameHero);
}

}
