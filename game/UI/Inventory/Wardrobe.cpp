/*
 * Answers which things are in use and by whom, and takes them off. Two sources are joined for
 * this: the pawns' equipment in the armory, and the commander's pet in the profile. Nothing is
 * cached here, so each answer is a snapshot of what the subsystems hold at the time.
 */
#include "game/UI/Inventory/Wardrobe.h"

#include "game/Board/Entities/DisplayPawn.h"
#include "game/Core/Player/PlayerMessages.h"
#include "protocol/Faces.h"

namespace tindlewick::inventory {

DATA_ASSET(Wardrobe, SingleAsset)

Task<> Wardrobe::Load() {
    using enum wire::ArmoryType;
    for (auto army : {BattleTowerDefense, BattleTowerDefenseDraft}) co_await _armorySubsystem->LoadData(army);
}

std::unordered_set<std::string> Wardrobe::Worn() const {
    auto worn = _armorySubsystem->GetWornItems();
    // An empty id means no pet, and must not get into the set.
    if (auto& pet = _profileSubsystem->profile().commanderPetItemId; !pet.empty()) worn.push_back(pet);
    return {worn.begin(), worn.end()};
}

std::unordered_set<std::string> Wardrobe::Improving(std::vector<items::Item> things) const {
    std::unordered_set<std::string> improving;
    for (auto& fitting : _armorySubsystem->Improving(std::move(things)))
        for (auto& thing : fitting.things) improving.insert(thing.nftItem.id);
    return improving;
}

Sprite Wardrobe::FaceOf(const std::string& nftId) const {
    using enum wire::ArmoryType;
    auto& profile = _profileSubsystem->profile();
    // Without this an empty id would equal the unset pet id of a commander who has none, and
    // return his face.
    if (nftId.empty()) return {};
    if (profile.commanderPetItemId == nftId) {
        const auto commander = _commanderConfig->GetAppearance(profile.commanderType);
        return commander ? commander->portraitRound : Sprite();
    }
    for (auto army : {Ranked, BattleTowerDefense, BattleTowerDefenseDraft, BattleTowerAttack})
        for (auto& pawn : _armorySubsystem->GetPawns(army)) {
            const bool wearsIt = std::ranges::any_of(pawn.equipment, [&](auto& slot) { return slot.second == nftId; });
            const auto hero = wearsIt ? _heroesSubsystem->GetHeroById(pawn.heroId) : nullptr;
            Sprite face;
            // A pawn whose hero or portrait can't be found doesn't end the search; a later pawn
            // may still give a face.
            if (hero && Sprite::parse(entities::portraitOf(hero->type, heroes::faceOf(hero->id), true), face))
                return face;
        }
    return {};
}

Task<> Wardrobe::TakeOff(std::string nftId) {
    auto& profile = _profileSubsystem->profile();
    // The same commander is set again with an empty pet, which removes only the pet.
    if (profile.commanderPetItemId == nftId) co_await _profileSubsystem->SetCommander(profile.commanderType, {});
    co_await _armorySubsystem->TakeOff(std::move(nftId));
}

Task<> Wardrobe::TakeOff(Ref<items::ItemView> view) {
    // Pending is not reset here, even on failure: the caller has to rebuild its cards.
    view->pending = true;
    view->FireItemUpdated();
    try {
        co_await TakeOff(view->item.nftItem.id);
    } catch (const std::exception&) { player::playerMessages().ShowErrorMessage(std::current_exception()); }
}

}
