/*
 * Keeps a commander on the stage behind the hub and matches him to the profile, the items and the
 * search for an opponent. Start subscribes to their events and registers the stage as background;
 * Activate and Deactivate then switch its objects, camera and level. The mode decides who may
 * change the pawn: profile refreshes in Background, SetCommander in Selection.
 */
#include "game/UI/MainMenu/CommanderPreviewController.h"

#include "game/Core/Scenes/LevelController.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::mainmenu {

COMPONENT(CommanderPreviewController, BackgroundPreview)

using animations::Stance;

CommanderPreviewController* CommanderPreviewController::Instance() {
    // Null when there is no background or it is of another kind, so callers must check.
    return dynamic_cast<CommanderPreviewController*>(ui::UIInstancer::Instance()->background());
}

Task<> CommanderPreviewController::Start() {
    _eventHub->OnProfileRefreshed.add(this, &CommanderPreviewController::HandleProfileRefreshed);
    _itemSubsystem->OnItemsUpdated.add(this, &CommanderPreviewController::HandleProfileRefreshed);
    _matchSubsystem->OnSearchStarted.add(this, [this] { TakeStance(Stance::Action); });
    _matchSubsystem->OnSearchCancelled.add(this, [this] { TakeStance(Stance::Idle); });
    ui::UIInstancer::Instance()->RegisterBackground(this);
    co_return;
}

void CommanderPreviewController::Activate() {
    SetActiveSafe(_activator, true);
    if (_camera) _camera->setEnabled(true);
    HandleProfileRefreshed();
    // Comes after the refresh, which may have put a new pawn on the stage that doesn't know of a
    // running search yet.
    TakeStance(_matchSubsystem->isSearching() ? Stance::Action : Stance::Idle);
    if (auto* levels = scenes::LevelController::Instance()) levels->SetActive(_level);
}

void CommanderPreviewController::Deactivate() {
    SetActiveSafe(_activator, false);
    if (_camera) _camera->setEnabled(false);
    // Gives the active place back to the level that is loaded.
    if (auto* levels = scenes::LevelController::Instance()) levels->SetActive(levels->LoadedLevel());
}

void CommanderPreviewController::Amuse() {
    if (_displayPawn && _displayPawn->isActive() && _displayPawn->animations().InIdleStance())
        _displayPawn->animations().TriggerChangeWeapon();
}

void CommanderPreviewController::HandleProfileRefreshed() {
    // Changes that come while the stage is off are passed over here; Activate catches up with
    // them.
    if (!_activator->isActive() || _mode != PreviewMode::Background) return;
    auto& profile = _profileSubsystem->profile();
    auto type = profile.commanderType;
    if (type == wire::CommanderType::None) type = _defaultCommanderType;
    // The pawn is made anew only for another type. A change of pet alone leaves him standing and
    // goes through Setup below.
    if (type != _type) SpawnCommander(type);
    auto pet = _itemSubsystem->GetItemByNFTId(profile.commanderPetItemId);
    if (auto* commander = _displayPawn ? _displayPawn->find<entities::Commander>() : nullptr)
        commander->Setup(pet ? pet->itemType.identifier.type : items::NftType{});
}

void CommanderPreviewController::SpawnCommander(wire::CommanderType type) {
    // Kept even if the config has no pawn for the type. The stage is then empty, and a refresh
    // with the same type doesn't try again.
    _type = type;
    if (_displayPawn) Destroy(&_displayPawn->object());
    auto* source = _commanderConfig->GetDisplayPawn(type);
    _displayPawn = source ? Instantiate<entities::DisplayPawn>(*source, _commanderLocation.get()) : nullptr;
}

entities::DisplayPawn* CommanderPreviewController::SetCommander(wire::CommanderType type) {
    if (_mode != PreviewMode::Selection) return nullptr;
    SpawnCommander(type);
    return _displayPawn.get();
}

void CommanderPreviewController::TakeStance(Stance stance) {
    if (_displayPawn && _displayPawn->animations().stance() != stance) _displayPawn->animations().SetStance(stance);
}

}
