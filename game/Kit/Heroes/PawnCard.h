#pragma once

#include "game/Core/Items/MatchItems.h"
#include "game/Kit/Heroes/HeroDisplayController.h"
#include "game/Kit/Items/ItemAttributes.h"

// Pawns of an army without their heroes: what class they are, and how well they are equipped.
namespace tindlewick::pawns {

using wire::ArmoryPawn, wire::GameplayPawn;

/// One pawn as a small card, or the empty place beside it.
class PawnCard : public cards::ChoosableCard {
public:
    void Init(const ArmoryPawn& pawn);
    void Init(const GameplayPawn& pawn, bool allowSelectionWhenDisabled);
    const ArmoryPawn& armoryPawn() const { return _armoryPawn; }
    const std::optional<GameplayPawn>& gameplayPawn() const { return _gameplayPawn; }

    bool isSelected() const { return _toggle->isOn() || _emptyToggle->isOn(); }
    void Select() { (wire::IsEmptyArmoryPawn(_armoryPawn) ? *_emptyToggle : *_toggle).setIsOn(true); }
    void Deselect() { _toggle->setIsOn(false); }
    void SelectEmpty() { _emptyToggle->setIsOn(true); }
    void DeselectEmpty() { _emptyToggle->setIsOn(false); }

    Event<ArmoryPawn, std::optional<GameplayPawn>> OnSelected, OnDeselected;
    Event<> OnEmptySelected, OnEmptyDeselected;

private:
    void Created() override;
    void show(int ancientPower, const std::vector<items::Item>& worn);
    void showState() override;

    Asset<cards::DisplayPawnConfig> _pawnConfig;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<Image> _portrait, _edge, _icon;
    Ref<Text> _ancientPower, _name;
    Ref<SceneObject> _supportIcon;
    Map<items::Category, Ref<items::ItemIndicator>> _itemIndicators;
    Sprite _coreBackground, _supportBackground, _disabledBackground;
    FIELDS(_pawnConfig, _itemSubsystem, _portrait, _edge, _icon, _ancientPower, _name, _supportIcon, _itemIndicators,
           _coreBackground, _supportBackground, _disabledBackground)

    ArmoryPawn _armoryPawn;
    std::optional<GameplayPawn> _gameplayPawn;
};

class PawnCardElement : public cards::ChoiceElement<ArmoryPawn> {
public:
    PawnCard& card() const { return *find<PawnCard>(); }
    const ArmoryPawn& data() const override { return card().armoryPawn(); }
    void setData(const ArmoryPawn& pawn) override { card().Init(pawn); }
    static Guid idOf(const ArmoryPawn& pawn) { return pawn.id; }
};

/// A list of pawns, of which one can be chosen (see Heroes/PawnGrid). Only who is in sight has a card.
class PawnCardGridController : public cards::ChoiceGridController<ArmoryPawn, PawnCardElement> {
public:
    void Select(const ArmoryPawn& pawn);
    PawnCard* GetCard(const Guid& pawnId) const;

private:
    FIELDS(OnSelected, OnDeselected, OnEmptySelected, OnEmptyDeselected)
};

/// Paints any widget in the look of a class. What a template doesn't have is left out.
class PawnAppearance : public Component {
public:
    void Init(wire::PawnType type);
    wire::PawnType type() const { return _type; }

private:
    Asset<cards::DisplayPawnConfig> _displayPawnConfig;
    Maybe<Image> _background, _portrait, _icon;
    Maybe<Text> _name;
    bool _useCardPortrait = false;
    FIELDS(_displayPawnConfig, _background, _portrait, _icon, _name, _useCardPortrait)
    OPERATIONS(Init)
    wire::PawnType _type{};
};

}
