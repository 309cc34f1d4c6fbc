/*
 * Turns hits into texts that rise over a pawn and vanish. ActionFeedback picks the effects meant
 * for _target, which Setup must have set before, and shows them one after another or summed up by
 * kind. Create makes an ActionText for each from the template, and ActionTextConfig supplies its
 * words, colour and weight. From then on the text runs by itself: its tweens move it, LateUpdate
 * keeps it on the screen, and Vanish destroys its object.
 */
#include "game/Board/Entities/Overhead/ActionText.h"

#include "engine/base/Collections.h"
#include "engine/base/Culture.h"
#include "engine/base/Replace.h"
#include "engine/graphics/Camera.h"
#include "engine/motion/TransformTweens.h"
#include "engine/widgets/Painter.h"
#include "game/Board/Entities/Overhead/Overhead.h"
#include "game/Board/Entities/Pawn.h"

namespace tindlewick::entities {

DATA_ASSET(ActionTextConfig, DataAsset)
COMPONENT(ForgedText, Text)
COMPONENT(ActionText, Component)
COMPONENT(ActionFeedback, Component)

using wire::HitEffectSourceType, wire::HitType;

// ---- what it says ------------------------------------------------------------------------------------------------
static bool isOwnBlow(const wire::Hit::Effect& effect) {
    // Separates the blow itself from what comes along with it, such as damage by a status effect.
    // Only the former can be heavy or show as critical.
    return effect.sourceType == HitEffectSourceType::Pawn
           || (effect.sourceType == HitEffectSourceType::Attribute && effect.attribute == items::Attribute::Attack);
}

bool ActionTextConfig::ShowCritical(HitType type, bool critical, const Effect& effect) {
    // A critical hit without effects still counts, but a status effect dealt by the same hit does
    // not get the critical look.
    return type != HitType::Miss && critical && (!effect || isOwnBlow(*effect));
}

float ActionTextConfig::Weight(HitType type, const Effect& effect) const {
    const bool isBlow = effect && effect->type == wire::HitEffectType::Damage && isOwnBlow(*effect);
    if (!isBlow || type == HitType::Miss || type == HitType::Evasion) return 0;
    // With the default 70 and 160, damage of 115 gives 45 / 90 = 0.5; up to 70 it is 0, and from
    // 160 on it is 1. The max keeps the division from zero when both limits are equal.
    return std::clamp(float(effect->value - heavyFrom) / float(std::max(1, heaviest - heavyFrom)), 0.f, 1.f);
}

std::string ActionTextConfig::Format(const Effect& effect) const {
    return effect ? culture().format(effect->value, "N0") : "";
}

std::string ActionTextConfig::ContextText(HitType type, bool critical, const Effect& effect) const {
    // The order decides: a miss comes before a critical, and the name of a status effect is used
    // only when none of the others applies. An evasion that still has an effect falls through to
    // these later cases.
    if (type == HitType::Miss && (!effect || isOwnBlow(*effect))) return _missText.GetValue();
    if (type == HitType::Evasion && !effect) return _evasionText.GetValue();
    if (ShowCritical(type, critical, effect)) return _critText.GetValue();
    auto* reason =
        effect && effect->statusEffect ? _statusEffectsConfig->GetAppearance(*effect->statusEffect) : nullptr;
    return reason ? reason->name.GetValue() : "";    // nobody struck, and still it hurts
}

std::string ActionTextConfig::DefeatedBy(wire::PawnType type) const {
    auto* text = _defeatedBy.find(type);
    return text ? text->GetValue() : "";
}

Color ActionTextConfig::GetColor(HitType type, bool critical, const Effect& effect) const {
    if (ShowCritical(type, critical, effect)) return _critColor;
    auto color = _hitTypeColors.find(type);
    // Later finds replace earlier ones: the colour of a status effect or an attribute beats that
    // of the hit type, and the default is left for when nothing is found. A critical has already
    // returned above.
    if (effect && effect->sourceType == HitEffectSourceType::Attribute && effect->attribute)
        if (auto* own = _attributeColorOverrides.find(*effect->attribute)) color = own;
    if (effect && effect->sourceType == HitEffectSourceType::StatusEffect && effect->statusEffect)
        if (auto* appearance = _statusEffectsConfig->GetAppearance(*effect->statusEffect)) color = &appearance->color;
    return color ? *color : _defaultColor;
}

// ---- one number --------------------------------------------------------------------------------------------------
void ForgedText::draw(Painter& painter, const Area& box) {
    if (_material) painter.setMaterial(_material.get(), box);
    Text::draw(painter, box);
    // Taken off again, or whatever is painted next would be drawn with this material too.
    if (_material) painter.setMaterial(nullptr);
}

void ActionText::Setup(const ActionTextConfig& config, HitType type, bool critical,
                       const ActionTextConfig::Effect& effect, std::string reason, float share) {
    const float lifetime = reason.empty() ? _maxLifetime : _reasonLifetime;
    // At weight 0.5 and a heaviestScale of 1.4 the size is 1.2 times the share; with a share of
    // 0.66 that makes about 0.79.
    const float weight = config.Weight(type, effect), size = share * (1 + weight * (config.heaviestScale - 1));
    // Away from a fight nothing else says that a number is health, and lost.
    const bool explains = !reason.empty(), isLoss = explains && effect && effect->type == wire::HitEffectType::Damage;
    // A loss with a reason borrows the colour of a kill. Other numbers shift towards hot by their
    // weight, except on a kill, which keeps its own colour.
    const auto color =
        isLoss ? config.GetColor(HitType::Kill, false, {})
               : mix(config.GetColor(type, critical, effect), config.hot, type == HitType::Kill ? 0 : weight);
    auto show = [color](Text& label, std::string text) {
        label.object().setActive(!text.empty());
        label.setText(std::move(text));
        label.setColor(color);
    };
    show(*_text, isLoss ? "−" + config.Format(effect) + " <size=60%><sprite=hearts></size>" : config.Format(effect));
    // The reason is moved away here, which is why its lifetime and explains were worked out above.
    show(*_context, explains ? std::move(reason) : config.ContextText(type, critical, effect));
    if (explains) _context->setColor({});    // it is read, not glanced at

    auto& rect = *_content->find<Rect>();
    auto& place = _content->transform();
    const bool isCritical = ActionTextConfig::ShowCritical(type, critical, effect);
    // A critical tilts fully, however light the blow; others tilt by their weight.
    place.setLocalEuler({0, 0, config.heaviestTilt * std::max(weight, isCritical ? 1.f : 0.f)});
    _burst->parent()->setActive(bool(effect));
    // By default a weight of 0.4 is reached at 70 + 0.4 * 90 = 106 damage. Without an effect the
    // parent is off, so no burst is seen in any case.
    _burst->setActive(isCritical || weight >= config.burstsFrom);
    auto rise = [&rect] { return rect.at().y; };
    // By default this takes 10 seconds, longer than a text lives, so it is still rising when it
    // fades. It writes only y and the shake below only x, so the two can run together.
    tweenTo(
        rise, [&rect](float y) { rect.setAtY(y); }, rect.at().y + config.offsetPosition, config.offsetDuration)
        .target(&rect);
    if (isCritical) {
        // A critical starts at three times its size by default and shrinks into place, shaking for
        // twice as long as that takes.
        place.setLocalScale(vec3(config.appearStartScale * size));
        tweenLocalScale(place, vec3(size), config.appearDuration).ease(config.appearEase);
        tweenShake([&rect] { return vec3(rect.at().x, 0, 0); }, [&rect](vec3 now) { rect.setAtX(now.x); },
                   2 * config.appearDuration, {{config.critShakeStrength, 0, 0}, config.critShakeVibrato})
            .target(&rect);
    } else {
        place.setLocalScale(vec3((weight > 0 ? 1.8f : 0.5f) * size));    // a heavy one falls on him
        tweenLocalScale(place, vec3(size), config.appearDuration / 2).ease(Ease::OutBack);
    }
    Vanish(lifetime, config.disappearDuration).forget();
}

/// Whoever is struck at the edge of the picture has his number in it all the same.
void ActionText::LateUpdate() {
    auto* camera = Camera::main();
    if (!camera) return;
    // The shift of the last frame is taken back before measuring. Otherwise a text already moved
    // into sight would seem to need no shift, and would jump out and in again by turns.
    const auto place = transform().position() - _moved;
    transform().setPosition(place);
    const vec2 off = wayIntoSight(_content->find<Rect>()->onScreen());
    const auto at = camera->worldToScreen(place);
    // The shift is found in screen points and turned back into world space at the same depth.
    // Behind the camera, where z is not positive, there is none.
    _moved = off == vec2(0) || at.z <= 0 ? vec3(0) : camera->screenToWorld(vec2(at) + off, at.z) - place;
    transform().setPosition(place + _moved);
}

Task<> ActionText::Vanish(float lifetime, float seconds) {
    co_await scope.join();
    // The lifetime counts until the fade begins, so the object lives for that and the fade
    // together.
    co_await Delay(int(lifetime * 1000));
    co_await _content->tweenAlpha(0, seconds);
    Destroy(&object());
}

// ---- all of them -------------------------------------------------------------------------------------------------
ActionText* ActionFeedback::Create(HitType type, bool critical, const ActionTextConfig::Effect& effect,
                                   std::string reason, SceneObject* place) {
    auto* text = Instantiate<ActionText>(*_template, place ? place : _location.get());
    auto* pawn = find<Pawn>();
    if (!place && pawn) {
        // By default a pawn higher than its neighbours with somebody behind it gets 0.5 - 1.2 =
        // -0.7. A place given by the caller is used without these offsets.
        const float higher = pawn->isHigherThanNeighbours() ? _besideOthers : 0;
        text->transform().setLocalPosition({0, higher - (pawn->hasSomebodyBehind() ? _onChest : 0), 0});
    }
    text->Setup(*_config, type, critical, effect, std::move(reason),
                pawn && pawn->isBesideSomebody() ? _sizeBeside : 1);
    return text;
}

// Without a number: over an empty square it would look like a loss of the commander's.
void ActionFeedback::ShowDefeat(wire::PawnType by, SceneObject* square) {
    auto text = _config->DefeatedBy(by);
    replaceAll(text, "{name}", find<Pawn>()->name());
    // The text hangs on the square but is moved to where the pawn's numbers appear, so it starts
    // in the usual spot and does not depend on the pawn's object.
    Create(HitType::Kill, false, {}, std::move(text), square)
        ->transform()
        .setPosition(_location->transform().position());
}

Task<> ActionFeedback::ShowOne(wire::Hit hit, std::string reason) {
    co_await scope.join();
    auto effects = hit.EffectsForTarget(_target);
    // A hit on this target without any effect, such as a miss, still gets its word. A hit on
    // somebody else shows only what it did to this target.
    if (effects.empty() && hit.target == _target) Create(hit.type, hit.critical, {});
    for (auto& effect : effects) {
        // Zeros are skipped before the pause, so they leave no gap in the row.
        if (!effect.value) continue;
        Create(hit.type, hit.critical, effect, reason);
        co_await Delay(int(_config->TimeBetweenTexts() * 1000));
    }
}

void ActionFeedback::Show(std::vector<wire::Hit> hits, Filter filter) {
    std::vector<wire::Hit::Effect> sums;
    for (auto& hit : hits)
        for (auto& effect : hit.EffectsForTarget(_target)) {
            if (filter && !filter(effect)) continue;
            // Two blows of 40 and 30 from the same kind of source become one 70, while damage by a
            // status effect keeps a number of its own. All four fields have to agree.
            auto kind = [](auto& e) { return std::tie(e.type, e.sourceType, e.statusEffect, e.attribute); };
            auto same = std::ranges::find_if(sums, [&](auto& sum) { return kind(sum) == kind(effect); });
            if (same == sums.end()) sums.push_back(effect);
            else same->value += effect.value;
        }
    // A stable sort, so that within one type the sums keep the order in which they first came up.
    stableSort(sums, [](auto& a, auto& b) { return a.type > b.type; });    // healing first
    ShowAll(std::move(sums)).forget();
}

Task<> ActionFeedback::ShowAll(std::vector<wire::Hit::Effect> effects) {
    co_await scope.join();
    for (auto& effect : effects) {
        // A sum has no single hit type, so only healing is told apart and nothing is critical. It
        // can still be heavy: blows of 40, 40 and 35 weigh as one of 115.
        Create(effect.type == wire::HitEffectType::Heal ? HitType::Heal : HitType::None, false, effect);
        co_await Delay(int(_config->TimeBetweenTexts() * 1000));
    }
}

}
