/*
 * Puts a hero's figure on the menu stage and celebrates his rise. Init makes the figure, remembers
 * the hero's id and equips what his armory pawn carries. Start hooks up the handlers, and those
 * for level-up and breakthrough do nothing for a hero who isn't the one shown. While a finger
 * turns the stage, the overlay fades out of the way.
 */
#include "game/Kit/Stages/HeroEnvironmentDisplay.h"

#include "engine/motion/Animator.h"
#include "game/Core/Items/MatchItems.h"
#include "protocol/Faces.h"

namespace tindlewick::stages {

COMPONENT(HeroEnvironmentDisplay, Component)

Task<> HeroEnvironmentDisplay::Start() {
    find<StageView>()->OnTurning.add(this, &HeroEnvironmentDisplay::HandleTurning);
    _heroesSubsystem->OnHeroLevelUp.add(this, &HeroEnvironmentDisplay::HandleLevelUp);
    _heroesSubsystem->OnHeroBreakthrough.add(this, &HeroEnvironmentDisplay::HandleBreakthrough);
    co_return;
}

void HeroEnvironmentDisplay::Init(const heroes::Hero& hero) {
    // Kept even when no figure can be made; isShown asks for both, so the handlers stay quiet
    // then.
    _heroId = hero.id;
    auto* stage = _mainMenuSubsystem->HeroPreview();
    _previewPawn = stage ? stage->StartPreview(hero.type, false, heroes::faceOf(hero.id)) : nullptr;
    auto* pawn = _armorySubsystem->GetArmoryPawnByHeroId(hero.id);
    if (!_previewPawn || !pawn) return;
    for (auto& item : items::GetItems(*pawn, *_itemSubsystem)) _previewPawn->Equip(item);
}

void HeroEnvironmentDisplay::HandleTurning(bool isTurning) {
    if (!_overlayToHide) return;
    // Ends a fade still under way, or after a quick let-go two tweens would pull at the same
    // opacity.
    killTweens(_overlayToHide.get());
    _overlayToHide->setInteractable(!isTurning);
    _overlayToHide->tweenAlpha(isTurning ? 0 : 1, 0.2f);
}

bool HeroEnvironmentDisplay::isShown(const heroes::Hero& hero) const { return _previewPawn && hero.id == _heroId; }

void HeroEnvironmentDisplay::play(const Effect& effect) const {
    // A copy takes parent, rotation and scale, so the authored effect stays as it is for the next
    // time.
    auto definition = effect.effect;
    definition.SetParent(_previewPawn->locations().Get(effect.location))
        .SetRotation(lookRotation({0, 1, 0}))
        .SetScale(vec3(effect.scale))
        .Instantiate();
}

static void rejoice(entities::DisplayPawn& pawn) {
    if (auto* clip = pawn.find<Animator>()->skeleton().clip("Victory"))
        pawn.animations().Play(Pin<const AnimationClip>(clip)).forget();
}

void HeroEnvironmentDisplay::HandleLevelUp(std::shared_ptr<heroes::Hero> hero) {
    if (!isShown(*hero)) return;
    play(_levelUp);
    rejoice(*_previewPawn);
}

Task<> HeroEnvironmentDisplay::HandleBreakthrough(std::shared_ptr<heroes::Hero> hero) {
    co_await scope.join();
    if (!isShown(*hero)) co_return;
    auto closer = _mainMenuSubsystem->HeroPreview()->StartBreakthrough();
    if (_fadeOutTransition) _fadeOutTransition->StartTransition(true);
    play(_breakthroughAnticipation);
    // The fade back in and the impact wait until the camera is close.
    co_await closer;
    if (_fadeInTransition) _fadeInTransition->StartTransition(false);
    if (!isShown(*hero)) co_return;    // another one is looked at by now
    play(_breakthroughImpact);
    co_await _previewPawn->animations().TriggerHit();
    // The hit takes time as well, so the hero may have changed once more.
    if (isShown(*hero)) rejoice(*_previewPawn);
}

}
