#pragma once

#include "engine/graphics/SafeMaterial.h"
#include "game/Board/Entities/Commander.h"
#include "game/Board/Entities/DisplayPawn.h"
#include "game/Kit/Animations.h"
#include "game/Kit/Heroes/AppearanceConfigs.h"
#include "game/Kit/Overlays/MainMenuFunctions.h"
#include "game/Kit/Stages/Turntable.h"
#include "game/Kit/Standing/RanksConfig.h"

// Who stands on the stages of the menus. Each of these has a Turntable beside it.
namespace tindlewick::stages {

class PawnPreview;
class HeroPreview;
class CommanderPreview;

/// Where screens find the stages. They are there while their levels are loaded.
class MainMenuSubsystem : public SingleAsset {
public:
    void RegisterPawnPreview(PawnPreview* preview) { _pawnPreview = preview; }
    void RegisterHeroPreview(HeroPreview* preview) { _heroPreview = preview; }
    void RegisterCommanderPreview(CommanderPreview* preview) { _commanderPreview = preview; }
    stages::PawnPreview* PawnPreview() const { return _pawnPreview.get(); }
    stages::HeroPreview* HeroPreview() const { return _heroPreview.get(); }
    stages::CommanderPreview* CommanderPreview() const { return _commanderPreview.get(); }

private:
    Ref<stages::PawnPreview> _pawnPreview;
    Ref<stages::HeroPreview> _heroPreview;
    Ref<stages::CommanderPreview> _commanderPreview;
};

/// One of a class, as it is or as a ghost: for the armory and for formations.
class PawnPreview : public Component {
public:
    /// None for who has no figure. Of the people of the class it is the one with that look.
    entities::DisplayPawn* StartPreview(wire::PawnType type, bool asGhost, int look = 0);
    void StopPreview();
    void Rotate(float degrees) { turntable().Rotate(degrees); }
    wire::PawnType type() const { return _type; }
    entities::DisplayPawn* shown() const { return _shown.get(); }
    Turntable& turntable() const { return *find<Turntable>(); }

protected:
    Task<> Start() override;
    Asset<MainMenuSubsystem> _mainMenuSubsystem;

private:
    Asset<cards::DisplayPawnConfig> _displayPawnConfig;
    float _pawnScale = 1;
    Map<wire::PawnType, float> _turns;                      // so many degrees, so that one sees the weapon
    Map<wire::PawnType, Ref<SceneObject>> _surroundings;    // where each class is at home
    FIELDS(_mainMenuSubsystem, _displayPawnConfig, _pawnScale, _turns, _surroundings)

    wire::PawnType _type{};
    Ref<entities::DisplayPawn> _shown;
};

/// A hero where its class is at home. At a breakthrough the camera goes close.
class HeroPreview : public PawnPreview {
public:
    Task<> StartBreakthrough();    ///< ends when the camera is there; it goes back by itself

private:
    Task<> Start() override;
    Ref<SceneObject> _breakthroughCameraTargetPosition;
    kit::AnimationSettings _breakthroughCameraMovementIn{.duration = 0.8f, .easing = Ease::InOutSine};
    kit::AnimationSettings _breakthroughCameraMovementOut{.duration = 0.6f, .easing = Ease::InOutSine};
    FIELDS(_breakthroughCameraTargetPosition, _breakthroughCameraMovementIn, _breakthroughCameraMovementOut)
    std::optional<vec3> _cameraPosition;    // where it belongs
};

/// Cloth whose picture fades over into another one.
class CommanderBannerMaterial : public SafeMaterial {
public:
    explicit CommanderBannerMaterial(Material* material) : SafeMaterial(material, {"_From", "_To", "_Fade"}) {}
    void Set(Texture* from, Texture* to);
    float Fade() const { return Valid() ? std::clamp(material()->getFloat("_Fade"), 0.f, 1.f) : 0; }
    void setFade(float share) {
        if (Valid()) material()->setFloat("_Fade", std::clamp(share, 0.f, 1.f));
    }
};

/// A commander with his pet, before the banners of his house.
class CommanderPreview : public Component {
public:
    Task<> SetType(wire::CommanderType type);    ///< ends when the banners are his; None: nobody
    void SetPet(const items::Item& item) { SetPet(item.itemType.identifier.type); }
    void SetPet(items::NftType type);
    void Rotate(float degrees) { turntable().Rotate(degrees); }
    void Clear() { SetType(wire::CommanderType::None).forget(); }
    wire::CommanderType type() const { return _type; }
    entities::DisplayPawn* shown() const { return _commander.get(); }
    Turntable& turntable() const { return *find<Turntable>(); }

private:
    Task<> Start() override;
    Task<> SwitchBanners(bool instant);

    Asset<MainMenuSubsystem> _mainMenuSubsystem;
    Asset<standing::CommanderConfig> _commanderConfig;
    Map<wire::CommanderType, Asset<Texture>> _commanderBannerTextures;
    Map<wire::CommanderType, float> _turns;    // so many degrees, so that one sees the hands beside what is worn
    std::vector<Ref<MeshRenderer>> _bannerRenderers;
    float _bannerFadeDuration = 1;
    Ease _bannerFadeEasing = Ease::Linear;
    FIELDS(_mainMenuSubsystem, _commanderConfig, _commanderBannerTextures, _turns, _bannerRenderers,
           _bannerFadeDuration, _bannerFadeEasing)

    wire::CommanderType _type{}, _previousType{};
    Ref<entities::DisplayPawn> _commander;
};

/// Companions of some families, each where it feels at home.
class PetPreviewController : public mainmenu::PetPreview {
public:
    void StartPreview(items::NftType type) override;
    void StopPreview() override;
    Turntable& turntable() const { return *find<Turntable>(); }

private:
    Task<> Start() override;
    Asset<entities::PetsConfig> _petsConfig;
    Map<items::Pet, Ref<SceneObject>> _surroundings;
    Map<items::Pet, float> _scales;    // small ones come closer
    FIELDS(_petsConfig, _surroundings, _scales)
};

/// The book of the season, before somebody buys it.
class SeasonPassSceneController : public mainmenu::BackgroundPreview {
public:
    void Activate() override { find<Turntable>()->Put(*_pass); }
    void Deactivate() override { find<Turntable>()->Clear(); }

private:
    Task<> Start() override;
    Asset<SceneObject> _pass;
    FIELDS(_pass)
};

}
