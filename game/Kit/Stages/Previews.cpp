/*
 * Fills the menu stages with their figures. Each Start makes its stage known, to MainMenuSubsystem
 * or to UIInstancer, so that screens can find it. Pawn, commander and pet previews get a figure
 * from a config, hand it to the Turntable beside them, which destroys the one before, and adjust
 * its scale, turn or stance. When the config has no figure, the stage is cleared.
 */
#include "game/Kit/Stages/Previews.h"

#include "engine/graphics/Meshes.h"
#include "engine/motion/TransformTweens.h"
#include "game/Board/Entities/Ghostable.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::stages {

DATA_ASSET(MainMenuSubsystem, SingleAsset)
COMPONENT(PawnPreview, Component)
COMPONENT(HeroPreview, PawnPreview)
COMPONENT(CommanderPreview, Component)
COMPONENT(PetPreviewController, mainmenu::PetPreview)
COMPONENT(SeasonPassSceneController, mainmenu::BackgroundPreview)

template <class K> static void showOnly(const Map<K, Ref<SceneObject>>& surroundings, K shown) {
    // A kind without an entry leaves all surroundings switched off.
    for (auto& [kind, around] : surroundings) SetActiveSafe(around, kind == shown);
}

// ---- pawns --------------------------------------------------------------------------------------------------------
Task<> PawnPreview::Start() {
    _mainMenuSubsystem->RegisterPawnPreview(this);
    co_return;
}

entities::DisplayPawn* PawnPreview::StartPreview(wire::PawnType type, bool asGhost, int look) {
    auto* source = _displayPawnConfig->GetDisplayPawn(type);
    // Clears the stage and sets the type back to None, rather than leaving the last figure
    // standing under another class.
    if (!source) return StopPreview(), nullptr;
    _type = type;
    showOnly(_surroundings, type);
    auto& made = turntable().Put(*source);
    // Multiplies the figure's own scale, so differences between figures remain: 1.2 with a
    // _pawnScale of 1.5 becomes 1.8.
    made.transform().setLocalScale(made.transform().localScale() * _pawnScale);
    if (auto* turn = _turns.find(type)) made.transform().setLocalEuler({0, *turn, 0});
    _shown = made.find<entities::DisplayPawn>();
    _shown->Setup(false, false);
    _shown->ShowLook(look);
    if (asGhost) {
        // From here on the ghost is what callers get. Take hands it to the turntable, which
        // destroys the solid figure if that is another object.
        _shown = &_shown->Ghost();
        turntable().Take(_shown->object());
    }
    return _shown.get();
}

void PawnPreview::StopPreview() {
    _type = wire::PawnType::None;
    turntable().Clear();
}

// ---- heroes -------------------------------------------------------------------------------------------------------
Task<> HeroPreview::Start() {
    _mainMenuSubsystem->RegisterHeroPreview(this);
    co_return;
}

Task<> HeroPreview::StartBreakthrough() {
    co_await scope.join();
    auto& camera = turntable().camera().transform();
    // Remembered only once: a second breakthrough may begin while the camera is still on its way
    // back, and that halfway point must not become its home.
    if (!_cameraPosition) _cameraPosition = camera.position();
    auto move = [&](vec3 to, const kit::AnimationSettings& settings) {
        killTweens(&camera.object());
        return tweenPosition(camera, to, settings.duration).ease(settings.easing);
    };
    co_await move(_breakthroughCameraTargetPosition->transform().position(), _breakthroughCameraMovementIn);
    // Not awaited, so the task ends with the camera close while this tween brings it home.
    move(*_cameraPosition, _breakthroughCameraMovementOut);
}

// ---- commanders ---------------------------------------------------------------------------------------------------
void CommanderBannerMaterial::Set(Texture* from, Texture* to) {
    if (!Valid()) return;
    material()->setTexture("_From", from);
    material()->setTexture("_To", to);
    setFade(0);
}

Task<> CommanderPreview::Start() {
    for (auto& banner : _bannerRenderers)
        if (!banner->model()) banner->setModel(flatSquare());
    _mainMenuSubsystem->RegisterCommanderPreview(this);
    co_return;
}

Task<> CommanderPreview::SetType(wire::CommanderType type) {
    co_await scope.join();
    if (type == _type) co_return;
    // Decides how the banners change. From A straight to B they fade; from A over Clear to B,
    // _previousType is None by then and B's banners hang there at once.
    _previousType = std::exchange(_type, type);
    auto* source = _commanderConfig->GetDisplayPawn(type);
    if (!source) {
        turntable().Clear();
        co_return;
    }
    auto& made = turntable().Put(*source);
    if (auto* turn = _turns.find(type)) made.transform().setLocalEuler({0, *turn, 0});
    _commander = made.find<entities::DisplayPawn>();
    _commander->Setup(false, false);
    _commander->animations().SetStance(animations::Stance::Action);
    co_await SwitchBanners(_previousType == wire::CommanderType::None);
}

Task<> CommanderPreview::SwitchBanners(bool instant) {
    co_await scope.join();
    auto pictureOf = [this](wire::CommanderType type) {
        auto* picture = _commanderBannerTextures.find(type);
        return picture ? picture->get() : nullptr;
    };
    std::vector<IPromise> fades;
    for (auto& renderer : _bannerRenderers) {
        CommanderBannerMaterial banner(&renderer->material());
        // An instant switch puts the new picture on both sides, so the old one can't show at any
        // fade value.
        banner.Set(pictureOf(instant ? _type : _previousType), pictureOf(_type));
        // The renderer is the target of the fade below, so this ends one left from an earlier
        // switch, which would go on writing the same _Fade.
        killTweens(renderer.get());
        // The banner is captured by value because the tween outlives this round of the loop.
        fades.push_back(tweenTo([banner] { return banner.Fade(); },
                                [banner](float now) mutable { banner.setFade(now); }, 1,
                                instant ? 0 : _bannerFadeDuration)
                            .ease(_bannerFadeEasing)
                            .target(renderer.get())
                            .ToPromise());
    }
    co_await All(fades);
}

void CommanderPreview::SetPet(items::NftType type) {
    // A pet set before a commander stands there is dropped, not kept for later.
    if (!_commander) return;
    if (auto* commander = _commander->find<entities::Commander>()) commander->Setup(type);
}

// ---- companions ---------------------------------------------------------------------------------------------------
Task<> PetPreviewController::Start() {
    if (auto* instancer = ui::UIInstancer::Instance())
        for (auto& [kind, around] : _surroundings) instancer->RegisterPetPreview(kind, this);
    co_return;
}

void PetPreviewController::StartPreview(items::NftType type) {
    const auto kind = items::ToPet(type);
    // A family without surroundings here is ignored, and whatever stands on the stage stays.
    if (!_surroundings.contains(kind)) return;
    // Must come before Spawn, which makes the pet right under the turntable's place: the stage has
    // to be active by then.
    turntable().Open();
    auto* pet = _petsConfig->Spawn(type, &turntable().place());
    // The stage is already open, so a failed spawn has to close it again.
    if (!pet) return StopPreview();
    if (auto* scale = _scales.find(kind)) pet->transform().setLocalScale(vec3(*scale));
    showOnly(_surroundings, kind);
    turntable().Take(*pet);
}

void PetPreviewController::StopPreview() { turntable().Clear(); }

// ---- the season pass ----------------------------------------------------------------------------------------------
Task<> SeasonPassSceneController::Start() {
    if (auto* instancer = ui::UIInstancer::Instance()) instancer->RegisterSeasonPassScene(this);
    co_return;
}

}
