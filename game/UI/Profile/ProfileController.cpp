/*
 * Fills the profile screen from the profile subsystem and carries out what the player chooses
 * there. Init runs once from Start and again whenever the event hub reports a refreshed profile,
 * and ends by showing the commander and the pet slot. Browsing commanders changes just the preview
 * and _currentCommander; SaveCommander sends the choice. Saving, removing the pet and deleting the
 * account share the _changing guard, so one of them at a time can run, and Logout does nothing
 * meanwhile.
 */
#include "game/UI/Profile/ProfileController.h"

#include "game/Core/Audio/AudioController.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Greetings/Unclaimed.h"

namespace tindlewick::profile {

COMPONENT(kit::TabController<ProfileTab>, Component)
COMPONENT(ProfileTabController, kit::TabController<ProfileTab>)
COMPONENT(ProfileController, Component)

using items::ItemView, player::PopupType, ui::UIInstancer, wire::CommanderType;

void ProfileController::MoveCamera(vec3 by) {
    auto* stage = _mainMenuSubsystem->CommanderPreview();
    if (!stage) return;
    auto& camera = stage->turntable().camera().transform();
    camera.setPosition(camera.position() + by);
}

Task<> ProfileController::Start() {
    // The preview's camera is shared with what lies outside this screen, so it is moved by an
    // offset here and Destroyed moves it back by the same amount.
    MoveCamera(_cameraShift);
    _tabs->OnKeyChange.add(this, [this](ProfileTab chosen) {
        for (auto& [tab, page] : _pages) SetActiveSafe(page, tab == chosen);
    });
    Init();
    // Set after the first Init, so that opening the screen plays no commander sound. Destroyed
    // also reads it, to take back a camera shift only if Start has made one.
    _initialLoaded = true;
    _eventHub->OnProfileRefreshed.add(this, &ProfileController::Init);
    return {};
}
void ProfileController::Destroyed() {
    if (_initialLoaded) MoveCamera(-_cameraShift);
    if (auto* stage = _mainMenuSubsystem->CommanderPreview()) stage->Clear();
}

// ---- who he is
void ProfileController::Init() {
    auto& profile = _profileSubsystem->profile();
    if (profile.userId.empty()) return;    // signed out, and on the way to the title
    if (auto appearance = _ranksConfig->GetAppearance(profile.currentRank)) _rankText->SetRef(appearance->name);
    _rankGoldMultiplier->setText(GetRankGoldMultiplier());
    _usernameText->setText(profile.userName);
    _rankIcon->Init(profile.currentRank);
    _rankStars->Init(profile.currentRank);
    _memberSinceText->setText(GetMemberSinceText());
    _deeds->Show();

    auto& wallet = profile.wallet;
    SetActiveSafe(_walletGroup, !wallet.empty());
    // A long wallet is cut to its first six and last four characters: one of 42 shows 10 of them
    // around the ellipsis. Up to 14 characters are shown whole.
    _walletText->setText(wallet.size() > 14 ? wallet.substr(0, 6) + "…" + wallet.substr(wallet.size() - 4) : wallet);

    // The buttons are set up before the check below asks which of them are active.
    for (auto* button : object().findAllBelow<login::SocialButtonController>()) button->Setup();
    auto* device = profile.linkedAccounts.find(wire::AccountType::Device);
    SetActiveSafe(_restoreButton, device && *device);
    // Its page may be the one that isn't shown.
    SetActiveSafe(_allLinked, std::ranges::none_of(object().findAllBelow<login::SocialButtonController>(),
                                                   [](auto* way) { return way->object().isActiveSelf(); }));

    ShowCommander(profile.commanderType == CommanderType::None ? _defaultCommanderType : profile.commanderType);
    InitPetItemSlot();
}

// Tells how many times the lowest rank's token percentage the player's rank has: 200 against 100
// gives "x2". If either rank is missing from the configuration, or the lowest has no percentage
// above zero to divide by, it is "x1".
std::string ProfileController::GetRankGoldMultiplier() const {
    auto& ranks = _configSubsystem->server().rankInformation;
    auto* own = ranks.find(_profileSubsystem->profile().currentRank);
    auto* lowest = ranks.find(wire::Rank::PeasantI);
    const bool isKnown = own && lowest && lowest->tokenPercentage > 0;
    return "x" + culture().format(isKnown ? own->tokenPercentage / lowest->tokenPercentage : 1.f, "0.##");
}

std::string ProfileController::GetMemberSinceText() const {
    auto& clock = Application::current().clock();
    // Local time minus UTC is the clock's present offset, which moves the stored moment into local
    // time before the date is taken. At two hours ahead, 23:00 UTC falls on the next day.
    return culture().date(clock.localNow() + (_profileSubsystem->profile().memberSince - clock.utcNow()));
}

// ---- his commander
std::optional<items::Item> ProfileController::pet() const {
    return _itemSubsystem->GetItemByNFTId(_profileSubsystem->profile().commanderPetItemId);
}

// Previews a commander without saving him. Next and Previous step on from _currentCommander, which
// is set at the end, and SaveCommander sends it.
void ProfileController::ShowCommander(CommanderType commander) {
    auto* stage = _mainMenuSubsystem->CommanderPreview();
    // Without a stage nothing changes, _currentCommander included.
    if (!stage) return;
    const auto pet = this->pet();
    stage->SetType(commander).forget();
    stage->SetPet(pet ? pet->itemType.identifier.type : items::NftType{});
    // The sound is for a commander chosen on the open screen, and one without a configured sound
    // stays silent.
    if (auto* effect = _selectionSoundEffects.find(commander); effect && _initialLoaded)
        audio::AudioController::PlayEffect(*effect);

    auto appearance = _commanderConfig->GetAppearance(commander);
    auto names = appearance ? appearance->name : std::string();
    if (pet) names += " & " + _itemsConfig->GetAppearance(*pet).name.GetValue();
    _commanderAndPetText->setText(names);
    // Compared with the saved commander, not the one shown before. A profile that still has None
    // is shown the default commander, so the save button appears for him at once.
    const bool isOther = commander != _profileSubsystem->profile().commanderType;
    SetActiveSafe(&_saveCommanderButton->object(), isOther);
    SetActiveSafe(_petWords, !isOther);
    _currentCommander = commander;
}

Task<> ProfileController::SaveCommander() {
    co_await scope.join();
    auto changing = _changing.take();
    // Another change is still running, so this press is dropped.
    if (!changing) co_return;
    // Commander and pet are set in one call, so the present pet's id goes along to keep it.
    co_await greetings::Attempt(
        _saveCommanderButton,
        _profileSubsystem->SetCommander(_currentCommander, _profileSubsystem->profile().commanderPetItemId));
}

// ---- his companion
void ProfileController::InitPetItemSlot() {
    const auto pet = this->pet();
    SetActiveSafe(_addPet, !pet);
    SetActiveSafe(_withPet, pet.has_value());
    SetActiveSafe(_withoutPet, !pet);
    SetActiveSafe(&_petItemSlot->object(), pet.has_value());
    // The slot was hidden above, so without a pet there is no view to build.
    if (!pet) return;
    auto view = Create<ItemView>(*pet);
    view->showItemDetails = false;
    view->closable = view->golden = view->forceNftFrame = true;
    view->OnItemClicked.add(this, [this](auto&) { OpenEquipPet(); });
    view->OnItemCloseClicked.add(this, [this](auto&) { HandlePetItemSlotCloseClicked().forget(); });
    _petItemSlot->Init(view);
}

Task<> ProfileController::HandlePetItemSlotCloseClicked() {
    co_await scope.join();
    auto changing = _changing.take();
    // The empty id stands for no pet. With no button given to Attempt, _changing alone keeps a
    // second click from sending again.
    if (changing) co_await greetings::Attempt({}, _profileSubsystem->SetCommander(_currentCommander, {}));
}

// ---- what opens beside it
void ProfileController::CopyWallet() {
    Application::current().platform().setClipboard(_profileSubsystem->profile().wallet);
    player::playerMessages().ShowToast(_copyWalletAddressToastText.GetValue());
}
void ProfileController::ExportWallet() { UIInstancer::Instance()->ShowPopup(PopupType::ExportWallet).forget(); }
void ProfileController::OpenRestorePopup() { UIInstancer::Instance()->ShowPopup(PopupType::RestoreAccount).forget(); }
void ProfileController::OpenPromoCode() { UIInstancer::Instance()->ShowPopup(PopupType::EnterPromoCode).forget(); }

// ---- the ways out
void ProfileController::Logout() {
    // Account deletion holds _changing while its popup is open too, so logging out has to wait
    // until that is answered.
    if (_changing) return;
    _profileSubsystem->Logout();
    scenes::LevelController::Instance()->Load(scenes::Level::Title, true);
}

// Asks for confirmation, has the server delete the account, and only then logs out locally and
// loads the title. The guard is held from before the popup until the end.
Task<> ProfileController::DeleteAccount() {
    co_await scope.join();
    auto changing = _changing.take();
    if (!changing) co_return;
    auto popup =
        co_await UIInstancer::Instance()->SpawnConfirmDeleteAccountPopup(_profileSubsystem->profile().userName);
    // No popup, or an answer other than Yes, leaves the account untouched.
    if (!popup || co_await popup->Show() != popups::PopupResult::Yes) co_return;
    auto& nakama = _communication->nakama();
    // If the server call fails the player stays signed in, since the local logout comes after it.
    if (!co_await greetings::Attempt(_deleteButton, nakama.rpc().DeleteAccount())) co_return;
    nakama.account().Logout();
    scenes::LevelController::Instance()->Load(scenes::Level::Title, true);
    _eventHub->FireUserLoggedOut();
}

}
