#pragma once

#include "engine/scene/Catalog.h"
#include "engine/scene/Subsystem.h"
#include "game/Core/Communication/Config/MessageTexts.h"
#include "game/Core/Scenes/Level.h"
#include "game/UI/Loading/FunctionTransitionController.h"
#include "game/UI/Popups/Popup.h"
#include "game/UI/SlideIns/SlideIn.h"
#include "game/UI/Spawner/MainMenuFunctions.h"
#include "game/UI/Spawner/Notices.h"

namespace tindlewick::ui {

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
    Task<Ref<slideins::SlideIn>> SpawnSlider(SliderType sliderType, Ref<SceneObject> parent = {});
    slideins::SlideIn& SpawnSlider(const SceneObject& source, SceneObject* parent = nullptr);

    // ---- notices: a new banner or toast takes the place of the old one
    Task<Ref<ErrorMessageController>> SpawnErrorMessage(wire::ErrorCode errorCode, std::string message);
    Task<Ref<ErrorMessageController>> SpawnErrorMessage(wire::NakamaErrors errorCode);
    Task<Ref<ErrorMessageController>> SpawnErrorMessage(std::string message);
    Task<Ref<ToastController>> SpawnToast();    ///< the caller's Init shows it
    Task<Ref<DisconnectController>> SpawnDisconnect();
    void ShowSearchingOverlay();
    void HideSearchingOverlay();

    // ---- what the scene offers (see Kit/TopLevel)
    Canvas* TopLevelCanvas() const;
    Rect* PermanentOverlay() const;

    // ---- the hub's full screens. Doors close over it while one is made ready; a second wish is dropped meanwhile, as
    // one for a screen without a template. A sub-function opens on top of another one, without doors.
    Task<> SpawnMainMenuFunction(MainMenuFunction function, MetaData metaData = {}, Ref<SceneObject> parent = {});
    Task<> SpawnMainMenuSubFunction(MainMenuFunction function, MetaData metaData = {}, Ref<SceneObject> parent = {});
    void LeaveFunction(Ref<SceneObject> screen, const std::vector<scenes::Level>& keepAliveLevels = {});
    MainMenuFunction GetCurrentMainMenuFunction() const;    ///< None in the hub itself
    Task<Ref<loading::FunctionTransitionController>> SpawnFunctionTransition(Ref<SceneObject> parent = {});
    void RegisterBackground(mainmenu::BackgroundPreview* background);
    mainmenu::BackgroundPreview* background() const { return _background.get(); }
    Event<MainMenuFunction> OnMainMenuFunctionSpawned, OnMainMenuFunctionLeft;

    // ---- the stack of full screens: only its top one is active
    void RegisterView(SceneObject* view);
    void UnregisterView(SceneObject* view);

    void Setup() override;
    void Dispose() override;

private:
    SceneObject* parentOr(SceneObject* parent) const;
    Task<> FadeOutSearchingOverlay();
    Task<Ref<SceneObject>> OpenFunction(MainMenuFunction function, MetaData metaData, Ref<SceneObject> parent);
    void TellLoaded(MainMenuFunction function, Ref<SceneObject> screen);
    void ShowBackground();
    void ForgetScreens();

    Asset<config::GameErrorMessageLocalizationConfig> _errorConfig;
    Asset<config::NakamaErrorMessageLocalizationConfig> _nakamaErrorConfig;
    AssetReference<SearchingOverlay> _searchingOverlay;
    AssetReference<ToastController> _toastTemplate;
    AssetReference<ErrorMessageController> _errorMessageTemplate;
    AssetReference<DisconnectController> _disconnectTemplate;
    AssetReference<loading::FunctionTransitionController> _functionTransitionOverlayTemplate;
    Map<MainMenuFunction, mainmenu::AdditiveLevels> _mainMenuFunctionLevels;
    FIELDS(_errorConfig, _nakamaErrorConfig, _searchingOverlay, _toastTemplate, _errorMessageTemplate,
           _disconnectTemplate, _functionTransitionOverlayTemplate, _mainMenuFunctionLevels)

    struct FunctionStart {
        Ref<SceneObject> screen;
        MainMenuFunction function;
        double since;
    };

    std::vector<Ref<SceneObject>> _views;
    std::vector<MainMenuFunction> _openFunctions;
    std::vector<FunctionStart> _functionStarts;
    Busy _spawningMainMenuFunction;
    Ref<mainmenu::BackgroundPreview> _background;
    std::vector<Ref<ToastController>> _openToasts;
    Ref<ErrorMessageController> _currentErrorMessage;
    Ref<SearchingOverlay> _searchingOverlayInstance;
    Scope _listening;
};

}
