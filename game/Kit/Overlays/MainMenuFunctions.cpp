/*
 * Opens the hub's function screens behind a transition cover, and takes them down again.
 * SpawnMainMenuFunction goes through OpenOnItsPlace to OpenFunction: the cover appears,
 * MakeRoomFor turns the background off and loads the stages, the screen is made, and the cover
 * gives way. Opened screens are entered in _functionStarts; from that entry LeaveFunction knows
 * which stages to unload and how long the screen was open. The hub may vanish during a wait, so
 * Refs are tested again afterwards.
 */
#include "engine/base/Collections.h"
#include "engine/base/Enums.h"
#include "engine/widgets/Theme.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick {

namespace mainmenu {

COMPONENT(MainMenuFunctionController, Component)
COMPONENT(BackgroundPreview, Component)
COMPONENT(ClaimChestSequence, BackgroundPreview)
COMPONENT(ClaimChestController, Component)
COMPONENT(PetPreview, Component)
COMPONENT(SeasonPassMini, Component)
COMPONENT(VIPAddXP, Component)

// A picture of a screen alone has no spawner.
void MainMenuFunctionController::Created() {
    if (auto* instancer = ui::UIInstancer::Instance()) instancer->RegisterView(&object());
}
void MainMenuFunctionController::Destroyed() {
    if (auto* instancer = ui::UIInstancer::Instance()) instancer->UnregisterView(&object());
}

void MainMenuFunctionController::SetMetaData(MetaData metaData) {
    _metaData = std::move(metaData);
    OnMetaDataSet();
}

void MainMenuFunctionController::Arrive(const kit::PlaceView& from) {
    if (_place) _place->ArriveWith(from);
    for (auto& panel : {_shade, _panels}) {
        if (!panel) continue;
        // Set to clear first, so that the fade starts from nothing whatever the template says.
        panel->setAlpha(0);
        panel->tweenAlpha(1, Theme::current().motion("panelIn"));
    }
}

void MainMenuFunctionController::Close() { Leave().forget(); }
Task<> MainMenuFunctionController::Leave() {
    co_await scope.join();
    // A second Close while the first still fades finds this taken and returns, so the screen is
    // left once.
    auto leaving = _leaving.take();
    if (!leaving) co_return;
    std::vector<IPromise> gone;
    for (auto& panel : {_shade, _panels}) {
        if (!panel) continue;
        // A fade-in may still be running and would pull against the fade-out.
        killTweens(panel.get());
        panel->setTakesPointer(false);
        gone.push_back(panel->tweenAlpha(0, Theme::current().motion("panelOut")).ToPromise());
    }
    if (!gone.empty()) co_await All(std::move(gone));
    ui::UIInstancer::Instance()->LeaveFunction(&object());
}

}

