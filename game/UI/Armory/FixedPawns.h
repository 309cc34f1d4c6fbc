#pragma once

#include "game/Kit/Heroes/PawnCard.h"
#include "game/UI/Armory/ArmoryArmyController.h"

// An army as a row of places whose number is fixed, for a screen that fills them itself.
namespace tindlewick::armory {

/// One of them: a pawn's card, or an invitation to fill it.
class ArmoryPawnCardSlotController : public Component {
public:
    void Init(const std::optional<ArmoryPawn>& pawn);
    void Clear();
    pawns::PawnCard& pawnCard() const { return *_pawnCard; }
    bool isEmpty() const { return _isEmpty; }
    bool isSelected() const { return !_isEmpty && _pawnCard->isSelected(); }
    void HandleEmptySelected() { OnEmptySelected(this); }

    Event<ArmoryPawn> OnCardSelected;
    Event<Ref<ArmoryPawnCardSlotController>> OnEmptySelected;

private:
    void show(bool isEmpty);
    Ref<pawns::PawnCard> _pawnCard;
    Ref<SceneObject> _emptyContainer;
    FIELDS(OnCardSelected, _pawnCard, _emptyContainer)
    OPERATIONS(HandleEmptySelected)
    bool _isEmpty = true;
    Scope _listening;
};

class ArmoryFixedPawnsController : public ArmoryArmyController {
public:
    using Slot = ArmoryPawnCardSlotController;
    void Init(const std::vector<ArmoryPawn>& fixedArmoryPawns);
    void InitFirstEmpty();    ///< one place at a time invites
    Task<> ActivateFirst();
    Task<> ActivateCard(std::optional<ArmoryPawn> pawn);
    Slot* GetFirstEmptySlot() const { return First(&Slot::isEmpty); }
    Slot* GetSelectedSlot() const { return First(&Slot::isSelected); }
    void HandleEmptySelected(const Ref<Slot>& slot);

private:
    template <class F> Slot* First(F predicate) const {
        auto found =
            std::ranges::find_if(_fixedPawnCardSlots, [&](auto& slot) { return std::invoke(predicate, *slot); });
        return found == _fixedPawnCardSlots.end() ? nullptr : found->get();
    }
    std::vector<Ref<Slot>> _fixedPawnCardSlots;
    FIELDS(_fixedPawnCardSlots)
};

}
