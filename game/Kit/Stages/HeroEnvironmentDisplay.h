#pragma once

#include "game/Board/Effects/VisualEffect.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Kit/FadeTransition.h"
#include "game/Kit/Stages/Previews.h"

namespace tindlewick::stages {

/// Stands beside the view of a hero's stage. What lies over it makes room while a finger turns him, and his rise from
/// level to level is seen.
class HeroEnvironmentDisplay : public Component {
public:
    void Init(const heroes::Hero& hero);

private:
    struct Effect {
        effects::VisualEffectDefinition effect;
        entities::Location location;
        float scale = 1;
        FIELDS(effect, location, scale)
    };
    Task<> Start() override;
    void HandleTurning(bool isTurning);
    bool isShown(const heroes::Hero& hero) const;
    void play(const Effect& effect) const;
    void HandleLevelUp(std::shared_ptr<heroes::Hero> hero);
    Task<> HandleBreakthrough(std::shared_ptr<heroes::Hero> hero);

    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<MainMenuSubsystem> _mainMenuSubsystem;
    Maybe<OpacityGroup> _overlayToHide;
    Maybe<kit::FadeTransition> _fadeOutTransition, _fadeInTransition;    // of the screen, around a breakthrough
    Effect _levelUp, _breakthroughAnticipation, _breakthroughImpact;
    FIELDS(_heroesSubsystem, _armorySubsystem, _itemSubsystem, _mainMenuSubsystem, _overlayToHide, _fadeOutTransition,
           _fadeInTransition, _levelUp, _breakthroughAnticipation, _breakthroughImpact)

    std::string _heroId;
    Ref<entities::DisplayPawn> _previewPawn;
};

}
