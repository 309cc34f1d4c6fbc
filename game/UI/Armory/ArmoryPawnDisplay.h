#pragma once

#include "game/Kit/Heroes/HeroDisplayController.h"
#include "game/Kit/Items/FilterController.h"
#include "game/Kit/Presses.h"
#include "game/Kit/Stages/Previews.h"
#include "game/UI/Armory/ArmoryItems.h"

namespace tindlewick::armory {

class ArmoryPawnTypeSelector;

/// The chosen pawn of an army beside its grid: the figure with its weapon, what it wears, and what that makes of it. A
/// press on a slot opens the choice of items, and while one is looked at, the numbers tell what it would change.
/// Without a pawn it shows one of the classes with what everybody starts with.
///
/// All changes are saved at once. The slots show them before the answer, and go back when they are refused.
class ArmoryPawnDisplay : public Component {
public:
    using Category = items::Category;

    void Select(const cards::HeroDisplay& heroDisplay);
    void Preview(wire::PawnType type);
    void Show();
    void Hide(bool instant);
    const cards::HeroDisplay& heroDisplay() const { return _display; }
    bool IsPreview() const { return _type != wire::PawnType::None; }
    void ShowBadges(const std::vector<Category>& slots);    ///< what is wrong with the pawn is there

    Task<> Equip(items::Item item);
    Task<> UnequipAll();
    Task<> MoveToCore() { return Move(true); }
    Task<> MoveToSupport() { return Move(false); }
    Task<> Resign();
    Task<> ChangeName();
    void OpenClasses();
    void CloseClasses();    ///< back to the pawn

private:
    using Edit = std::function<void(ArmoryPawn&)>;
    void Created() override;
    void Disabled() override;
    Task<> Change(Edit edit, bool moved);
    Task<> Move(bool isCore);
    void ShowPawn();
    void ShowButtons();
    void InitItems();
    void InitSlot(Category category, const items::Item& item);
    items::AttributeSet AttributesOf(const std::vector<items::Item>& items) const;
    void HandleSlotClicked(Category category);
    void HandleItemEquipPreview(const Ref<items::ItemView>& view);
    Task<> HandleItemEquip(Ref<items::ItemView> view);
    void HandleItemEquipCanceled();
    void CloseSelection();
    Task<> HandleAttributeClicked(Ref<items::AttributeController> row);
    void PlaceFigure(wire::PawnType type);
    void ArmFigure();

    Asset<cards::DisplayPawnConfig> _pawnConfig;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<ArmorySubsystem> _armorySubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<stages::MainMenuSubsystem> _mainMenuSubsystem;
    Maybe<stages::StageView> _turnPreview;
    Ref<OpacityGroup> _canvasGroup, _selectedActionsCanvasGroup, _previewActionsCanvasGroup;
    Ref<Text> _name, _levelText;
    Ref<Text> _limit;    // {level}: above it the player's rank counts nothing
    Ref<ArmoryBlessingBonusController> _armoryBlessing;
    Ref<Selectable> _moveToCoreButton, _moveToSupportButton, _unequipAllButton;
    Ref<items::ItemAttributesController> _attributesControl;
    Map<Category, Ref<items::ItemEquipmentController>> _slotControls;
    Map<Category, Ref<SceneObject>> _displaySlotBadges;
    Ref<items::ItemSelectionController> _itemSelection;
    Ref<ArmoryItemDetailsController> _itemDetails;
    Maybe<items::FilterController> _filter;
    Ref<ArmoryPawnTypeSelector> _typeSelector;
    std::vector<Ref<SceneObject>> _ofPawnsOnly;    // what a class has not
    Asset<SceneObject> _renamePopup, _resignPopup;
    float _fadeDuration = 0.25f;
    Ease _fadeEasing = Ease::Linear;
    FIELDS(_pawnConfig, _heroesSubsystem, _armorySubsystem, _itemSubsystem, _mainMenuSubsystem, _turnPreview,
           _canvasGroup, _selectedActionsCanvasGroup, _previewActionsCanvasGroup, _name, _levelText, _limit,
           _armoryBlessing, _moveToCoreButton, _moveToSupportButton, _unequipAllButton, _attributesControl,
           _slotControls, _displaySlotBadges, _itemSelection, _itemDetails, _filter, _typeSelector, _ofPawnsOnly,
           _renamePopup, _resignPopup, _fadeDuration, _fadeEasing)
    OPERATIONS(UnequipAll, MoveToCore, MoveToSupport, Resign, ChangeName, OpenClasses, CloseClasses)

    cards::HeroDisplay _display;
    wire::PawnType _type = wire::PawnType::None;    // the class that is looked at, if any
    std::vector<items::Item> _items;
    items::AttributeSet _attributes;
    Map<Category, std::shared_ptr<items::ItemSlot>> _pawnItemSlots;
    std::optional<Category> _selectedItemSlot;
    std::optional<items::Filter> _choice;    // what the selection is narrowed by
    Ref<entities::DisplayPawn> _previewPawn;
};

/// Chooses a class to look at.
class ArmoryPawnTypeSelector : public Component {
public:
    void setDefault(wire::PawnType type) { _default = type; }
    void Show();
    void Hide();
    bool IsVisible() const { return object().isActiveSelf(); }
    void Select(wire::PawnType type) { OnSelected(type); }
    Event<wire::PawnType> OnSelected;

private:
    void Created() override;
    Map<wire::PawnType, Ref<Toggle>> _typeToggles;
    wire::PawnType _default = wire::PawnType::Knight;
    FIELDS(_typeToggles, _default)
};

}
