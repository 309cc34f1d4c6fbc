/*
 * Declares the tab where equipment of one level is traded for a single new item. It joins the
 * grid, the slots, the preview and the merge animation, which know each other only through this
 * class. Two states last longer than a call: the running trade with its response, and the newest
 * preview request, against which late answers are measured.
 */
#pragma once

#include "game/Core/Forge/ForgeSubsystem.h"
#include "game/Kit/FadeTransition.h"
#include "game/Kit/Items/FilterController.h"
#include "game/Kit/Items/ItemGridController.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/UI/Forge/MergeSpiral.h"
#include "game/UI/Forge/TradeOutcome.h"
#include "game/UI/Inventory/KindHeader.h"
#include "game/UI/Inventory/TabContent.h"
#include "game/UI/Inventory/Wardrobe.h"

namespace tindlewick::forge {

/// Trades as many things of one level as there are slots for a single new one, and tells before what it can be. What
/// somebody wears goes in with a second tap only.
class TradeUpController : public inventory::TabContent {
public:
    // Raised after a slot was filled or emptied by hand or by an update; the controller itself
    // listens and asks for a new preview.
    Event<> OnSlotsChanged;
    void Activate() override;
    void Deactivate() override;
    // Does nothing unless all slots are filled and no trade is running, then asks for confirmation
    // before anything is sent.
    Task<> StartTradeUp();
    Task<> EndTradeUp();    ///< back from the result
    void OpenFilter() { _filterbarController->Open(); }

private:
    void Created() override;
    void Init();
    void HandleFilterUpdate();
    void HandleItemsUpdated();
    void HandleItemClicked(Ref<items::ItemView> card);
    void HandleItemRemoved(Ref<items::ItemView> itemView);
    // Derives cards, counter, level filter and button from the slots, so it has to follow each
    // change to them or to _readyToTrade.
    void ShowChoice();
    void HandleSlotChanged();
    Task<> AskForOutcome(std::vector<std::string> ids, Guid requestGuid);
    void HandlePreviewRequest();
    // Drops the response if requestGuid isn't that of the newest request.
    Task<> HandlePreviewResponse(ForgeSubsystem::Outcome response, Guid requestGuid);
    Task<> HandleItemsMerged();

    Pin<items::ItemView> GetDefaultItemView(const items::Item& item);
    items::Level GetCurrentLevel() const;    // None: all slots are free
    // Copies in the order of the slots, without the empty ones.
    std::vector<items::Item> chosen() const;
    // Null if the item lies in no slot; the id is compared, not the view.
    items::EquipmentSlotController* slotOf(const std::string& nftId) const;
    const char* whyNot(const items::ItemView& card) const;    // a sentence; none: it may go in
    items::ItemType resultType() const;

    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<ForgeSubsystem> _forgeSubsystem;
    Asset<inventory::Wardrobe> _wardrobe;
    Ref<items::ItemGridController> _gridController;
    Ref<kit::TransitionController> _transitionController;
    Ref<TradeResultOverviewController> _tradeResultOverviewController;
    Ref<Selectable> _tradeUpButton;
    Ref<Text> _amount;
    // Their number is also the number of items a trade takes.
    std::vector<Ref<items::EquipmentSlotController>> _slots;
    Ref<SceneObject> _workbenchContainer;
    Ref<OpacityGroup> _mergeContainer;
    Ref<MergeSpiralEffect> _mergeSpiralEffect;
    Ref<items::ItemEquipmentController> _resultItemController;
    Ref<Button> _backButton;
    Ref<items::FilterbarController> _filterbarController;
    // Shown only while all slots are free, since the first item already fixes the level.
    Ref<SceneObject> _levelFilterContainer;
    Ref<items::ItemAttributesController> _itemAttributesController;
    Ref<inventory::KindHeader> _resultItemName;
    Ref<items::QualityAttributeController> _resultQualityAttributeController;
    Ref<kit::FadeTransition> _resultFadeTransition;
    Ref<loading::Loadable> _tradeUpLoadable;
    Asset<SceneObject> _confirmTradeUpPopup;
    Asset<audio::SoundEffect> _putSound, _takeSound, _revealSound;
    FIELDS(OnSlotsChanged, _itemSubsystem, _forgeSubsystem, _wardrobe, _gridController, _transitionController,
           _tradeResultOverviewController, _tradeUpButton, _amount, _slots, _workbenchContainer, _mergeContainer,
           _mergeSpiralEffect, _resultItemController, _backButton, _filterbarController, _levelFilterContainer,
           _itemAttributesController, _resultItemName, _resultQualityAttributeController, _resultFadeTransition,
           _tradeUpLoadable, _confirmTradeUpPopup, _putSound, _takeSound, _revealSound)
    OPERATIONS(StartTradeUp, OpenFilter)

    std::unordered_set<std::string> _equippedItems;
    std::string _readyToTrade;    // worn, and tapped once
    // Set by a successful trade and kept until EndTradeUp; the reveal reads type and quality from
    // it.
    std::optional<wire::ExecuteTradeUpResponse> _tradeUpResponse;
    Guid _lastRequestGuid;
    // The least time the loading display stays, renewed with each preview request.
    Promise<> _loadingPromise;
    // Held from the confirmation until the spiral has been started or the trade has failed;
    // meanwhile item updates are passed over.
    Busy _trading;
};

}
