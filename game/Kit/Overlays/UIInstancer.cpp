/*
 * Spawns the popups, slide-ins, popovers and notices, and keeps track of those that must later be
 * replaced, closed or hidden. Setup makes this asset the application's instance and installs
 * Messages, through which stores reach it. Templates are either references held by the asset or
 * found by an enum member's name. Without a given parent things go on the top level canvas, while
 * some small panels and the searching veil go on the permanent overlay. Many spawners return an
 * empty Ref when a template or canvas is absent, so callers check it.
 */
#include "game/Kit/Overlays/UIInstancer.h"

#include "engine/base/Enums.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/Kit/Items/AddItemsController.h"
#include "game/Kit/Overlays/Implode.h"
#include "game/Kit/Overlays/Messages.h"
#include "game/Kit/Platforms.h"
#include "game/Kit/Popovers/ItemPopovers.h"
#include "game/Kit/Popups/Confirmations.h"

namespace tindlewick::ui {

DATA_ASSET(UIInstancer, InitializableScriptableObject)

using popups::Popup, popups::PopupResult, slideins::SlideIn;

namespace {
// Held by the Application rather than by a static, so the instance belongs to whichever
// application is current.
struct TheInstancer {
    Ref<UIInstancer> instance;
};

// A template that is named after what asks for it, if there is one.
template <class T, class E> AssetReference<T> named(const char* folder, E member) {
    // PopupType::LinkAccount in "Popups" gives "Popups/LinkAccount", and the file read to see
    // whether it exists is "Popups/LinkAccount.yaml". An empty path makes a reference that tests
    // false. Renaming an enum member therefore needs its template renamed too.
    auto path = fmt::format("{}/{}", folder, nameOf(member));
    return {library().source()->read(path + ".yaml") ? path : ""};
}
}

UIInstancer* UIInstancer::Instance() { return Application::current().get<TheInstancer>().instance.get(); }

void UIInstancer::Setup() {
    // The asset may be set up again, so the lists are emptied and the old subscription is ended
    // before a new one is made; otherwise a level switch would be heard twice. Without a
    // LevelController there is nothing to listen to.
    Application::current().get<TheInstancer>().instance = this;
    Application::current().set<player::PlayerMessages>(std::make_shared<Messages>());
    _openToasts.clear();
    _openUIs.clear();
    _listening.end();
    if (auto* levels = scenes::LevelController::Instance())
        _listening.atEnd(
            levels->OnSwitchLevel.add(this, [this](std::optional<scenes::Level>, scenes::Level) { ForgetScreens(); }));
}

void UIInstancer::Dispose() { _listening.end(); }

// They go with their level.
void UIInstancer::ForgetScreens() {
    _views.clear();
    _functionStarts.clear();
}

static kit::TopLevel& topLevel() { return Application::current().get<kit::TopLevel>(); }
Canvas* UIInstancer::TopLevelCanvas() const { return topLevel().canvas.get(); }
Rect* UIInstancer::PermanentOverlay() const { return topLevel().permanentOverlay.get(); }
// Without a parent the canvas is dereferenced, so it must exist then. That is why the notices
// below ask for TopLevelCanvas first.
SceneObject* UIInstancer::parentOr(SceneObject* parent) const { return parent ? parent : &topLevel().canvas->object(); }

// ---- popups and slide-ins
Task<Ref<Popup>> UIInstancer::SpawnPopup(PopupType popupType, Ref<SceneObject> parent) {
    // No template of that name means an empty Ref, not a failure.
    auto source = named<Popup>("Popups", popupType);
    if (!source) co_return {};
    co_return co_await Instantiate(source, parentOr(parent.get()));
}
Popup& UIInstancer::SpawnPopup(const SceneObject& source, SceneObject* parent) {
    return *Instantiate<Popup>(source, parentOr(parent));
}
Task<PopupResult> UIInstancer::ShowPopup(PopupType popupType) {
    auto popup = co_await SpawnPopup(popupType);
    // A popup that can't be spawned counts as cancelled, so whoever waits for the answer still
    // gets one.
    if (!popup) co_return PopupResult::Cancel;
    co_return co_await popup->Show();
}

Task<Ref<Popup>> UIInstancer::SpawnConfirmUnlinkPopup(Sprite icon, std::string text, Ref<SceneObject> parent) {
    auto popup = co_await Instantiate(_confirmUnlinkPopupTemplate, parentOr(parent.get()));
    popup->find<popups::ConfirmUnlinkController>()->Setup(icon, text);
    co_return popup;
}
Task<Ref<Popup>> UIInstancer::SpawnConfirmDeleteAccountPopup(std::string confirmationText, Ref<SceneObject> parent) {
    auto popup = co_await Instantiate(_confirmDeleteAccountPopupTemplate, parentOr(parent.get()));
    popup->find<popups::ConfirmDeleteAccountController>()->Setup(std::move(confirmationText));
    co_return popup;
}

// ---- popups whose Yes lets sparks fly
void UIInstancer::AimImplode(Popup& popup) {
    // Popups without the effect are left as they are. The target is chosen now, at spawning, and
    // may be empty if none is registered.
    if (auto* effect = popup.find<ImplodePopup>()) effect->SetTargetTransform(GetLastParticleTarget());
}
Task<Ref<Popup>> UIInstancer::SpawnImplodePopup(PopupType popupType, Ref<SceneObject> parent) {
    auto popup = co_await SpawnPopup(popupType, parent);
    if (popup) AimImplode(*popup);
    co_return popup;
}
Promise<PopupResult> UIInstancer::SpawnImplodePopup(const SceneObject& source, SceneObject* parent,
                                                    const std::string& bodyText) {
    auto& popup = SpawnPopup(source, parent);
    popup.SetBodyText(bodyText);
    // Aimed before Show, so the target is set by the time a Yes can come.
    AimImplode(popup);
    return popup.Show();
}

void UIInstancer::RegisterImplodeParticleTarget(Ref<Rect> target) {
    // A target that is registered again keeps its old place: after A, B, A the list is A, B, and B
    // is still the last.
    if (std::ranges::find(_implodeParticleTargets, target) == _implodeParticleTargets.end())
        _implodeParticleTargets.push_back(target);
}
void UIInstancer::UnRegisterImplodeParticleTarget(Ref<Rect> target) {
    // Targets that are gone are swept out along with the one that was asked for.
    std::erase_if(_implodeParticleTargets, [&](auto& each) { return !each || each == target; });
}
Ref<Rect> UIInstancer::GetLastParticleTarget() const {
    // The newest target still alive wins: if B of A, B was destroyed without being unregistered, A
    // is returned.
    for (auto& target : _implodeParticleTargets | std::views::reverse)
        if (target) return target;
    return {};
}

// ---- what was received
Task<Ref<items::AddItemsController>> UIInstancer::SpawnAddItemsView(Ref<SceneObject> parent) {
    auto view = co_await Instantiate(_addItemsTemplate, parentOr(parent.get()));
    // Remembered so that CloseAll can destroy it.
    if (view) _openUIs.push_back(&view->object());
    co_return view;
}
void UIInstancer::CloseAll() {
    // The list is emptied before the first view is destroyed, so a view that is added meanwhile
    // goes into a fresh list and can't disturb the loop.
    for (auto& view : std::exchange(_openUIs, {})) Destroy(view);
}

Ref<mainmenu::SeasonPassMini> UIInstancer::SpawnSeasonPassMini() {
    // Here the absence of overlay or template just means no panel. The template is fetched from
    // the library directly, so the panel is there on return, with no task to await.
    if (!PermanentOverlay() || !_seasonPassMiniTemplate) return {};
    return Instantiate<mainmenu::SeasonPassMini>(library().get(_seasonPassMiniTemplate.path),
                                                 &PermanentOverlay()->object());
}

Task<> UIInstancer::AddVipXP(int addedXP) {
    if (!PermanentOverlay() || !_vipAddXPTemplate) co_return;
    // The task lasts as long as the toast does, so a caller who awaits it knows when the toast is
    // gone.
    if (auto toast = co_await Instantiate(_vipAddXPTemplate, &PermanentOverlay()->object()))
        co_await toast->Init(addedXP);
}

// ---- popovers
Task<Ref<popovers::AttributePopover>> UIInstancer::SpawnAttributePopover() {
    // Not a coroutine itself: the parent is looked up at the call, and the task of Instantiate is
    // handed on.
    return Instantiate(_attributePopoverTemplate, parentOr(nullptr));
}
Task<Ref<popovers::GemPopover>> UIInstancer::SpawnGemPopover() {
    return Instantiate(_gemPopoverTemplate, parentOr(nullptr));
}
Task<Ref<popovers::Popover>> UIInstancer::SpawnPopover(vec2 position, std::string title, std::string text) {
    auto popover = co_await Instantiate(_popoverTemplate, parentOr(nullptr));
    // Init takes the position last, while this method takes it first.
    if (popover) popover->Init(title, text, position);
    co_return popover;
}

bool UIInstancer::HasMainMenuFunction(MainMenuFunction function) {
    auto* instancer = Instance();
    // A screen counts as there when its template exists and opensLater, if set, doesn't hold it
    // back. Without an instancer the template alone decides.
    return named<SceneObject>("Functions", function)
           && !(instancer && instancer->opensLater && instancer->opensLater(function));
}

Task<Ref<SlideIn>> UIInstancer::SpawnSlider(SliderType sliderType, Ref<SceneObject> parent) {
    auto source = named<SlideIn>("SlideIns", sliderType);
    if (!source) co_return {};
    auto slider = co_await Instantiate(source, parentOr(parent.get()));
    // Hidden before the caller gets it, so that the slide-in doesn't stand open until it is told
    // to show.
    if (slider) slider->Hide(true, false);
    co_return slider;
}
SlideIn& UIInstancer::SpawnSlider(const SceneObject& source, SceneObject* parent) {
    auto& slider = *Instantiate<SlideIn>(source, parentOr(parent));
    slider.Hide(true, false);
    return slider;
}

// ---- notices
Task<Ref<ErrorMessageController>> UIInstancer::SpawnErrorMessage(wire::ErrorCode errorCode, std::string message) {
    if (!TopLevelCanvas()) co_return {};
    // The config turns code and message into the text, and the overload for strings does the
    // spawning. The Nakama variant goes the same way with its own config.
    co_return co_await SpawnErrorMessage(_errorConfig->GetMessage(errorCode, message));
}
Task<Ref<ErrorMessageController>> UIInstancer::SpawnErrorMessage(wire::NakamaErrors errorCode) {
    if (!TopLevelCanvas()) co_return {};
    co_return co_await SpawnErrorMessage(_nakamaErrorConfig->GetMessage(errorCode));
}

// The old one goes when the new one is there: of two that were asked for together, only one stays.
Task<Ref<ErrorMessageController>> UIInstancer::SpawnErrorMessage(std::string message) {
    if (!TopLevelCanvas()) co_return {};
    auto banner = co_await Instantiate(_errorMessageTemplate, parentOr(nullptr));
    if (!banner) co_return {};
    // The current banner is looked at only after the await, when another may have come. If A and B
    // are asked for together and A is ready first, B finds A here and kills it. The Ref is tested
    // because a banner also destroys itself when its time is over.
    if (_currentErrorMessage) _currentErrorMessage->Kill();
    _currentErrorMessage = banner;
    banner->SetText(message);
    banner->Show().forget();
    co_return banner;
}

Task<Ref<ToastController>> UIInstancer::SpawnToast() {
    if (!TopLevelCanvas()) co_return {};
    auto toast = co_await Instantiate(_toastTemplate, parentOr(nullptr));
    if (!toast) co_return {};
    // Earlier toasts go only once the new one exists, so a failed spawn leaves them alone. Those
    // that have already destroyed themselves are skipped.
    for (auto& open : std::exchange(_openToasts, {}))
        if (open) Destroy(&open->object());
    _openToasts.push_back(toast);
    co_return toast;
}

Task<Ref<DisconnectController>> UIInstancer::SpawnDisconnect() {
    if (!TopLevelCanvas()) co_return {};
    co_return co_await Instantiate(_disconnectTemplate, parentOr(nullptr));
}

Ref<PendingPurchasePanel> UIInstancer::SpawnPendingTransaction() {
    // Returns the panel itself rather than a task, as Messages::ShowPendingPayment must have it
    // within the same frame.
    if (!PermanentOverlay() || !_pendingTransactionTemplate) return {};
    return Instantiate<PendingPurchasePanel>(library().get(_pendingTransactionTemplate.path),
                                             &PermanentOverlay()->object());
}

void UIInstancer::ShowSearchingOverlay() {
    // A veil that is still there, even one that is fading out, is replaced at once, so there is
    // one at a time. The permanent overlay must exist here.
    if (_searchingOverlayInstance) Destroy(&_searchingOverlayInstance->object());
    _searchingOverlayInstance =
        Instantiate<SearchingOverlay>(library().get(_searchingOverlay.path), &topLevel().permanentOverlay->object());
    _searchingOverlayInstance->Show();
}
void UIInstancer::HideSearchingOverlay() {
    if (_searchingOverlayInstance) FadeOutSearchingOverlay().forget();
}
Task<> UIInstancer::FadeOutSearchingOverlay() {
    // The local Ref keeps hold of the veil that is fading. ShowSearchingOverlay may put a new one
    // into the member meanwhile, and that one must not be destroyed here. It may also have
    // destroyed the old one, hence the test after the await.
    auto overlay = _searchingOverlayInstance;
    co_await overlay->Hide();
    if (overlay) Destroy(&overlay->object());
}

// ---- views
void UIInstancer::RegisterView(SceneObject* view) {
    // The views form a stack of which only the top is seen, so hiding the former top is enough:
    // with Heroes over the hub, the hub is off. The new view isn't switched on here.
    if (!_views.empty()) SetActiveSafe(_views.back(), false);
    _views.push_back(view);
}

void UIInstancer::UnregisterView(SceneObject* view) {
    std::erase_if(_views, [&](auto& each) { return !each || each.get() == view; });    // not always the top one goes
    // What is on top now is shown: if Heroes goes, the hub returns. If a view from the middle
    // goes, the top stays the same and is merely switched on again.
    if (!_views.empty()) SetActiveSafe(_views.back(), true);
}

}
