#pragma once

#include "engine/base/Map.h"
#include "engine/scene/Library.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/Widget.h"

namespace tindlewick::kit {

/// Where the screens around a match stand.
ENUM(PlaceName, std::int32_t, Army = 0, Heroes, Inventory, Forge, Market, Journal, Season, Tower, Shop, Profile, Loading,
     Trial, Hub)

struct PlaceAppearance {
    Sprite picture;
    vec2 focus{0.5f, 1};                // what of it stays when a screen of another shape cuts it
    std::vector<vec2> flames, fires;    // as shares of the picture, from its upper left corner
    FIELDS(picture, focus, flames, fires)
};

class Places : public SingleAsset {
public:
    const PlaceAppearance* Find(PlaceName place) const { return _places.find(place); }

private:
    Map<PlaceName, PlaceAppearance> _places;
    FIELDS(_places)
};

/// The light of a flame that flickers; each has its own time.
class FlameLight : public Widget {
public:
    void draw(Painter& painter, const Area& box) override;

private:
    Color _color;
    int _index = 0;
    FIELDS(_color, _index)
};

/// A place that fills its rectangle. Its flames flicker, and embers rise from its fires.
class PlaceView : public Widget {
public:
    PlaceName place() const { return _place; }
    void setPlace(PlaceName place) { _place = place; }
    void Arrive();                                                            ///< comes to rest from a little nearer
    void ChangeTo(PlaceName place, float delay, float seconds);               ///< the old one fades and shows it
    void ArriveWith(const PlaceView& other) { _arrival = other._arrival; }    ///< and looks the same meanwhile
    void draw(Painter& painter, const Area& box) override;
    bool takesPointer() const override { return true; }    // what lies behind can't be pressed

private:
    void drawPlace(Painter& painter, PlaceName place, const Area& box) const;
    Area picture(const PlaceAppearance& look, const Area& box) const;
    void drawEmbers(Painter& painter, vec2 fire, int index) const;

    Asset<Places> _places;
    PlaceName _place = PlaceName::Army;
    float _arrivalZoom = 1.05f, _arrivalDuration = 0.6f;
    Color _glow, _ember;
    FIELDS(_places, _place, _arrivalZoom, _arrivalDuration, _glow, _ember)

    double _arrival = -1e9;
    PlaceName _before = PlaceName::Army;
    float _beforeAlpha = 0;
};

}
