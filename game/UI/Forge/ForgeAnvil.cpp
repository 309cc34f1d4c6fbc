/*
 * Shows the item that is worked on and plays the effects around it. Lay picks image, shadow, light
 * and links to suit the item, and Suggest does the same and then makes it fainter. Bring flies a
 * copy to a place and completes on arrival, while Strike and Celebrate start their tweens and
 * return at once. Created has to run first: it notes the glow and the place that Strike and Lay go
 * back to.
 */
#include "game/UI/Forge/ForgeAnvil.h"

#include "engine/motion/TransformTweens.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Look.h"
#include "game/Kit/Shine.h"

namespace tindlewick::forge {

COMPONENT(ForgeAnvil, Component)

void ForgeAnvil::Created() {
    _rest = _glow->color().a;
    _place = thing().at();
}

void ForgeAnvil::Lay(const std::optional<items::Item>& thing) {
    SetActiveSafe(&_thing->object(), thing.has_value());
    SetActiveSafe(&_light->object(), thing.has_value());
    const bool burns = thing && _itemsConfig->burns(thing->itemType);
    const bool isLong = thing && _itemsConfig->isLong(thing->itemType);
    SetActiveSafe(_shadow, thing && !burns && !isLong);    // what lies has its shadow close to it
    SetActiveSafe(_firelight, burns);
    for (auto& link : _links) SetActiveSafe(&link->object(), thing.has_value());
    if (!thing) return;
    Link(isLong ? _linkedLong : _linked);
    auto& appearance = _itemsConfig->GetAppearance(*thing);
    // One of the two images gets the picture and the other is emptied, so nothing of the item
    // before is left in it.
    _thing->setSprite(isLong ? Sprite() : _itemsConfig->grandImage(thing->itemType));
    _blade->setSprite(isLong ? _itemsConfig->lyingImage(thing->itemType) : Sprite());
    for (auto& image : {_thing, _blade}) image->setColor(appearance.color);
    auto* lowered = _lowered.find(thing->itemType.category);
    // Counted from the place noted in Created and not from the present one, or the lowering would
    // add up from item to item.
    this->thing().setAt(_place - vec2(0, lowered ? *lowered : 0));
    _light->setColor(_itemsConfig->GetRarityAppearance(thing->itemType.rarity).color.withAlpha(0.3f));
}

void ForgeAnvil::Link(vec2 thing) {
    for (auto& link : _links) {
        // The link keeps its own position and reaches from there back to the thing: a way of (3,
        // 4) gives a width of 5 and a turn of about 53 degrees.
        const vec2 way = link->at() - thing;
        link->setWidth(glm::length(way));
        link->transform().setLocalEuler({0, 0, glm::degrees(std::atan2(way.y, way.x))});
    }
}

void ForgeAnvil::Suggest(const std::optional<items::Item>& thing) {
    Lay(thing);
    if (thing)
        for (auto& image : {_thing, _blade}) image->setAlpha(0.85f);
}

Task<> ForgeAnvil::Bring(Ref<Rect> thing, Ref<Rect> place) {
    co_await scope.join();
    auto& look = CopyLook(*thing, find<Rect>()->canvas()->object());
    Pin<SceneObject> flying(&look.object());
    look.object().add<Canvas>().setOrder(1000);    // it comes from a panel that lies above
    // Both middles go by way of the screen into the space the copy moves in, since the two may lie
    // in different panels.
    const vec2 from = look.above()->fromScreen(thing->onScreen().middle()),
               to = look.above()->fromScreen(place->onScreen().middle());
    // At least 1 is divided by, so a width of 0 does no harm. From 100 wide to 200 wide this is 2,
    // and the copy ends at 1.6 times its size.
    const float size = place->onScreen().width / std::max(1.f, thing->onScreen().width);
    if (_bringSound) _bringSound->Play();
    co_await tweenTo([] { return 0.f; },
                     [&look, from, to, size](float way) {
                         look.setAt(from + (to - from) * way);
                         look.transform().setLocalScale(vec3(vec2(1 + (size * 0.8f - 1) * way), 1));
                     },
                     1, 0.3f)
        .target(&look)
        .ease(Ease::InOutCubic);
    Destroy(flying.get());
}

void ForgeAnvil::Strike(Rect& place) {
    _glow->setAlpha(1);
    // Back to the noted alpha and not to the one before the strike, so quick strikes don't leave
    // it brighter each time.
    _glow->tweenAlpha(_rest, 0.8f);
    auto& size = place.transform();
    size.setLocalScale(vec3(1.2f));
    tweenLocalScale(size, vec3(1), 0.25f).ease(Ease::OutBack);
    if (_sparks) Destroy(Instantiate(*_sparks, &place.object()), 1.5f);
    if (_strikeSound) _strikeSound->Play();
}

void ForgeAnvil::Celebrate() {
    constexpr float stays = 1.6f, goes = 0.5f, struck = 0.35f;
    SetActiveSafe(_deed, false);    // so that it breaks out anew
    SetActiveSafe(_deed, true);
    auto& shine = *_deed->findBelow<kit::Shine>();
    const Color light = shine.color().withAlpha(1);
    // A fade from an earlier celebration would go on dimming this one and put the deed away too
    // early.
    killTweens(&shine);
    shine.setColor(light);
    // Full for 1.6 seconds, then fading for 0.5, so the deed is put away after 2.1 seconds.
    tweenTo([] { return 1.f; }, [&shine, light](float alpha) { shine.setColor(light.withAlpha(alpha)); }, 0, goes)
        .target(&shine)
        .delay(stays)
        .onComplete([this] { SetActiveSafe(_deed, false); });

    auto& size = thing().transform();
    killTweens(&_thing->object(), true);
    // Wide and flat at first; OutBack then carries it a little past its full size before it
    // settles.
    size.setLocalScale({1.16f, 0.88f, 1});
    tweenLocalScale(size, vec3(1), struck).ease(Ease::OutBack);

    _deedSound->Play();
}

}
