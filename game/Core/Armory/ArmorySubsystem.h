#pragma once

#include "game/Core/Armory/HeroesSubsystem.h"
#include "game/Core/Items/Beneficiary.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Core/Player/Sorting.h"
#include "game/Core/Profile/ProfileSubsystem.h"

namespace tindlewick::armory {

using wire::ArmoryMessage, wire::ArmoryPawn, wire::ArmoryType;

/// Somebody of an army who would be better off with things that nobody wears, and what they make of him.
struct Fitting {
    ArmoryPawn pawn;    ///< as he would wear them
    std::vector<items::Item> things;
    items::AttributeSet before, after;

    using Gain = items::Better;
    std::vector<Gain> Gains() const;    ///< what gets better, the greatest change first
};

/// Who of the main army would gain most by a thing, or lose least, and what he wears in its place.
struct Comparison {
    ArmoryPawn pawn;
    items::Item worn;
    float gain = 0;           ///< as a share of his strength
    bool isAllowed = true;    ///< the army's rank has room for it
};

/// The player's armies as the server last told them, each with what it finds wrong with it. An army that was never
/// loaded is empty. Whoever changes a pawn changes a copy, and hands it in.
class ArmorySubsystem : public communication::PlayerStore {
public:
    // ---- Loading. A refusal is shown, and what was there stays.
    Task<> LoadData();    ///< the armies for ranked matches and for the tower: both or none
    Task<> LoadData(ArmoryType armoryType);

    /// The army that the open screen is about: what is asked or done without a type is about it.
    ArmoryType GetMode() const { return _armoryType; }
    void SetMode(ArmoryType mode) { _armoryType = mode; }

    // ---- Changing. The first three show a refusal, the others fail with it.
    Task<std::optional<ArmoryPawn>> RecruitHero(heroes::Hero hero, bool asCore);    ///< none for a commander
    Task<bool> SavePawns(std::vector<ArmoryPawn> pawns);    ///< as the whole army, in this order; false when refused
    Task<bool> PutOn(std::vector<Fitting> fittings);        ///< in the army for ranked matches; false when refused
    Task<> Change(ArmoryPawn pawn, bool moved);             ///< moved: it has changed between core and support
    Task<> Resign(ArmoryPawn pawn) { return Resign(std::move(pawn), _armoryType); }
    Task<> Resign(ArmoryPawn pawn, ArmoryType armoryType);
    Task<> ResignPawnsByHeroId(std::string heroId);    ///< from every army
    Task<> UnequipItem(std::string nftId);
    Task<> TakeOff(std::string nftId);    ///< the same in every army
    /// Changes come one after another, each begins from what the one before has left:
    ///     auto turn = co_await armory.MyTurn();  auto pawn = …;  co_await armory.Change(pawn, false);
    Task<std::shared_ptr<void>> MyTurn();

    Event<ArmoryPawn> OnPawnRecruited, OnPawnResigned, OnPawnChanged, OnPawnMoved;
    Event<> OnPawnsSaved;
    Event<> OnValidate;    ///< the server has judged an army anew
    void FirePawnChangedEvent(const ArmoryPawn& pawn) { OnPawnChanged(pawn); }

    // ---- The armies
    const std::vector<ArmoryPawn>& pawns() const { return armyOf(_armoryType).pawns; }
    const std::vector<ArmoryPawn>& GetPawns(ArmoryType armoryType) const { return armyOf(armoryType).pawns; }
    const std::vector<ArmoryMessage>& messages() const { return GetMessages(_armoryType); }
    const std::vector<ArmoryMessage>& GetMessages(ArmoryType armoryType) const { return armyOf(armoryType).errors; }
    void SetMessages(std::vector<ArmoryMessage> messages) { SetMessages(std::move(messages), _armoryType); }
    bool HasErrors(ArmoryType armoryType) const;    ///< the server would refuse a match with it
    std::string GetTitle(ArmoryType armoryType) const;
    const std::optional<ArmoryPawn>& movedPawn() const { return _movedPawn; }    ///< the last one
    void ClearMovedPawn() { _movedPawn.reset(); }

