#include "game/UI/Forge/ForgeAnvil.h"

#include "engine/motion/TransformTweens.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Look.h"

namespace tindlewick::forge {

COMPONENT(ForgeAnvil, Component)

void ForgeAnvil::Created() { _rest = _glow->color().a; }

Task<> ForgeAnvil::Bring(Ref<Rect> thing, Ref<Rect> socket) {
    co_await scope.join();
    auto& look = CopyLook(*thing, find<Rect>()->canvas()->object());
    Pin<SceneObject> flying(&look.object());
    look.object().add<Canvas>().setOrder(1000);    // it comes from a panel that lies above
    const vec2 from = look.above()->fromScreen(thing->onScreen().middle()),
               to = look.above()->fromScreen(socket->onScreen().middle());
    const float size = socket->onScreen().width / std::max(1.f, thing->onScreen().width);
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

void ForgeAnvil::Strike(Rect& socket) {
    _glow->setAlpha(1);
    _glow->tweenAlpha(_rest, 0.8f);
    auto& place = socket.transform();
    place.setLocalScale(vec3(1.2f));
    tweenLocalScale(place, vec3(1), 0.25f).ease(Ease::OutBack);
    if (_sparks) Destroy(Instantiate(*_sparks, &socket.object()), 1.5f);
    if (_strikeSound) _strikeSound->Play();
}

}
