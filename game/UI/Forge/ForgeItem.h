#pragma once

#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Items/DustController.h"
#include "game/Kit/Items/FilterController.h"
#include "game/Kit/Items/ItemSocketController.h"
#include "game/Kit/Standing/Ranks.h"
#include "game/UI/Forge/ForgeAnvil.h"
#include "game/UI/Forge/ForgeDetails.h"
#include "game/UI/Inventory/TabContent.h"

namespace tindlewick::forge {

/// Sockets are opened in one piece of equipment, and gems set into them or taken out. What there is to work on lies
/// beside the anvil; a tap lays it there. What was only chosen is shown with what it would change, and costs nothing
/// until it is forged.
class ForgeItemController : public inventory::TabContent {
public:
    void Activate() override;
    void Deactivate() override;
    void StartEquipmentSelection();
    void LayLikely();       ///< what is suggested, or else something is to be chosen
    void TakeAway();        ///< what lies on the anvil
    Task<> Forge();         ///< sets all chosen gems
    Task<> RemoveGem();     ///< out of the selected socket
    void TakeNextStep();    ///< beside the list: what the chosen item can have next

private:
    void Lay(const items::Item& thing);
    void SelectEquipment(const std::optional<items::Item>& item);
    void StartGemSelection();
    void CloseEquipmentSelection();
    void HandleEquipmentPreSelected(Ref<items::ItemView> view);
    void ShowWhatIsLeftOut();
    void HandleGemPreSelected(Ref<items::ItemView> view);
    Task<> HandleGemSelected(Ref<items::ItemView> view);
    Task<> HandleSocketClicked(Ref<items::ItemSocketController> socket);
    Task<> HandleSocketClearClicked(Ref<items::ItemSocketController> socket);
    Task<> TakeOut(std::size_t socket);
    Task<bool> Work(Task<items::ItemSubsystem::TransactionId> request);    // whether the server has taken it

    void Refresh();
    void ShowSockets(const std::vector<std::optional<items::Item>>& socketed);
    void StrikeNew(const std::vector<std::optional<items::Item>>& socketed);
    void ShowButtons();
    void ShowNextStep();
    void ShowPrices();    ///< of all that can be done here, before anything lies on the anvil
    void ShowGain();
    items::ItemSocketController* nextSocket() const;    // to be filled, else to be opened
    bool isPending() const;
    std::optional<items::Item> likely() const;    // what gains most by a gem
    std::vector<items::Item> chosenGems(std::optional<std::size_t> except = {}) const;
    std::vector<std::string> chosenIds(std::size_t except) const;
    std::size_t indexOf(const items::ItemSocketController& socket) const;

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<ForgeAnvil> _anvil;
    Ref<Selectable> _takeAway;
    Ref<SceneObject> _emptySlot, _layIt, _slot, _steps;    // the last: what there is to do here
    Ref<items::DustController> _openingDust, _settingDust;
    Ref<standing::TokenText> _openingTokens;    // the least
    std::vector<Ref<items::ItemSocketController>> _socketControllers;
    Ref<items::ItemSelectionController> _equipmentSelection, _gemSelection;
    Ref<ForgeSelectedEquipmentDetailsController> _selectedEquipmentDetailsController;
    Ref<ForgeGemDetailsController> _selectedGemDetailsController, _selectionGemDetailsController;
    Ref<SceneObject> _selectedItemContainer, _selectedGemContainer, _gemPanel;
    Ref<Selectable> _forgeButton, _removeGemButton;
    Ref<items::DustController> _forgeButtonDustController;
    Ref<Text> _noEquipment, _giftsStay;                      // why something isn't offered
    Ref<SceneObject> _nextStep, _nextStepCosts, _balance;    // the last: of what it costs
    Ref<Text> _nextStepText, _gain;
    Ref<items::DustController> _nextStepDust, _dustBalance;
    Ref<standing::TokenText> _nextStepTokens, _tokenBalance;
    LocalizedString _setGem, _openSocket;
    LocalizedString _gemGains;    // names {most}, in per cent
    Ref<items::FilterController> _filterController;
    Ref<Button> _filterButton;
    Ref<Text> _filterText;
    Asset<SceneObject> _unlockSocketPopup, _socketGemsPopup, _unsocketGemPopup;
    Color _insufficientDustColor{1, 0, 0, 1}, _missingColor{0.5f, 0, 0, 1};    // the second upon amber
    FIELDS(_configSubsystem, _itemSubsystem, _profileSubsystem, _anvil, _takeAway, _emptySlot, _layIt, _slot, _steps,
           _openingDust, _settingDust, _openingTokens, _socketControllers, _noEquipment, _giftsStay, _nextStep,
           _nextStepCosts, _nextStepText, _nextStepDust, _nextStepTokens, _balance, _dustBalance, _tokenBalance,
           _setGem, _openSocket, _gain, _gemGains, _equipmentSelection, _gemSelection,
           _selectedEquipmentDetailsController, _selectedGemDetailsController, _selectionGemDetailsController,
           _selectedItemContainer, _selectedGemContainer, _gemPanel, _forgeButton, _removeGemButton,
           _forgeButtonDustController, _filterController, _filterButton, _filterText, _unlockSocketPopup,
           _socketGemsPopup, _unsocketGemPopup, _insufficientDustColor, _missingColor)
    OPERATIONS(StartEquipmentSelection, LayLikely, TakeAway, Forge, RemoveGem, TakeNextStep)

    std::optional<items::Item> _selectedEquipment;
    std::optional<std::size_t> _selectedSocket;
    std::vector<std::optional<items::Item>> _chosen;    // for each socket; not in it yet
    std::optional<std::vector<bool>> _known;            // sockets, and whether there is a gem in them
    std::shared_ptr<items::Filter> _filter;
    bool _isAsking = false;    // the server; from its answer on, the store tells what is pending
};

}
