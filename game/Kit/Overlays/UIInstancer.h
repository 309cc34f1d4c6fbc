#pragma once

#include "engine/scene/Catalog.h"
#include "engine/scene/Subsystem.h"
#include "game/Core/Communication/MessageTexts.h"
#include "game/Kit/Loading/FunctionTransitionController.h"
#include "game/Kit/Overlays/MainMenuFunctions.h"
#include "game/Kit/Overlays/Notices.h"
#include "game/Kit/Popups/Popup.h"
#include "game/Kit/SlideIns/SlideIn.h"
#include "protocol/Level.h"

namespace tindlewick::popovers {
class Popover;
class AttributePopover;
class GemPopover;
}
namespace tindlewick::items {
class AddItemsController;
}
namespace tindlewick::tutorial {
class Tutorial;
}
namespace tindlewick::ui {

class PendingPurchasePanel;

using mainmenu::MainMenuFunction, mainmenu::MetaData, player::PopupType;

/// The panels that come in from an edge: a member's name is its template, SlideIns/<name>.
ENUM(SliderType, std::int32_t, ConfirmBuyChests = 0, ConfirmBuyPets, ConfirmBuySeasonPass, ConfirmBuySeasonLevel,
     ConfirmBuyBundles, ConfirmBuyFiat, BattleTowerHistory, AddHero)

/// Makes everything that comes over a screen and goes again: popups, slide-ins, banners, toasts. What it makes lies on
/// the top-level canvas of the scene, unless it is given another parent; without a canvas there are no notices.
///
///     if (auto popup = co_await UIInstancer::Instance()->SpawnPopup(PopupType::Surrender))
///         if (co_await popup->Show() == PopupResult::Yes) …
class UIInstancer : public InitializableScriptableObject {
public:
    static UIInstancer* Instance();    ///< none before the project's context was set up

    // ---- popups and slide-ins: made, not shown. None where there is no template of that name.
    Task<Ref<popups::Popup>> SpawnPopup(PopupType popupType, Ref<SceneObject> parent = {});
    popups::Popup& SpawnPopup(const SceneObject& source, SceneObject* parent = nullptr);
    Task<popups::PopupResult> ShowPopup(PopupType popupType);    ///< spawns, shows and waits; Cancel without a template
    Task<Ref<popups::Popup>> SpawnConfirmUnlinkPopup(Sprite icon, std::string text, Ref<SceneObject> parent = {});
    Task<Ref<popups::Popup>> SpawnConfirmDeleteAccountPopup(std::string confirmationText, Ref<SceneObject> parent = {});
    Task<Ref<slideins::SlideIn>> SpawnSlider(SliderType sliderType, Ref<SceneObject> parent = {});
    slideins::SlideIn& SpawnSlider(const SceneObject& source, SceneObject* parent = nullptr);

    // ---- popups whose Yes lets sparks fly to the newest place that takes them (see Implode.h)
    Task<Ref<popups::Popup>> SpawnImplodePopup(PopupType popupType, Ref<SceneObject> parent = {});
    /// Shown at once. Without a text of its own it keeps that of the template.
    Promise<popups::PopupResult> SpawnImplodePopup(const SceneObject& source, SceneObject* parent,
                                                   const std::string& bodyText);
    void RegisterImplodeParticleTarget(Ref<Rect> target);
    void UnRegisterImplodeParticleTarget(Ref<Rect> target);
    Ref<Rect> GetLastParticleTarget() const;    ///< none when there is none any more

    // ---- what the player has received; the caller fills it
    Task<Ref<items::AddItemsController>> SpawnAddItemsView(Ref<SceneObject> parent = {});
    void CloseAll();                                        ///< those that are still open
    Ref<mainmenu::SeasonPassMini> SpawnSeasonPassMini();    ///< there at once, above all screens
    Task<> AddVipXP(int addedXP);                           ///< until its toast is gone again

    // ---- popovers beside what was pressed, at a pixel of the window. The first two are shown by their Init.
    Task<Ref<popovers::AttributePopover>> SpawnAttributePopover();
    Task<Ref<popovers::GemPopover>> SpawnGemPopover();
    Task<Ref<popovers::Popover>> SpawnPopover(vec2 position, std::string title, std::string text);

    // ---- notices: a new banner or toast takes the place of the old one
    Task<Ref<ErrorMessageController>> SpawnErrorMessage(wire::ErrorCode errorCode, std::string message);
    Task<Ref<ErrorMessageController>> SpawnErrorMessage(wire::NakamaErrors errorCode);
    Task<Ref<ErrorMessageController>> SpawnErrorMessage(std::string message);
    Task<Ref<ToastController>> SpawnToast();    ///< the caller's Init shows it
    Task<Ref<DisconnectController>> SpawnDisconnect();
    Ref<PendingPurchasePanel> SpawnPendingTransaction();    ///< over everything; the caller opens it
    void ShowSearchingOverlay();
    void HideSearchingOverlay();

    // ---- what the scene offers (see Kit/TopLevel)
    Canvas* TopLevelCanvas() const;
    Rect* PermanentOverlay() const;

    // ---- the layer on which lessons are given, once there is one
    void RegisterTutorial(Ref<tutorial::Tutorial> layer) { _tutorial = std::move(layer); }
    const Ref<tutorial::Tutorial>& Tutorial() const { return _tutorial; }

