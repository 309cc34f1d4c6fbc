/*
 * Lays out a tree of rectangles: needs are gathered from the inside out and kept, then places are
 * given from the outside in. Setters call changed(), which forgets the kept needs and reports to
 * Interface what is stale; size() has the layout done when someone asks. placeInside() lets a
 * group or placeByAnchors() choose a box for each child, and assign() turns it into the
 * transform's position. Boxes count from the upper left corner with y down, while transforms have
 * y up and their origin at the pivot, so the conversions flip y.
 */
#include "engine/widgets/Rect.h"

#include "engine/graphics/Camera.h"
#include "engine/widgets/Interface.h"
#include "engine/widgets/Layout.h"

namespace tindlewick {

COMPONENT(Rect, Component)

// ---- the tree ----------------------------------------------------------------------------------------------------
Rect* Rect::above() const {
    if (_above) return _above;
    return object().parent() ? object().parent()->find<Rect>() : nullptr;
}

Canvas* Rect::canvas() const {
    auto* root = this;
    while (auto* above = root->above()) root = above;
    return root->find<Canvas>();
}

void Rect::Created() {}

// Joins first, so that the one above can be told. A root has nobody above and reports itself.
void Rect::Enabled() {
    join(object().parent() ? object().parent()->find<Rect>() : nullptr);
    if (_above) _above->childrenChanged();
    else Interface::current().addStale(*this);
}

void Rect::Disabled() {
    _insideStale = true;
    // The one above holds a plain pointer to this in its list, so it must be told before the link
    // is cut.
    if (_above) _above->childrenChanged();
    join(nullptr);
}

void Rect::Moved() {
    auto* above = object().parent() ? object().parent()->find<Rect>() : nullptr;
    // Both the old and the new one above have to renew their lists; if they are the same, it is
    // told once, as the order may have changed.
    if (_above && _above != above) _above->childrenChanged();
    join(above);
    if (_above) _above->childrenChanged();
    else Interface::current().addStale(*this);
}

void Rect::join(Rect* above) { _above = above; }

void Rect::childrenChanged() {
    _insideStale = true;
    contentChanged();
}

// What is switched off isn't told who of its children goes: it looks anew each time. Who is just being destroyed is
// still there, but off.
const std::vector<Rect*>& Rect::inside() {
    // The flag is left set while this is inactive, so the list is built again at each call, and
    // otherwise only after childrenChanged().
    if (std::exchange(_insideStale, !isActive())) {
        _inside.clear();
        for (auto& child : object().children())
            if (child->isActiveSelf())
                if (auto* rect = child->find<Rect>(); rect && (!isActive() || rect->isActive() || !rect->isEnabled()))
                    _inside.push_back(rect);
    }
    return _inside;
}

// Sorts the components by what the layout wants of them. The result is kept while their number is
// the same and none of the kept references is empty. _group and the other pointers are set here,
// so call this before reading them.
const std::vector<Rect::Part>& Rect::parts() {
    auto components = object().components();
    bool isFresh = _componentCount == components.size();
    for (auto& part : _parts) isFresh &= bool(part.component);
    if (isFresh) return _parts;
    _componentCount = components.size();
    _parts.clear();
    _group = nullptr, _opacity = nullptr, _screenMargin = nullptr, _canvas = nullptr;
    for (auto& component : components) {
        if (component.get() == this) continue;
        if (auto* drawn = dynamic_cast<Drawn*>(component.get())) {
            _parts.push_back({component.get(), drawn});
            // Of several groups the first one counts.
            if (!_group) _group = dynamic_cast<LayoutGroup*>(component.get());
        } else if (auto* opacity = dynamic_cast<OpacityGroup*>(component.get())) _opacity = opacity;
        else if (auto* canvas = dynamic_cast<Canvas*>(component.get())) _canvas = canvas;
        else if (auto* safe = dynamic_cast<ScreenMargin*>(component.get())) _screenMargin = safe;
        else continue;
        // A drawn part is in the list already. The others are added without `drawn`, so that the
        // test above notices when they go.
        if (_parts.empty() || _parts.back().component != component.get()) _parts.push_back({component.get(), nullptr});
    }
    return _parts;
}

// The call of parts() has to stand before _group in this condition, because it sets _group.
bool Rect::isEmptyGroup() {
    return !isWidthGiven() && !isHeightGiven() && _grow == 0 && _smallest == vec2(0) && parts().size() == 1 && _group
           && inside().empty();
}

// ---- what it needs -----------------------------------------------------------------------------------------------
float Rect::neededWidth() {
    if (isWidthGiven()) return std::clamp(_size.width, _smallest.x, _largest.x);
    // A negative number means not known yet.
    if (_needs.width >= 0) return _needs.width;
    float width = 0;
    for (auto& part : parts())
        if (part.drawn && part.component->isEnabled()) width = std::max(width, part.drawn->neededWidth());
    // With a group, the children are left out here: the group is a drawn part itself and answers
    // for them in the loop above.
    if (!_group)
        for (auto* child : inside()) {
            if (child->_floating) continue;
            // A child 100 wide that is shifted by -20 asks for 120. One that fills asks for its
            // margins besides its own need.
            float beside = child->_anchor.fillsAcross() ? child->_margin.across() : std::abs(child->_at.x);
            width = std::max(width, child->neededWidth() + beside);
        }
    return _needs.width = std::clamp(width, _smallest.x, _largest.x);
}

// Height depends on width, as with text that wraps. Just the last width asked for is kept, so
// changing between two widths measures again each time.
float Rect::neededHeight(float width) {
    if (isHeightGiven()) return std::clamp(_size.height, _smallest.y, _largest.y);
    if (_needs.height >= 0 && _needs.heightFor == width) return _needs.height;
    float height = 0;
    for (auto& part : parts())
        if (part.drawn && part.component->isEnabled()) height = std::max(height, part.drawn->neededHeight(width));
    if (!_group)
        for (auto* child : inside()) {
            if (child->_floating) continue;
            // The same width that the child will get when it is placed: 300 with margins of 10 on
            // both sides leaves 280.
            float across =
                child->_anchor.fillsAcross() ? width - child->_margin.across() : std::min(child->neededWidth(), width);
            float beside = child->_anchor.fillsDown() ? child->_margin.along() : std::abs(child->_at.y);
            height = std::max(height, child->neededHeight(across) + beside);
        }
    _needs.heightFor = width;
    return _needs.height = std::clamp(height, _smallest.y, _largest.y);
}

// What was known moves to _before, but unknown values don't overwrite it. So it may be called
// several times before needsChanged() compares.
void Rect::forgetNeeds() {
    if (_needs.width >= 0) _before.width = _needs.width;
    if (_needs.height >= 0) _before.heightFor = _needs.heightFor, _before.height = _needs.height;
    _needs = {};
}

// Measures anew and compares with _before, the height for the same width as then. What was given
// or never measured doesn't count as changed.
bool Rect::needsChanged() {
    if (!isWidthGiven() && _before.width >= 0 && neededWidth() != _before.width) return true;
    if (!isHeightGiven() && _before.height >= 0 && neededHeight(_before.heightFor) != _before.height) return true;
    return false;
}

// An inactive one isn't laid out, but those above may have counted it in their needs, so these are
// forgotten up to the root.
void Rect::contentChanged() {
    forgetNeeds();
    if (isActive()) Interface::current().addStale(*this);
    else
        for (auto* above = this->above(); above; above = above->above()) above->forgetNeeds();
}

// Its own fields: who places it has to do so again.
void Rect::changed() {
    forgetNeeds();
    // Without this, placeInside() would pass over this widget if its size came out the same.
    _placeStale = true;
    if (auto* above = this->above()) above->contentChanged();
    else contentChanged();
}

// ---- its place ---------------------------------------------------------------------------------------------------
vec2 Rect::pivot() const {
    auto from = [](float given, float least, float most) {
        // A pivot that isn't given is NaN and follows the anchor: anchored to a point at 1 it is
        // 1, so the widget's far edge lies there. Where it fills, it is the middle.
        return !std::isnan(given) ? given : least == most ? least : 0.5f;
    };
    return {from(_pivot.x, _anchor.least.x, _anchor.most.x), from(_pivot.y, _anchor.least.y, _anchor.most.y)};
}

void Rect::setSize(Size size) {
    if (_size == size) return;
    _size = size;
    changed();
}
void Rect::setSmallest(vec2 size) {
    if (_smallest == size) return;
    _smallest = size;
    changed();
}
void Rect::setAnchor(Anchors anchor) {
    if (_anchor == anchor) return;
    _anchor = anchor;
    changed();
}
void Rect::setPivot(vec2 pivot) {
    // There is no test for an equal value as in the other setters: NaN equals nothing, not even
    // itself.
    _pivot = pivot;
    changed();
}
void Rect::setMargin(Edges margin) {
    if (_margin == margin) return;
    _margin = margin;
    changed();
}
void Rect::setGrow(float grow) {
    if (_grow == grow) return;
    _grow = grow;
    changed();
}
void Rect::setFloating(bool floating) {
    if (_floating == floating) return;
    _floating = floating;
    changed();
}

// Whoever moves the transform, by its world place for example, has moved the widget.
void Rect::adoptMove() const {
    if (!_placed) return;
    vec2 now = transform().localPosition();
    if (now == _written) return;
    _at += now - _written;
    _written = now;
}

vec2 Rect::at() const {
    adoptMove();
    return _at;
}

void Rect::setAt(vec2 at) {
    adoptMove();
    auto way = at - _at;
    _at = at;
    // The transform moves at once. Before the first layout only _at is kept, and assign() adds it
    // then.
    if (_placed) moveTo(_written + way);
}

void Rect::moveTo(vec2 local) {
    auto place = transform().localPosition();
    // Must be exactly what the transform gets, or adoptMove() would take the layout's own move for
    // a foreign one. The depth stays as it was.
    _written = local;
    _placed = true;
    if (vec2(place) != local) transform().setLocalPosition({local, place.z});
}

void Rect::assign(const Area& box) {
    adoptMove();
    vec2 size{box.width, box.height};
    // A new size means that what lies inside must be placed again; a mere move doesn't.
    if (size != _laid) _laid = size, _placeStale = true;
    vec2 above = _above ? _above->_laid : vec2(0), origin = _above ? _above->pivot() * above : vec2(0);
    // In a parent of 200 x 100, the box {10, 20, 50, 30} has its lower left corner at (10, 50).
    // With both pivots in the middle, the position becomes (10 + 25 - 100, 50 + 15 - 50) = (-65,
    // 15), plus _at.
    vec2 corner{box.x, above.y - box.y - box.height};
    moveTo(corner + pivot() * size - origin + _at);
}

void Rect::placeByAnchors(vec2 above) {
    (void)parts();
    // An enabled ScreenMargin replaces the widget's own margin, it isn't added to it.
    auto margin = _screenMargin && _screenMargin->isEnabled() ? _screenMargin->edges() : _margin;
    vec2 least = _anchor.least * above, most = _anchor.most * above;
    bool fillsAcross = _anchor.fillsAcross(), fillsDown = _anchor.fillsDown();
    vec2 at = _at;
    Area box;
    if (fillsAcross) {
        float room = most.x - least.x - margin.across();
        // The upper limit is raised to the lower one if need be, because clamp requires them in
        // order.
        box.width = std::clamp(room, _smallest.x, std::max(_smallest.x, _largest.x));
        // What the limits leave over is shared out by the pivot: with room for 500, at most 400
        // and a pivot of 0.5, there are 50 on the left.
        box.x = least.x + margin.left + (room - box.width) * pivot().x;
    } else {
        float room = std::max(0.f, above.x - std::abs(at.x));
        bool mayExceed = !_above || std::ranges::any_of(_above->parts(), [](auto& part) {
            return part.drawn && part.drawn->hidesOutside();    // what scrolls is as wide as it needs
        });
        // Usually it gets no more than the room beside its shift. A given width, a root and a
        // parent that hides what is outside lift that limit.
        box.width = isWidthGiven() || mayExceed ? neededWidth() : std::min(neededWidth(), room);
        box.x = least.x - pivot().x * box.width;
    }
    if (fillsDown) {
        float room = most.y - least.y - margin.along();
        box.height = std::clamp(room, _smallest.y, std::max(_smallest.y, _largest.y));
        // Anchors and pivot count upwards, the box downwards, hence the differences from above.y
        // and from 1.
        box.y = above.y - most.y + margin.top + (room - box.height) * (1 - pivot().y);
    } else {
        // The width must be settled before, as the height is measured for it.
        box.height = neededHeight(box.width);
        box.y = above.y - least.y - (1 - pivot().y) * box.height;
    }
    assign(box);
}

void Rect::placeInside() {
    _placeStale = false;
    ++Interface::current()._laidOut;
    (void)parts();
    bool isGrouped = _group && _group->isEnabled();
    // The group comes first; floating children are not its business and follow their anchors in
    // the loop below.
    if (isGrouped) _group->place();
    for (auto* child : inside())
        if (!isGrouped || child->_floating) child->placeByAnchors(_laid);
    // Goes deeper only where a size or a field has changed, after the children here have their own
    // places.
    for (auto* child : inside())
        if (child->_placeStale) child->placeInside();
}

vec2 Rect::size() const {
    auto& self = const_cast<Rect&>(*this);
    if (isActive()) {
        auto& interface = Interface::current();
        // Asking for a size may thus lay out the whole interface. The layout itself reads _laid
        // instead.
        if (interface.isStale()) interface.layOut();
        return _laid;
    }
    // Switched off, it takes no part in the layout: this is what it would be.
    auto* above = this->above();
    vec2 room = above ? above->size() : Interface::current().size();
    vec2 filled = (_anchor.most - _anchor.least) * room - vec2(_margin.across(), _margin.along());
    float width = _anchor.fillsAcross() ? std::clamp(filled.x, _smallest.x, _largest.x) : self.neededWidth();
    return {width, _anchor.fillsDown() ? std::clamp(filled.y, _smallest.y, _largest.y) : self.neededHeight(width)};
}

// Seen from the pivot, with y down: 200 x 100 around the middle gives {-100, -50, 200, 100}.
Area Rect::box() const {
    auto size = this->size(), pivot = this->pivot();
    return {-pivot.x * size.x, (pivot.y - 1) * size.y, size.x, size.y};
}

// ---- on the screen -----------------------------------------------------------------------------------------------
// A place on an overlay, in units from the upper left corner of the screen, y down.
vec2 Rect::toScreen(vec2 local) const {
    (void)size();
    auto& interface = Interface::current();
    auto* root = canvas();
    if (root && root->space() == CanvasSpace::World && Camera::main()) {
        auto seen = Interface::viewOf(*this) * vec4(local, 0, 1);
        // The division by w gives -1 to 1 with y up; this becomes 0 to 1 with y down.
        vec2 place = vec2(seen) / seen.w * vec2(0.5f, -0.5f) + vec2(0.5f);
        return place * vec2(interface._screen.size);
    }
    vec2 world = transform().toWorld({local, 0});
    // The world's origin is the middle of the screen: with 400 x 300 units and 2 pixels to each,
    // (0, 0) comes to (400, 300).
    return (interface.size() / 2.f + vec2(world.x, -world.y)) * interface.unit();
}

vec2 Rect::fromScreen(vec2 pixel) const {
    (void)size();
    auto& interface = Interface::current();
    auto* root = canvas();
    if (root && root->space() == CanvasSpace::World && Camera::main()) {
        auto share = pixel / vec2(interface._screen.size);
        vec2 clip{share.x * 2 - 1, 1 - share.y * 2};
        // Where the ray through the pixel meets the plane of the widget.
        auto back = glm::inverse(Interface::viewOf(*this));
        // The pixel at the nearest and at the farthest depth, brought back into the widget's own
        // space; the ray runs between them.
        auto near = back * vec4(clip, -1, 1), far = back * vec4(clip, 1, 1);
        vec3 from = vec3(near) / near.w, to = vec3(far) / far.w;
        // The widget lies at z = 0: from 10 to -30, the ray meets it after a quarter of the way. A
        // ray along the plane gives a point far outside of any usual box.
        return std::abs(to.z - from.z) < 1e-9f ? vec2(1e9f) : vec2(from + (to - from) * (-from.z / (to.z - from.z)));
    }
    vec2 place = pixel / interface.unit() - interface.size() / 2.f;
    return transform().toLocal({place.x, -place.y, 0});
}

bool Rect::isUnder(vec2 pixel) const {
    auto local = fromScreen(pixel);
    // The local place has y up and box() has y down, hence the minus.
    return box().contains({local.x, -local.y});
}

Area Rect::onScreen() const {
    auto box = this->box();
    // Seen in the world, a widget can be turned or slanted, so this is the upright area around its
    // four corners.
    vec2 least{1e9f}, most{-1e9f};
    for (float x : {box.x, box.x + box.width})
        for (float y : {-box.y, -box.y - box.height}) {
            auto corner = toScreen({x, y});
            least = glm::min(least, corner), most = glm::max(most, corner);
        }
    return {least.x, least.y, most.x - least.x, most.y - least.y};
}

}