namespace ui {

using mainmenu::MainMenuFunctionController, scenes::LevelController;

static AssetReference<SceneObject> screenOf(MainMenuFunction function) {
    auto path = fmt::format("Functions/{}", nameOf(function));
    // Without a template the reference tests false, and SpawnMainMenuFunction and SpawnClaimChest
    // do nothing. ClaimChests, for one, is looked for at Functions/ClaimChests.yaml.
    return {library().source()->read(path + ".yaml") ? path : ""};
}

Task<Ref<loading::FunctionTransitionController>> UIInstancer::SpawnFunctionTransition(Ref<SceneObject> parent) {
    auto way = co_await Instantiate(_functionTransitionOverlayTemplate, parentOr(parent.get()));
    if (way) way->Reset();
    co_return way;
}

// Where a screen stands, as its template says; a stage has no place of its own.
static std::optional<kit::PlaceName> placeOf(const SceneObject& screen) {
    auto* controller = screen.find<MainMenuFunctionController>();
    return controller && controller->place() ? std::optional(controller->place()->place()) : std::nullopt;
}

// Whatever happens on the way, it ends and the next screen can be asked for. Whoever goes into a match meanwhile leaves
// it behind.
Task<Ref<SceneObject>> UIInstancer::OpenOnItsPlace(AssetReference<SceneObject> source,
                                                   std::function<Task<Ref<SceneObject>>()> open) {
    // The template is loaded only to read where its screen stands, and let go at once, so that the
    // cover can take that place before anything is opened.
    const auto place = placeOf(*co_await LoadAsset(source));
    ReleaseAsset(source);
    auto way = co_await SpawnFunctionTransition();
    if (way && place) way->place().setPlace(*place);
    if (way) co_await way->Show();
    // The cover can be gone after a wait, when its level went; then nothing is opened any more.
    if (!way) co_return {};
    auto& clock = Application::current().clock();
    const double covered = clock.steadySeconds();
    Ref<SceneObject> screen;
    std::exception_ptr failure;
    try {
        // An exception is kept until the cover has been sent away; thrown from here, it would
        // leave the hub covered.
        screen = co_await open();
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (!way) co_return {};
    // With 100 ms wanted and 30 spent on opening, 70 are left; an opening slower than that adds no
    // delay.
    if (int left = way->MinimumLoadingTime() - int((clock.steadySeconds() - covered) * 1000); left > 0)
        co_await Delay(left);
    const bool isThere = screen && place;    // the same picture: nobody sees where one ends and the other begins
    // Arrive reads the cover's place, so it comes before Hide, which may destroy the cover at
    // once. Without a screen to take over its place, the cover fades instead.
    if (way && isThere) screen->find<MainMenuFunctionController>()->Arrive(way->place());
    if (way) way->Hide(isThere, true).forget();
    if (!failure) co_return screen;
    // MakeRoomFor may have turned the background off already, and no screen came to stand before
    // it.
    ShowBackground();
    std::rethrow_exception(failure);
}

Task<> UIInstancer::SpawnMainMenuFunction(MainMenuFunction function, MetaData metaData, Ref<SceneObject> parent) {
    auto spawning = _spawningMainMenuFunction.take();
    if (!spawning || !screenOf(function)) co_return;
    // metaData is copied into the callback, which runs only after the cover is up.
    auto screen = co_await OpenOnItsPlace(screenOf(function),
                                          [=, this] { return OpenFunction(function, metaData, parent, true); });
    // Given back before listeners hear of the screen, so that one of them can ask for the next.
    spawning = {};
    co_await WaitFor::Frames(1);
    TellLoaded(function, screen);
}

Task<> UIInstancer::SpawnMainMenuSubFunction(MainMenuFunction function, MetaData metaData, Ref<SceneObject> parent) {
    // Goes straight to OpenFunction: no cover, no hold on _spawningMainMenuFunction, and no
    // analytics event for the opening.
    auto screen = co_await OpenFunction(function, std::move(metaData), parent, false);
    TellLoaded(function, screen);
}

Task<Ref<mainmenu::ClaimChestController>> UIInstancer::SpawnClaimChest() {
    auto spawning = _spawningMainMenuFunction.take();
    if (!spawning || !screenOf(MainMenuFunction::ClaimChests)) co_return {};
    auto screen = co_await OpenOnItsPlace(screenOf(MainMenuFunction::ClaimChests), [this] { return OpenClaimChest(); });
    spawning = {};
    if (!screen) co_return {};
    OnMainMenuFunctionSpawned(MainMenuFunction::ClaimChests);
    co_return screen->find<mainmenu::ClaimChestController>();
}

// A match may begin meanwhile: nothing of the hub comes into it.
Task<> UIInstancer::MakeRoomFor(MainMenuFunction function) {
    if (_background) _background->Deactivate();
    auto* needed = _mainMenuFunctionLevels.find(function);
    Ref<LevelController> controller = LevelController::Instance();
    if (!needed || !controller) co_return;
    const auto levels = needed->levels;
    // Only a sign that the hub is still there: once it is gone, the remaining levels are not
    // loaded.
    Ref<SceneObject> place = parentOr(nullptr);
    co_await WaitFor::Frames(1);
    for (auto level : levels)
        if (place) co_await controller->LoadAdditive(level);
    co_await WaitFor::Frames(1);
}

Task<Ref<SceneObject>> UIInstancer::OpenFunction(MainMenuFunction function, MetaData metaData, Ref<SceneObject> parent,
                                                 bool isReported) {
    Ref<SceneObject> place = parentOr(parent.get());
    co_await MakeRoomFor(function);
    auto screen = place ? co_await Instantiate(screenOf(function), place.get()) : Ref<SceneObject>();
    if (!screen) co_return {};    // closed before it had opened
    // LeaveFunction looks the screen up here; without the entry it would unload no stage and tell
    // nobody that the function was left.
    _functionStarts.push_back({screen, function, Application::current().clock().steadySeconds()});
    if (auto* controller = screen->find<MainMenuFunctionController>()) controller->SetMetaData(std::move(metaData));
    if (isReported)
        analytics::LogEvent(analytics::EventOpenMainMenuFunction,
                            {{analytics::ParameterName, std::string(nameOf(function))}});
    co_return screen;
}

Task<Ref<SceneObject>> UIInstancer::OpenClaimChest() {
    constexpr auto function = MainMenuFunction::ClaimChests;
    Ref<SceneObject> place = parentOr(nullptr);
    co_await MakeRoomFor(function);
    // The chest screen can't be set up without the sequence, which may turn up later than
    // MakeRoomFor ends; the wait is also over when the hub is gone.
    co_await Until([this, place] { return _claimChestSequence || !place; }, 0);
    auto screen = place ? co_await Instantiate(screenOf(function), place.get()) : Ref<SceneObject>();
    if (!screen) co_return {};
    screen->find<mainmenu::ClaimChestController>()->Init(*_claimChestSequence);
    _functionStarts.push_back({screen, function, Application::current().clock().steadySeconds()});
    co_return screen;
}

void UIInstancer::TellLoaded(MainMenuFunction function, Ref<SceneObject> screen) {
    if (!screen) return;    // closed again already
    if (auto* controller = screen->find<MainMenuFunctionController>()) controller->Loaded();
    OnMainMenuFunctionSpawned(function);
}

// The place goes last, and shows what lies behind it.
void UIInstancer::FadePlaceOf(const SceneObject& screen) {
    const auto place = placeOf(screen);
    // A stage has no place, and an inactive screen isn't seen: neither leaves anything to fade.
    if (!place || !screen.isActive()) return;
    // The cover becomes a sibling of the screen, so it outlives the Destroy that follows in
    // LeaveFunction.
    auto& way = *Instantiate<loading::FunctionTransitionController>(
        library().get(_functionTransitionOverlayTemplate.path), screen.parent());
    way.place().setPlace(*place);
    way.Hide(false, true).forget();
}

void UIInstancer::LeaveFunction(Ref<SceneObject> screen, const std::vector<scenes::Level>& keepAliveLevels) {
    if (screen) FadePlaceOf(*screen);
    auto start = std::ranges::find(_functionStarts, screen, &FunctionStart::screen);
    const auto left = start == _functionStarts.end() ? std::nullopt : std::optional(*start);
    // Taken out before ShowBackground, which asks for the current function and would still find
    // this one.
    if (left) _functionStarts.erase(start);
    ShowBackground();
    Destroy(screen.get());
    if (!left) return;
    const auto [_, function, since] = *left;
    // A screen below may show the same stages.
    auto isNeeded = [&](scenes::Level level) {
        // If two open screens list the same level, closing one keeps it loaded and closing the
        // other unloads it, unless keepAliveLevels names it.
        return Contains(keepAliveLevels, level) || std::ranges::any_of(_functionStarts, [&](auto& open) {
                   auto* levels = _mainMenuFunctionLevels.find(open.function);
                   return open.screen && levels && Contains(levels->levels, level);
               });
    };
    if (auto* needed = _mainMenuFunctionLevels.find(function); needed && LevelController::Instance())
        for (auto level : needed->levels)
            if (!isNeeded(level)) LevelController::Instance()->UnloadAdditive(level);
    OnMainMenuFunctionLeft(function);
    analytics::LogEvent(analytics::EventCloseMainMenuFunction,
                        {{analytics::ParameterName, std::string(nameOf(function))},
                         {analytics::ParameterDuration, Application::current().clock().steadySeconds() - since}});
}

// Chests are no function of their own: the screen from which they were opened is still there. One that was asked for
// just before its level went is gone with it.
MainMenuFunction UIInstancer::GetCurrentMainMenuFunction() const {
    // From the newest to the oldest, so with two screens open the one opened last counts.
    for (auto& open : std::views::reverse(_functionStarts))
        if (open.screen && open.function != MainMenuFunction::ClaimChests) return open.function;
    return MainMenuFunction::None;
}

// ---- what stands behind the hub
void UIInstancer::RegisterBackground(mainmenu::BackgroundPreview* background) {
    _background = background;
    background->Activate();
}
void UIInstancer::ShowBackground() {
    // With another function still open the background stays as it is; the last one to leave brings
    // it back.
    if (_background && GetCurrentMainMenuFunction() == MainMenuFunction::None) _background->Activate();
}

// ---- stages to look at
void UIInstancer::StartPreviewChest(items::NftType type) {
    if (!_claimChestSequence) return;
    _claimChestSequence->Activate();
    _claimChestSequence->Preview(type);
}
void UIInstancer::StopPreviewChest() {
    if (_claimChestSequence) _claimChestSequence->Deactivate();
}
void UIInstancer::StartPreviewSeasonPass() {
    if (_seasonPassScene) _seasonPassScene->Activate();
}
void UIInstancer::StopPreviewSeasonPass() {
    if (_seasonPassScene) _seasonPassScene->Deactivate();
}
void UIInstancer::StartPreviewPet(items::NftType type) {
    const auto wanted = items::ToPet(type);
    // The other kinds stop first, so that only the wanted pet is on show.
    for (auto& [kind, preview] : _petPreviews)
        if (preview && kind != wanted) preview->StopPreview();
    if (auto* preview = _petPreviews.find(wanted); preview && *preview) (*preview)->StartPreview(type);
}

}
}
