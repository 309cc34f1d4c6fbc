/*
 * Paints a place as a picture that covers its box, with flickering lights on its flames and fires
 * and embers above the fires. Nothing is stored per light or ember: each draw works them out anew
 * from the application's time and an index. A change of place keeps the old one drawn over the new
 * one while its alpha runs down to 0, and an arrival only records when it began.
 */
#include "game/Kit/Place.h"

#include "engine/motion/Ease.h"
#include "engine/widgets/Painter.h"
#include "engine/widgets/PanelMaterial.h"
#include "engine/widgets/Theme.h"

namespace tindlewick::kit {

DATA_ASSET(Places, SingleAsset)
COMPONENT(PlaceView, Widget)
COMPONENT(FlameLight, Widget)

class PanelMaterials : public SingleAsset {
public:
    const PanelMaterial* Find(PlaceName place) const { return _places.find(place); }

private:
    Map<PlaceName, PanelMaterial> _places;
    FIELDS(_places)
};
DATA_ASSET(PanelMaterials, SingleAsset)

static constexpr float wholeTurn = 6.2831853f;

// Neighbours get shares that lie far from each other.
static float spread(int index) { return std::fmod(float(index) * 0.618034f, 1.f); }

// Alpha swings between 0.15 and 0.4, once in 0.9 to 1.6 seconds. Index 0 has the period 0.9 and
// starts at 0.854 of a turn, so neighbours don't flicker in step.
static void drawLight(Painter& painter, vec2 at, float size, Color color, int index) {
    const float period = glm::mix(0.9f, 1.6f, spread(index));
    const float turns = float(Application::current().time()) / period + spread(index + 3);
    const float alpha = 0.275f + 0.125f * std::sin(turns * wholeTurn);
    painter.shape({at.x - size / 2, at.y - size / 2, size, size}, size / 2,
                  {color.withAlpha(alpha), color.withAlpha(0), FillWay::Round, 0, 0.707f});
}

void FlameLight::draw(Painter& painter, const Area& box) {
    drawLight(painter, box.middle(), box.width, _color, _index);
}

void PlaceView::Arrive() { _arrival = Application::current().time(); }

// Scales the picture until it covers the box, then lets focus choose which part of the surplus is
// cut. In a box of 1000 by 500, a square picture at rest is 1000 by 1000: focus.y 1 keeps its top,
// 0 its bottom.
Area PlaceView::picture(const PlaceAppearance& look, const Area& box) const {
    const float share = std::clamp(float(Application::current().time() - _arrival) / _arrivalDuration, 0.f, 1.f);
    const float zoom = glm::mix(_arrivalZoom, 1.f, eased(Ease::OutQuint, share));
    const vec2 drawn = look.picture.data->size;
    const vec2 size = drawn * std::max(box.width / drawn.x, box.height / drawn.y) * zoom;
    return {box.x + (box.width - size.x) * look.focus.x, box.y + (box.height - size.y) * (1 - look.focus.y), size.x,
            size.y};
}

void PlaceView::ChangeTo(PlaceName place, float delay, float seconds) {
    if (place == _place) return;
    // An earlier fade would go on writing _beforeAlpha and spoil the new one.
    killTweens(this);
    _before = std::exchange(_place, place);
    _beforeAlpha = 1;
    tweenTo([this] { return _beforeAlpha; }, [this](float alpha) { _beforeAlpha = alpha; }, 0, seconds)
        .target(this)
        .delay(delay);
}

void PlaceView::draw(Painter& painter, const Area& box) {
    drawPlace(painter, _place, box);
    if (_beforeAlpha <= 0) return;
    painter.enter(Painter::Group{.alpha = _beforeAlpha});
    drawPlace(painter, _before, box);
    painter.leave();
}

void PlaceView::drawPlace(Painter& painter, PlaceName place, const Area& box) const {
    const auto* look = _places->Find(place);
    // Comes before the check of the picture, so a place without one still sets its panels.
    if (auto* panels = library().single<PanelMaterials>().Find(place)) setPanelMaterial(*panels);
    if (!look || !look->picture) return;
    const auto whole = picture(*look, box);
    painter.picture(box, 0, look->picture.data->picture, whole, {1, 1, 1, 1});
    // The covering picture reaches beyond the box, and so may its lights.
    painter.clip(box);
    int index = 0;
    auto on = [&](vec2 share) { return vec2(whole.x, whole.y) + share * vec2(whole.width, whole.height); };
    for (auto flame : look->flames) drawLight(painter, on(flame), 0.05f * whole.width, _glow, index++);
    // The index runs on from the flames, so that no fire flickers like a flame.
    for (auto fire : look->fires) {
        drawLight(painter, on(fire), 0.12f * whole.width, _glow, index);
        drawEmbers(painter, on(fire), index++);
    }
    painter.unclip();
}

void PlaceView::drawEmbers(Painter& painter, vec2 fire, int index) const {
    constexpr int count = 8;
    constexpr float seconds = 3, rise = 300, sway = 20;
    for (int i = 0; i < count; ++i) {
        const float own = spread(i + count * index);
        // The eight embers are an eighth of their 3 seconds apart. At share 0.5 one is 150 above
        // its fire and half faded.
        const float share = float(std::fmod(Application::current().time() / seconds + double(i) / count, 1.));
        const float size = glm::mix(6.f, 10.f, own);
        const vec2 way{(own - 0.5f) * 60 + sway * std::sin((share + own) * wholeTurn), -rise * share};
        const Area core{fire.x + way.x - size / 2, fire.y + way.y - size / 2, size, size};
        painter.shape(core, size / 2, _ember.withAlpha(1 - share));
    }
}

}
