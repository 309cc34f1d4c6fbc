/*
 * Sends cards one after another along a spiral into the result, whose rarity climbs as they
 * arrive. StartAnimation prepares the shared state and starts Launch, which spawns the cards at a
 * fixed beat and leaves each to its own Fly. An arrival may call RevealNext, and the last one
 * raises OnMerged. The list of cards has to stay in launch order, because Fly finds its card by
 * index.
 */
#include "game/UI/Forge/MergeSpiral.h"

#include "engine/base/Collections.h"
#include "engine/base/Enums.h"
#include "engine/motion/TransformTweens.h"

namespace tindlewick::forge {

COMPONENT(MergeSpiralEffect, Component)

// A thing slides from where it appears onto the spiral before it begins to turn.
constexpr float leadIn = 0.05f;

void MergeSpiralEffect::Enabled() {
    for (auto& [rarity, particles] : _particles) SetActiveSafe(particles->parent(), false);
}

// Stops the launching and destroys the cards still under way. Those that arrived were destroyed by
// Fly but stay in the list, hence the test.
void MergeSpiralEffect::Disabled() {
    _launching.end();
    for (auto& card : std::exchange(_itemEquipmentControllers, {}))
        if (card) Destroy(&card->object());
}

void MergeSpiralEffect::StartAnimation(items::ItemViews itemsToMerge, Rarity rarity) {
    _outcome = rarity;
    _resultRarities.clear();
    for (auto each : ToList<Rarity>())
        if (each <= rarity) _resultRarities.push_back(each);
    _itemEquipmentControllers.clear();
    _amount = itemsToMerge.size();
    _curve = _trail->material()->copy();
    _trail->setMaterial(_curve.get());
    Launch(std::move(itemsToMerge)).forget();
}

Task<> MergeSpiralEffect::Launch(items::ItemViews itemsToMerge) {
    co_await scope.join();
    co_await _launching.newest();
    // All of them leave light on the same curve; the shader only has to know for how long they have been flying.
    const float whole = _duration + _gap * float(_amount);
    _curve->setFloat("_Amount", float(_amount));
    // Runs evenly from 0 to whole in whole seconds, so the value is the time flown: 5 cards with
    // the default fields give 1.5 + 0.2 * 5 = 2.5.
    tweenTo([] { return 0.f; }, [this](float seconds) { _curve->setFloat("_Flown", seconds); }, whole, whole)
        .target(this)
        .ease(Ease::Linear);
    const double begun = Application::current().time();
    for (std::size_t i = 0; i < itemsToMerge.size(); ++i) {
        auto& view = itemsToMerge[i];
        view->closable = view->selected = false;
        auto* card = Instantiate(*_equipmentTemplate, &_spawnOrigin->object())->find<items::ItemEquipmentController>();
        card->Init(view);
        _itemEquipmentControllers.push_back(card);
        if (_flightSound) _flightSound->Play();
        Fly(i).forget();
        // Reckoned from the common start and not from the last card, so a late frame doesn't push
        // back all that follow.
        co_await WaitFor::Seconds(float(begun + _gap * double(i + 1) - Application::current().time()));
    }
}

vec2 MergeSpiralEffect::placeOf(float way) const {
    constexpr float pi = 3.14159265f;
    // At way 0 this gives (0, 300) with the default radius; at 1 the distance is 0.
    const float angle = pi / 2 + 2 * pi * float(_spiralTurns) * std::max(way - leadIn, 0.f),
                distance = _spiralRadius * (1 - std::clamp(way, 0.f, 1.f));
    return {-std::cos(angle) * distance, std::sin(angle) * distance};
}

Task<> MergeSpiralEffect::Fly(std::size_t index) {
    const auto card = _itemEquipmentControllers[index];
    co_await card->scope.join();
    auto& place = *card->find<Rect>();
    const vec2 middle = _spawnOrigin->fromScreen(_mergeTarget->onScreen().middle());
    co_await tweenTo([] { return 0.f; },
                     [this, &place, middle](float way) {
                         place.setAt((middle + placeOf(way)) * std::min(way / leadIn, 1.f));
                         place.transform().setLocalScale(vec3(vec2(1 - 0.8f * way), 1));
                     },
                     1, _duration)
        .target(&place)
        .ease(Ease::Linear);
    SetActiveSafe(&card->object(), false);    // it hears of its own end below
    _itemClickable->AnimateClick();
    // index is below _amount, so this stays within the list: 3 sounds and 5 cards give 0, 0, 1, 1,
    // 2.
    if (!_arrivalSounds.empty()) _arrivalSounds[index * _arrivalSounds.size() / _amount]->Play();
    const auto left = _resultRarities.size();
    // Chance may reveal a rarity early. Once as many are left as cards to come, this one included,
    // it is a must: with 5 cards and 3 rarities left, at index 2.
    if (index + left >= _amount || (left && Application::current().random().value() < 0.35f)) RevealNext();
    OnItemHandled(card);
    if (index + 1 == _amount) OnMerged();
    Destroy(&card->object());
}

void MergeSpiralEffect::RevealNext() {
    if (_resultRarities.empty()) return;
    _currentRarity = PopFirst(_resultRarities);
    _resultItemController->SetRarity(_currentRarity);
    for (auto& [rarity, particles] : _particles) {
        // On for the outcome's entry alone, and seen only when its parent comes on too, at the
        // last step.
        SetActiveSafe(particles, rarity == _outcome);
        SetActiveSafe(particles->parent(), rarity == _currentRarity);
    }
    if (auto* sound = _raritySounds.find(_currentRarity); sound && *sound) (*sound)->Play();
}

}
