#pragma once

#include "game/Core/Audio/SoundEffect.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Kit/Items/ItemPools.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Stages/Previews.h"
#include "game/Kit/Standing/Ranks.h"
#include "game/Kit/TabController.h"
#include "game/UI/Login/AccountPopups.h"
#include "game/UI/Profile/Deeds.h"
#include "game/UI/Profile/EquipPet.h"

namespace tindlewick::profile {

ENUM(ProfileTab, std::int32_t, Deeds = 0, Account)
class ProfileTabController : public kit::TabController<ProfileTab> {};

/// The player himself: name, rank and commander, the ways to sign in, and the ways out. Whatever changes his profile
/// fills it anew.
class ProfileController : public Component {
public:
    void Init();
    void Next() { ShowCommander(standing::CommanderBeside(_currentCommander, 1)); }
    void Previous() { ShowCommander(standing::CommanderBeside(_currentCommander, -1)); }
    void ShowCommander(wire::CommanderType commander);
    Task<> SaveCommander();

    void CopyWallet();
    void ExportWallet();
    void OpenRestorePopup();
    void OpenPromoCode();
    void OpenEquipPet() { _equipController->Open(); }

    void Logout();
    Task<> DeleteAccount();    ///< once the player has typed his name
    void ExitToDesktop() { Application::current().quit(); }

private:
    Task<> Start() override;
    void Destroyed() override;
    void MoveCamera(vec3 by);
    void InitPetItemSlot();
    Task<> HandlePetItemSlotCloseClicked();
    std::optional<items::Item> pet() const;
    std::string GetRankGoldMultiplier() const;
    std::string GetMemberSinceText() const;

    Asset<standing::RanksConfig> _ranksConfig;
    Asset<appearances::ItemsConfig> _itemsConfig;
    Asset<standing::CommanderConfig> _commanderConfig;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<communication::CommunicationSubsystem> _communication;
    Asset<ProfileSubsystem> _profileSubsystem;
    Asset<events::EventHub> _eventHub;
    Asset<stages::MainMenuSubsystem> _mainMenuSubsystem;
    Ref<items::UniversalItemElement> _petItemSlot;
    Ref<SceneObject> _addPet;    // what the slot shows while nobody is in it
    Ref<EquipPetController> _equipController;
    Ref<standing::RankIcon> _rankIcon;
    Ref<standing::RankStarController> _rankStars;
    Ref<ProfileTabController> _tabs;
    Map<ProfileTab, Ref<SceneObject>> _pages;
    Ref<Deeds> _deeds;
    Ref<SceneObject> _restoreButton, _walletGroup, _allLinked;
    Ref<loading::Loadable> _saveCommanderButton, _deleteButton;
    Ref<SceneObject> _withPet, _withoutPet;    // what stands below the commander's name
    Ref<SceneObject> _petWords;                // they make room for the button that chooses another commander
    Ref<Text> _rankText, _rankGoldMultiplier, _usernameText, _memberSinceText, _commanderAndPetText, _walletText;
    LocalizedString _copyWalletAddressToastText;
    Map<wire::CommanderType, Asset<audio::SoundEffect>> _selectionSoundEffects;
    wire::CommanderType _defaultCommanderType = wire::CommanderType::Rorevo;
    vec3 _cameraShift{0};    // he stands above the plate with his name
    FIELDS(_ranksConfig, _itemsConfig, _commanderConfig, _configSubsystem, _itemSubsystem, _communication,
           _profileSubsystem, _eventHub, _mainMenuSubsystem, _petItemSlot, _addPet, _equipController, _rankIcon,
           _rankStars, _tabs, _pages, _deeds, _restoreButton, _walletGroup, _allLinked, _saveCommanderButton,
           _deleteButton, _withPet, _withoutPet, _petWords, _rankText, _rankGoldMultiplier, _usernameText,
           _memberSinceText, _commanderAndPetText, _walletText, _copyWalletAddressToastText, _selectionSoundEffects,
           _defaultCommanderType, _cameraShift)
    OPERATIONS(Next, Previous, SaveCommander, CopyWallet, ExportWallet, OpenRestorePopup, OpenPromoCode, OpenEquipPet,
               Logout, DeleteAccount, ExitToDesktop)

    wire::CommanderType _currentCommander{};
    bool _initialLoaded = false;
    Busy _changing;    // the commander, or whether there is an account at all
};

}
