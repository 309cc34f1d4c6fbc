/*
 * Drives the panel for resetting or dismissing a hero. Init shows him before and after, and calls
 * ResetHero with true to learn the rewards; OpenConfirm calls it with false once the player has
 * said Yes. Updates of the shown hero run Init again.
 */
#include "game/UI/Roster/HeroReset.h"

namespace tindlewick::roster {

COMPONENT(HeroResetController, Component)

using ui::PopupType;

void HeroResetController::Created() {
    _heroesSubsystem->OnHeroUpdate.add(this, [this](const std::shared_ptr<Hero>& hero) {
        if (_hero && hero->id == _hero->id) Init(hero).forget();
    });
}

void HeroResetController::Enabled() {
    if (_hero) Init(_hero).forget();
}

void HeroResetController::showButtons() {
    auto show = [](loading::Loadable& button, bool isPossible) {
        if (!button.isLoading()) button.find<Button>()->setInteractable(isPossible);
    };
    // The two never open together: level 1 with 40 experience allows only the reset, level 1 with
    // 0 only the dismissal.
    show(*_resetLoadable, _hero->exp > 0);
    show(*_deleteButtonLoadable, _hero->level == 1 && _hero->exp == 0);
}

Task<> HeroResetController::Init(std::shared_ptr<Hero> hero) {
    co_await scope.join();
    co_await _asking.newest();    // for the hero that is shown now
    _hero = std::move(hero);
    showButtons();
    // A copy, so that the shared hero keeps his level and experience.
    auto anew = *_hero;
    anew.level = 1;
    anew.exp = 0;
    _heroToReset->Init({.hero = *_hero, .settings = cards::HeroDisplaySettings{}});
    _heroToReset->SetEnabled(false);
    _heroToReceive->Init({.hero = anew, .settings = cards::HeroDisplaySettings{}});
    // Enabled repeats Init with the stored hero, and the request goes out then.
    if (!object().isActive()) co_return;    // asked for once somebody looks
    if (auto answer = co_await _heroesSubsystem->ResetHero(_hero->id, true)) {
        _rewards->Init(answer->rewards);
        _nothing->setActive(answer->rewards.empty());
    }
}

Task<> HeroResetController::OpenConfirm() {
    co_await scope.join();
    auto resetting = _resetLoadable->Hold();
    // Taken before the popup, because Init may put another hero into _hero while the player
    // decides.
    const auto id = _hero->id;
    if (co_await ui::UIInstancer::Instance()->ShowPopup(PopupType::ResetHero) == popups::PopupResult::Yes)
        co_await _heroesSubsystem->ResetHero(id, false);
    // Released first, since showButtons() passes over a button that is still loading.
    resetting.reset();
    showButtons();
}

Task<> HeroResetController::DeleteHero() {
    co_await scope.join();
    auto dismissing = _deleteButtonLoadable->Hold();
    const auto id = _hero->id;
    if (co_await ui::UIInstancer::Instance()->ShowPopup(PopupType::DismissHero) == popups::PopupResult::Yes)
        co_await _heroesSubsystem->DismissMercenary(id);
    dismissing.reset();
    showButtons();
}

}