    // ---- the hub's full screens. The place of one comes first, while it is made ready; a second wish is dropped
    // meanwhile, as one for a screen without a template. A sub-function opens on top of another one, at once.
    Task<> SpawnMainMenuFunction(MainMenuFunction function, MetaData metaData = {}, Ref<SceneObject> parent = {});
    Task<> SpawnMainMenuSubFunction(MainMenuFunction function, MetaData metaData = {}, Ref<SceneObject> parent = {});
    Task<Ref<mainmenu::ClaimChestController>> SpawnClaimChest();    ///< as a function; none when it is dropped
    void LeaveFunction(Ref<SceneObject> screen, const std::vector<scenes::Level>& keepAliveLevels = {});
    static bool
    HasMainMenuFunction(MainMenuFunction function);         ///< whether there is such a screen, open to the player
    std::function<bool(MainMenuFunction)> opensLater;       ///< the hub knows: no other way leads there before
    MainMenuFunction GetCurrentMainMenuFunction() const;    ///< None in the hub itself
    Task<Ref<loading::FunctionTransitionController>> SpawnFunctionTransition(Ref<SceneObject> parent = {});
    void RegisterBackground(mainmenu::BackgroundPreview* background);
    mainmenu::BackgroundPreview* background() const { return _background.get(); }
    Event<MainMenuFunction> OnMainMenuFunctionSpawned, OnMainMenuFunctionLeft;

    // ---- stages that come with a level. Without them nothing is shown.
    void RegisterClaimChest(mainmenu::ClaimChestSequence* sequence) { _claimChestSequence = sequence; }
    void RegisterSeasonPassScene(mainmenu::BackgroundPreview* scene) { _seasonPassScene = scene; }
    void RegisterPetPreview(items::Pet kind, mainmenu::PetPreview* preview) { _petPreviews.set(kind, preview); }
    void StartPreviewChest(items::NftType type);
    void StopPreviewChest();
    void StartPreviewSeasonPass();
    void StopPreviewSeasonPass();
    void StartPreviewPet(items::NftType type);    ///< and stops that of the other kinds
    void StopPreviewPet() { StartPreviewPet({}); }

    // ---- the stack of full screens: only its top one is active
    void RegisterView(SceneObject* view);
    void UnregisterView(SceneObject* view);

    void Setup() override;
    void Dispose() override;

private:
    SceneObject* parentOr(SceneObject* parent) const;
    Task<> FadeOutSearchingOverlay();
    void AimImplode(popups::Popup& popup);
    Task<Ref<SceneObject>> OpenOnItsPlace(AssetReference<SceneObject> source,
                                          std::function<Task<Ref<SceneObject>>()> open);
    void FadePlaceOf(const SceneObject& screen);
    Task<Ref<SceneObject>> OpenFunction(MainMenuFunction function, MetaData metaData, Ref<SceneObject> parent,
                                        bool isReported);
    Task<Ref<SceneObject>> OpenClaimChest();
    Task<> MakeRoomFor(MainMenuFunction function);
    void TellLoaded(MainMenuFunction function, Ref<SceneObject> screen);
    void ShowBackground();
    void ForgetScreens();

    Asset<config::GameErrorMessageLocalizationConfig> _errorConfig;
    Asset<config::NakamaErrorMessageLocalizationConfig> _nakamaErrorConfig;
    AssetReference<SearchingOverlay> _searchingOverlay;
    AssetReference<ToastController> _toastTemplate;
    AssetReference<ErrorMessageController> _errorMessageTemplate;
    AssetReference<DisconnectController> _disconnectTemplate;
    AssetReference<PendingPurchasePanel> _pendingTransactionTemplate;
    AssetReference<loading::FunctionTransitionController> _functionTransitionOverlayTemplate;
    AssetReference<items::AddItemsController> _addItemsTemplate;
    AssetReference<mainmenu::SeasonPassMini> _seasonPassMiniTemplate;
    AssetReference<mainmenu::VIPAddXP> _vipAddXPTemplate;
    AssetReference<popovers::AttributePopover> _attributePopoverTemplate;
    AssetReference<popovers::GemPopover> _gemPopoverTemplate;
    AssetReference<popovers::Popover> _popoverTemplate;
    AssetReference<popups::Popup> _confirmUnlinkPopupTemplate, _confirmDeleteAccountPopupTemplate;
    Map<MainMenuFunction, mainmenu::AdditiveLevels> _mainMenuFunctionLevels;
    FIELDS(_errorConfig, _nakamaErrorConfig, _searchingOverlay, _toastTemplate, _errorMessageTemplate,
           _disconnectTemplate, _pendingTransactionTemplate, _functionTransitionOverlayTemplate, _addItemsTemplate,
           _seasonPassMiniTemplate, _vipAddXPTemplate, _attributePopoverTemplate, _gemPopoverTemplate, _popoverTemplate,
           _confirmUnlinkPopupTemplate, _confirmDeleteAccountPopupTemplate, _mainMenuFunctionLevels)

    struct FunctionStart {
        Ref<SceneObject> screen;
        MainMenuFunction function;
        double since;
    };

    std::vector<Ref<SceneObject>> _views;
    std::vector<FunctionStart> _functionStarts;
    Busy _spawningMainMenuFunction;
    Ref<mainmenu::BackgroundPreview> _background, _seasonPassScene;
    Ref<mainmenu::ClaimChestSequence> _claimChestSequence;
    Ref<tutorial::Tutorial> _tutorial;
    Map<items::Pet, Ref<mainmenu::PetPreview>> _petPreviews;
    std::vector<Ref<Rect>> _implodeParticleTargets;
    std::vector<Ref<SceneObject>> _openUIs;
    std::vector<Ref<ToastController>> _openToasts;
    Ref<ErrorMessageController> _currentErrorMessage;
    Ref<SearchingOverlay> _searchingOverlayInstance;
    Scope _listening;
};

}