    template <class F> bool HasArmoryPawn(F predicate, ArmoryType armoryType) const {
        return std::ranges::any_of(GetPawns(armoryType), predicate);
    }
    template <class F> const ArmoryPawn* First(F predicate, ArmoryType armoryType) const {
        auto found = std::ranges::find_if(GetPawns(armoryType), predicate);
        return found != GetPawns(armoryType).end() ? &*found : nullptr;
    }
    template <class F> std::vector<ArmoryPawn> All(F predicate, ArmoryType armoryType) const {
        std::vector<ArmoryPawn> all;
        std::ranges::copy_if(GetPawns(armoryType), std::back_inserter(all), predicate);
        return all;
    }
    const ArmoryPawn* GetArmoryPawnByHeroId(const std::string& heroId, ArmoryType armoryType) const;
    const ArmoryPawn* GetArmoryPawnByHeroId(const std::string& heroId) const;    ///< in the first army that has one
    Map<ArmoryType, ArmoryPawn> GetArmoryPawnsByHeroId(const std::string& heroId) const;
    std::vector<ArmoryType> GetArmoryTypesByHero(const std::string& heroId) const;
    std::vector<std::string> GetEquippedItems() const;    ///< the player's own, not what everybody starts with
    std::vector<std::string> GetWornItems() const;        ///< the same of every army that was loaded
    bool ItemIsEquipped(const std::string& nftId) const;
    /// By ancient power or by the hero's level; otherwise as the player has arranged them.
    std::vector<ArmoryPawn> SortPawns(std::vector<ArmoryPawn> pawns, player::SortKey key,
                                      player::SortDirection direction) const;

    /// Each of these things on whoever of the main army for ranked matches gains most by it, within what his rank
    /// allows. What nobody gains by is left out.
    std::vector<Fitting> FittingsOf(std::vector<items::Item> things) const;
    std::vector<Fitting> Improving(std::vector<items::Item> things) const;    ///< those of them that raise a number
    std::set<std::string> HeroesToDress() const;    ///< for whom the player has something better than what they wear
    /// Likewise one thing that needn't be the player's, by what it is worth. None if nobody there could wear it.
    std::optional<Comparison> Compare(const items::ItemType& type, const items::AttributeStack& worth) const;

    // ---- How strong they are, and may be
    static constexpr int CORE_SIZE = 8;
    /// Of what it wears, and of who leads it: as in a match, which counts no item above the level of the player's rank.
    items::AttributeSet attributesOf(const ArmoryPawn& pawn) const;
    items::AttributeSet attributesOf(const std::vector<items::Item>& worn, const heroes::Hero* hero) const;
    items::Level countedLevel(items::ItemTypeIdentifier item) const;
    /// The highest level that counts, if that is below the level of one of them.
    std::optional<items::Level> limitOf(const std::vector<items::Item>& worn) const;
    int GetAncientPower(const ArmoryPawn& pawn) const;
    int GetCurrentArmoryAp(bool includeSupport) const { return GetCurrentArmoryAp(_armoryType, includeSupport); }
    int GetCurrentArmoryAp(ArmoryType armoryType, bool includeSupport) const;
    int GetSupportArmoryAp() const { return GetCurrentArmoryAp(true) - GetCurrentArmoryAp(false); }
    int GetAncientPowerCap() const;    ///< what the player's rank allows an army, and below what it demands
    int GetAncientPowerMinimum() const;
    bool IsCoreFull() const { return count(true) >= CORE_SIZE; }
    bool IsSupportFull() const;
    int maxSupport() const;    ///< places in the reserve
    int extraSupportSlots() const { return armyOf(ArmoryType::Ranked).extraSupport; }

    void Setup() override;

private:
    void HandleItemLost(const std::string& nftId);
    struct Armies {
        wire::ReadAllPawnsResponse ranked, tower;
    };
    Task<Armies> ReadAll();
    Task<> Read() override;
    void TellLoaded() override { OnValidate(); }
    void CleanUp() override;
    const wire::ReadAllPawnsResponse& armyOf(ArmoryType armoryType) const;
    const wire::RankingInformation& rank() const;
    int count(bool isCore) const;
    void Store(ArmoryType armoryType, wire::ReadAllPawnsResponse army);
    Task<> Save(ArmoryPawn pawn, ArmoryType army);
    static std::vector<std::string> wornBy(const std::vector<ArmoryPawn>& pawns);
    void SetMessages(std::vector<ArmoryMessage> messages, ArmoryType armoryType);

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    std::vector<ArmoryType> _armoryTypes{ArmoryType::Ranked, ArmoryType::BattleTowerAttack};
    Map<ArmoryType, LocalizedString> _armoryTitles;
    FIELDS(_configSubsystem, _profileSubsystem, _itemSubsystem, _heroesSubsystem, _armoryTypes, _armoryTitles)

    Map<ArmoryType, wire::ReadAllPawnsResponse> _armies;
    std::optional<ArmoryPawn> _movedPawn;
    ArmoryType _armoryType = ArmoryType::Ranked;
    Busy _changing;
};

}
