#pragma once

#include "game/Kit/Items/ItemGridController.h"
#include "game/Kit/Presses.h"
#include "game/Kit/SlideIns/SlideIn.h"

namespace tindlewick::items {

/// Shows one item at length. Every screen has its own.
class ItemDetailsController : public Component {
public:
    virtual void Display(const Item& item) = 0;
};

/// A panel in which the player chooses one item: a press on a card shows it, the button takes it. What there is to
/// choose from, its screen tells.
class ItemSelectionController : public Component {
public:
    /// Screens derive from it. It may be rebuilt as often as it likes, say when a filter changes.
    class ViewBuilder : public Object {
    public:
        Event<> OnRebuild;
        void Rebuild() { OnRebuild(); }
        /// At first it may mark what is chosen already by its `selected`.
        virtual ItemViews Build(const ItemSubsystem& itemSubsystem, bool initial) = 0;
    };

    void Open(Pin<ViewBuilder> viewBuilder, Ref<ItemDetailsController> itemDetailsController = {});
    void Close();    ///< the screen does, once it has what it wants
    void HandleSelect();
    void HandleCancel();
    void PreSelectItem(Ref<ItemView> view, bool sendCallback);
    bool IsOpen() const { return _isOpen; }
    Event<Ref<ItemView>> onPreSelect, onSelect;
    Event<> onCancel;

private:
    void Build(bool initial);
    void HandleItemClicked(Ref<ItemView> view) { PreSelectItem(view, true); }
    void HandleViewBuilderRebuild() { Build(false); }
    void showSelection(bool hasSelection);

    Asset<ItemSubsystem> _itemSubsystem;
    Ref<ItemGridController> _itemGridController;
    Ref<slideins::SlideIn> _slideIn;
    Ref<Selectable> _selectButton;
    Maybe<SceneObject> _noItemSelectedContainer, _itemSelectedContainer;
    FIELDS(onPreSelect, onSelect, onCancel, _itemSubsystem, _itemGridController, _slideIn, _selectButton,
           _noItemSelectedContainer, _itemSelectedContainer)
    OPERATIONS(Close, HandleSelect, HandleCancel)

    Pin<ViewBuilder> _viewBuilder;
    Ref<ItemDetailsController> _itemDetailsController;
    Pin<ItemView> _preSelectedItemView;
    bool _isOpen = false;
};

}
