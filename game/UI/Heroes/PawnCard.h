#pragma once

#include "game/Core/Items/MatchItems.h"
#include "game/UI/Grid/PooledGridController.h"
#include "game/UI/Heroes/HeroDisplayController.h"
#include "game/UI/Items/ItemAttributes.h"

// Pawns of an army without their heroes: what class they are, and how well they are equipped.
namespace tindlewick::pawns {

using cards::CardFlag, wire::ArmoryPawn, wire::GameplayPawn;

/// One pawn as a small card, or the empty place beside it. Like a hero's card it says why it can't be chosen.
class PawnCard : public Component {
public:
    void Init(const ArmoryPawn& pawn);
    void Init(const GameplayPawn& pawn, bool allowSelectionWhenDisabled);
    const ArmoryPawn& armoryPawn() const { return _armoryPawn; }
    const std::optional<GameplayPawn>& gameplayPawn() const { return _gameplayPawn; }

    bool isSelected() const { return _toggle->isOn() || _emptyToggle->isOn(); }
    void Select() { (wire::IsEmptyArmoryPawn(_armoryPawn) ? *_emptyToggle : *_toggle).setIsOn(true); }
    void Deselect() { _toggle->setIsOn(false); }
    void SelectSilently(bool value) { _toggle->SetIsOnWithoutNotify(value); }    ///< for a card that is bound anew
    void SelectEmpty() { _emptyToggle->setIsOn(true); }
    void DeselectEmpty() { _emptyToggle->setIsOn(false); }
    void AddTo(ToggleGroup& group);

    bool isEnabled() const { return !_grayScaleApplier->isGrey(); }
    void SetEnabled(bool value);    ///< a flagged card stays off
    bool isOverpowered() const { return _flags->has(CardFlag::Overpowered); }
    bool isUnderpowered() const { return _flags->has(CardFlag::Underpowered); }
    bool hasSquadSizeReached() const { return _flags->has(CardFlag::SquadSizeReached); }
    void SetOverpowered(bool value, bool instant) { set(CardFlag::Overpowered, value, instant); }
    void SetUnderpowered(bool value, bool instant) { set(CardFlag::Underpowered, value, instant); }
    void SetSquadSizeReached(bool value, bool instant) { set(CardFlag::SquadSizeReached, value, instant); }

    void ActivateNotification() { SetActiveSafe(_notificationBadge, true); }
    void DeactivateNotification() { SetActiveSafe(_notificationBadge, false); }

    Event<ArmoryPawn, std::optional<GameplayPawn>> OnSelected, OnDeselected;
    Event<> OnEmptySelected, OnEmptyDeselected;

private:
    void Created() override;
    void set(CardFlag flag, bool value, bool instant);
    void show(int ancientPower, const std::vector<items::Item>& worn);
    void showPlate();

    Asset<cards::DisplayPawnConfig> _pawnConfig;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<Toggle> _toggle, _emptyToggle;
    Ref<shared::GrayScaleApplier> _grayScaleApplier;
    Ref<cards::CardFlags> _flags;
    Ref<Image> _portrait, _edge, _icon;
    Ref<Text> _ancientPower, _name;
    Ref<SceneObject> _supportIcon;
    Maybe<SceneObject> _notificationBadge;
    Map<items::Category, Ref<items::ItemIndicator>> _itemIndicators;
    Sprite _coreBackground, _supportBackground, _disabledBackground;
    FIELDS(_pawnConfig, _itemSubsystem, _toggle, _emptyToggle, _grayScaleApplier, _flags, _portrait, _edge, _icon,
           _ancientPower, _name, _supportIcon, _notificationBadge, _itemIndicators, _coreBackground, _supportBackground,
           _disabledBackground)

    ArmoryPawn _armoryPawn;
    std::optional<GameplayPawn> _gameplayPawn;
    bool _allowSelectionWhenDisabled = false;
};

class PawnCardElement : public grid::PooledElement<ArmoryPawn> {
public:
    PawnCard& card() const { return *find<PawnCard>(); }
    const ArmoryPawn& data() const override { return card().armoryPawn(); }
    void setData(const ArmoryPawn& pawn) override { card().Init(pawn); }
};

/// A list of pawns, of which one can be chosen. It remembers which, whatever is scrolled or built anew.
class PawnCardGridController : public grid::PooledGridController<ArmoryPawn, PawnCardElement> {
public:
    void Initialize(std::vector<ArmoryPawn> pawns);
    void Select(const ArmoryPawn& pawn);
    void Deselect();
    PawnCard* GetCard(const Guid& pawnId) const;    ///< none while it is out of sight
    PawnCard* GetSelected() const;

    Event<ArmoryPawn> OnSelected, OnDeselected;
    Event<> OnEmptySelected, OnEmptyDeselected;

private:
    void Created() override;
    void bind(Rect& element, int index, bool isNew) override;
    void Return(PawnCardElement& element) override;
    void setUp(PawnCard& card);
    void showEmpty();
    void HandleSelected(ArmoryPawn pawn, std::optional<GameplayPawn>);
    void HandleDeselected(ArmoryPawn pawn, std::optional<GameplayPawn>) { OnDeselected(pawn); }
    void HandleEmptySelected();
    void HandleEmptyDeselected();

    Ref<ToggleGroup> _toggleGroup;
    Ref<SceneObject> _viewport, _empty;
    FIELDS(_toggleGroup, _viewport, _empty, OnSelected, OnDeselected, OnEmptySelected, OnEmptyDeselected)

    std::optional<Guid> _selected;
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
