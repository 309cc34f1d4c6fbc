#pragma once

#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Heroes/HeroDisplayController.h"
#include "game/Kit/Heroes/PawnFilter.h"
#include "game/Kit/SlideIns/SlideIn.h"
#include "game/Kit/SortButtons.h"

namespace tindlewick::armory {

class ArmoryPawnDisplay;
class ArmoryTabController;

/// The army that the armory's mode says, as cards: the main army and its reserve, each with a free place at its end
/// until it is full.
/// It can be narrowed to classes and sorted; a card that is carried elsewhere makes an order of the player's own, in
/// which the army is also picked and placed. Nothing is shown before the first Refresh.
class ArmoryArmyController : public Component {
public:
    using Card = cards::HeroDisplayController;
    using Pawn = std::optional<ArmoryPawn>;

    void Refresh(const Pawn& pawn = {});    ///< as the store has it now; then that one is chosen
    void Refresh(const heroes::Hero& hero, ArmoryType armoryType);
    void Init(const std::vector<ArmoryPawn>& corePawns, const std::vector<ArmoryPawn>& supportPawns);

    void ShowTools(bool on) { SetActiveSafe(_tools, on); }

    void ActivateFirst();    ///< the first one; in an empty army the free place
    void ActivateCard(const Pawn& pawn);
    const cards::HeroDisplay& selected() const { return _selected; }
    ArmoryPawnDisplay* pawnDisplay() const { return _pawnDisplay.get(); }
    template <class F> Card* First(F predicate) const {
        auto found = std::ranges::find_if(_heroes, [&](auto& card) { return predicate(*card); });
        return found == _heroes.end() ? nullptr : found->get();
    }
    template <class F> std::vector<Card*> All(F predicate) const {
        std::vector<Card*> all;
        for (auto& card : _heroes)
            if (predicate(*card)) all.push_back(card.get());
        return all;
    }

    Event<> OnInitialized;
    Event<cards::HeroDisplay> OnSelected;

private:
    struct Cells {
        int columns = 4;
        float cardHeight = 288, lonePlaceHeight = 104;    // the second of a free place that has a row for itself
        FIELDS(columns, cardHeight, lonePlaceHeight)
    };
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void InitializeGrid(SceneObject& container, const std::vector<ArmoryPawn>& pawns, bool isCore);
    void Show(Card& card, const ArmoryPawn& pawn);
    Card& MakeCard(SceneObject& container);
    void Collect();
    void Activate(Card& card);
    void ShowPartOf(const Card& card);
    const Cells& cells() const;

    void HandleSort(kit::SortKey key, kit::SortDirection direction);
    void HandleFilterChanged();
    void HandleHeroSelected(const cards::HeroDisplay& display);
    Task<> HandleDragEnd(cards::HeroDisplay display);
    void HandlePawnRecruited(const ArmoryPawn& pawn);
    void HandlePawnChanged(const ArmoryPawn& pawn);
    void HandlePawnResigned(const ArmoryPawn& pawn);
    void HandlePawnsSaved();
    void HandleValidate();
    Task<> StartAddHero(cards::HeroDisplay display);
    void HandleAddHeroCancel();
    void CloseAddHero();

    std::string SortPreference() const;
    std::optional<kit::SortModeDefinition> StoredSort() const;
    void StoreSort(kit::SortModeDefinition sort);

    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<ArmorySubsystem> _armorySubsystem;
    Asset<heroes::HeroesSubsystem> _heroSubsystem;
    Maybe<ArmoryPawnDisplay> _pawnDisplay;
    Ref<SceneObject> _coreHeroesContainer;
    Maybe<SceneObject> _supportHeroesContainer;
    Maybe<kit::SortButtonGroup> _sortButtonGroup;
    Maybe<cards::PawnFilter> _filter;
    Maybe<SceneObject> _tools;    // both, folded away until they are wanted
    Maybe<ArmoryTabController> _tabs;
    Asset<SceneObject> _heroPrefab;
    Cells _touch, _desktop;    // a mouse meets smaller cards
    bool _readOnly = false;
    FIELDS(_profileSubsystem, _armorySubsystem, _heroSubsystem, _pawnDisplay, _coreHeroesContainer,
           _supportHeroesContainer, _sortButtonGroup, _filter, _tools, _tabs, _heroPrefab, _touch, _desktop, _readOnly)
    OPERATIONS(ShowTools)

    std::vector<Ref<Card>> _heroes;    // in the order of the grids, free places too
    cards::HeroDisplay _selected;
    Ref<slideins::SlideIn> _addHeroes;
    Scope _listening;
};

}
