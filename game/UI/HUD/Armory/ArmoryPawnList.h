/*
 * Declares the list of placeable pawns, which is filled through Init, asked for its cards by the
 * getters, and heard through its two events. The rest is driven by match events and by LateUpdate,
 * which all work on the cards held here.
 */
#pragma once

#include "engine/widgets/ScrollView.h"
#include "game/Core/Match/Action.h"
#include "game/Kit/Heroes/HeroDisplayController.h"
#include "game/Kit/Heroes/PawnFilter.h"
#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::hud {

/// The pawns that can be placed this turn. Its cards keep in step with the board, and tell why one can't join.
class ArmoryPawnList : public MatchWidget {
public:
    // Doesn't wait for the rebuild, so a caller can't count on the new cards being there when this
    // returns.
    void Init(std::vector<wire::GameplayPawn> pawns) { rebuild(std::move(pawns)).forget(); }
    cards::PawnFilter& filter() const { return *_filter; }
    // Null if no card fits. Ids in ignore are passed over, which lets a caller ask again for the
    // next one.
    cards::HeroDisplayController* GetFirstPlaceable(wire::PawnType type, bool isCore,
                                                    const std::vector<Guid>& ignore = {}) const;
    std::vector<cards::HeroDisplayController*> GetPlacables() const;
    Event<wire::GameplayPawn> OnPawnSelected, OnPawnDeselected;

private:
    void Follow(match::EventBus& events) override;
    Task<> rebuild(std::vector<wire::GameplayPawn> pawns);
    void LateUpdate() override;
    Task<> flag();
    void ApplyFilter();
    void HandlePawnSelected();
    void HandleActionPlanned(actions::ActionPtr action);
    Task<> HandleActionCanceled(actions::ActionPtr action);
    Task<> HandleGhostsChanged();
    cards::HeroDisplayController* GetCard(const Guid& id) const;

    Ref<cards::PawnFilter> _filter;
    Ref<ScrollView> _scrollView;
    Ref<ToggleGroup> _toggleGroup;
    Asset<SceneObject> _pawnCardPrefab;
    int _rowsAtOnce = 4;    // that are seen without scrolling, and then need no filter
    // Both have the same width, so by default only the height gives way.
    vec2 _leastCard{179, 150}, _mostCard{179, 222};
    FIELDS(_filter, _scrollView, _toggleGroup, _pawnCardPrefab, _rowsAtOnce, _leastCard, _mostCard)

    std::vector<wire::GameplayPawn> _pawns;
    std::vector<Ref<cards::HeroDisplayController>> _cards;
    Latest _flagging;
    // The size last given to the grid. Zero is below the least card, so the first LateUpdate sets
    // it.
    vec2 _card{0};
};

}
