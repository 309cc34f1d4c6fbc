#pragma once

#include "game/Core/Items/ItemSubsystem.h"

namespace tindlewick::match {

/// An army as a designer equips it, for matches that no server hands out armies for. What isn't told is as every new
/// pawn has it: the broken items of its class. A file with a fault is refused when it is read.
class LocalMatchArmory : public DataAsset {
public:
    /// The same pawns with new ids each time; no item counts above the level that the rank allows.
    std::vector<wire::GameplayPawn> ToGameplayPawnsFor(wire::Player player, wire::Rank rank,
                                                       const config::ConfigSubsystem& config,
                                                       const items::ItemSubsystem& items) const;

    struct Item {
        items::NftType type{};
        items::Level level{};
        float quality = 0;    ///< 0 to 1
        bool nonNft = false;
        items::NftType firstGemType{}, secondGemType{};
        items::Level firstGemLevel = items::Level::One, secondGemLevel = items::Level::One;
        FIELDS(type, level, quality, nonNft, firstGemType, secondGemType, firstGemLevel, secondGemLevel)

        static Item Broken(wire::PawnType class_, items::Category slot);
        bool CanHaveGems() const { return items::GetRarity(type) != items::Rarity::Common && !nonNft; }
        /// What is wrong with it where it is worn, a line each.
        std::string ValidationMessage(wire::PawnType class_, items::Category slot) const;

        items::Level EffectiveLevel(wire::Rank rank) const;
        items::AttributeStack GetAttributes(wire::Rank rank, const items::ItemSubsystem& items) const;
        wire::MatchItem ToMatchItem(wire::Rank rank, const items::ItemSubsystem& items) const;
        std::vector<wire::NakamaItem> GetGems(wire::Rank rank) const;
    };

    struct Pawn {
        std::string name = "Unnamed";
        bool isCore = true;
        wire::PawnType type{};
        heroes::HeroType hero{};
        std::int32_t exp = 0, level = 0, range = 4;
        std::vector<wire::SkillType> skills;
        Map<items::Category, Item> equipment;
        Map<wire::PawnType, float> typeBonus;
        FIELDS(name, isCore, type, hero, exp, level, range, skills, equipment, typeBonus)

        void Repair();    ///< gives what a new pawn has wherever nothing is told
        std::string ValidationMessage() const;
        wire::GameplayPawn ToGameplayPawn(wire::Player player, wire::Rank rank, const config::ConfigSubsystem& config,
                                          const items::ItemSubsystem& items) const;
    };
    const std::vector<Pawn>& pawns() const { return _pawns; }

private:
    void Loaded() override;
    std::vector<Pawn> _pawns;
    FIELDS(_pawns)
};

}
