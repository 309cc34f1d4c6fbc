#pragma once

#include "game/Kit/Heroes/HeroDisplayController.h"
#include "game/Kit/Items/RewardController.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::roster {

using heroes::Hero;

/// Begins a hero anew for a part of what was put into him, or lets one go who has learnt nothing.
class HeroResetController : public Component {
public:
    Task<> Init(std::shared_ptr<Hero> hero);    ///< ends when the reward is known
    Task<> OpenConfirm();
    Task<> DeleteHero();

private:
    void Created() override;
    void Enabled() override;
    void showButtons();

    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Ref<cards::HeroDisplayController> _heroToReset, _heroToReceive;
    Ref<items::RewardBox> _rewards;
    Ref<SceneObject> _nothing;    // there is nothing to get back
    Ref<loading::Loadable> _resetLoadable, _deleteButtonLoadable;
    FIELDS(_heroesSubsystem, _heroToReset, _heroToReceive, _rewards, _nothing, _resetLoadable, _deleteButtonLoadable)
    OPERATIONS(OpenConfirm, DeleteHero)

    std::shared_ptr<Hero> _hero;
    Latest _asking;
};

}
