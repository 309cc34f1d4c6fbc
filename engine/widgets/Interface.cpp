/*
 * Takes the interface through each frame: pointers and keys, then layout, then drawing. Rectangles
 * that changed wait in a queue until layOut gives them sizes and places, which drawing and hit
 * tests both read. Canvases are sorted from lowest to topmost; Painting walks their trees in that
 * order and Hitting walks them backwards, so a press meets what was drawn last. Nested canvases
 * with an order of their own are held back until the rest of their root is drawn, and are searched
 * before it. A change to one walk needs the same change in the other.
 */
#include "engine/widgets/Interface.h"

#include "engine/base/Collections.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Device.h"
#include "engine/localization/LocalizationSettings.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/Pointers.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Theme.h"

namespace tindlewick {

COMPONENT(Canvas, Component)
COMPONENT(ScreenMargin, Component)
COMPONENT(OpacityGroup, Component)
COMPONENT(Widget, Component)

Interface::Interface(Application& application)
    : _application(application), _pointers(std::make_unique<Pointers>(application, *this)) {
    // Comes before measureScreen, which picks the theme's measures by isTouch.
    if (application.platform().kind() != Platform::Kind::Desktop) application.get<Screen>().isTouch = true;
    measureScreen();
    application.addPass(Moment::Pointer, [this] {
        measureScreen();
        _pointers->run();
        runKeys();
    });
    application.addPass(Moment::Layout, [this] {
        measureScreen();
        layOut();
        // Has to follow layOut, which puts an overlay root back to {0, 0} when it lays it out.
        keepFocusVisible();
    });
    application.addPass(Moment::Overlay, [this] { draw(); });
}
Interface::~Interface() = default;

std::size_t Interface::bytes() const { return _painter ? _painter->bytes() : 0; }

// ---- the screen --------------------------------------------------------------------------------------------------
void Interface::measureScreen() {
    auto& screen = _application.get<Screen>();
    if (auto* device = _application.find<graphics::Device>()) screen.size = device->size();
    auto& look = Theme::current().screen(screen.isTouch);
    // Pixels for one unit. The smaller ratio leaves at least the theme's least size both ways:
    // 1920 by 1080 with a least size of 1280 by 720 gives 1.5.
    float unit = std::min(float(screen.size.y) / look.least.y, float(screen.size.x) / look.least.x);
    bool isSame = unit == _unit && screen == _screen;
    _screen = screen;
    _unit = unit;
    // Without this every frame would lay out all canvases anew.
    if (isSame) return;
    for (auto* canvas : _canvases)
        if (auto* rect = canvas->find<Rect>()) rect->_placeStale = true, addStale(*rect);
}

vec2 Interface::size() const { return vec2(_screen.size) / _unit; }

Edges ScreenMargin::edges() const {
    auto margin = Theme::current().screen(Interface::current().screen().isTouch).margin;
    margin *= vec2(_across, _down);
    return {margin.x, margin.y, margin.x, margin.y};
}

void Canvas::Enabled() { Interface::current().addCanvas(*this); }
void Canvas::Disabled() { Interface::current().removeCanvas(*this); }
Rect* Canvas::hit(vec2 pixel) const { return Interface::current().hit(pixel, this); }

// The list only borrows: a canvas enters when enabled and has to leave when disabled, or a dead
// pointer would stay behind.
void Interface::addCanvas(Canvas& canvas) { _canvases.push_back(&canvas); }
void Interface::removeCanvas(Canvas& canvas) { std::erase(_canvases, &canvas); }

// Rebuilds _roots on each call and returns a reference to it, so a second call changes what the
// first one gave.
const std::vector<Canvas*>& Interface::roots() {
    auto* camera = Camera::main();
    auto depth = [&](Canvas* canvas) {
        return camera && canvas->space() == CanvasSpace::World ? camera->worldToScreen(canvas->transform().position()).z
                                                               : 0;
    };
    // What lies in the world is below all overlays, and nearer things hide the farther ones.
    auto place = [&](Canvas* canvas) {
        // False sorts before true, so the world comes first. Depth is negated: of 5 and 2 the
        // farther 5 becomes -5 and is drawn first.
        return std::tuple(canvas->space() == CanvasSpace::Overlay, canvas->order(), -depth(canvas));
    };
    auto isBelow = [&](auto* a, auto* b) { return place(a) < place(b); };
    // Inserting behind equals leaves canvases of the same place in the order in which they were
    // enabled.
    _roots.clear();
    for (auto* canvas : _canvases)
        if (!canvas->find<Rect>()->above()) _roots.insert(std::ranges::upper_bound(_roots, canvas, isBelow), canvas);
    return _roots;
}

// ---- typing ------------------------------------------------------------------------------------------------------
void Interface::setFocus(InputField* field) {
    // The new focus is in place before the old field hears of it, so a listener of onEndEdit that
    // asks or moves the focus finds the present state.
    auto before = std::exchange(_focus, Ref<InputField>(field));
    if (before == field) return;
    _application.platform().setTyping(field);
    if (before) guarded([&] { before->focusLost(); });
}

void Interface::runKeys() {
    auto* input = _application.find<InputEvents>();
    if (!input) return;
    // The focus is looked up for each event, since handling one, such as Enter, may move or end
    // it.
    for (auto& each : input->all())
        if (each.kind >= InputEvent::Kind::KeyDown && _focus) guarded([&] { _focus->TakeInput(each); });
}

// An on-screen keyboard pushes the whole canvas up, as far as the field needs it.
void Interface::keepFocusVisible() {
    for (auto* canvas : _canvases) {
        if (canvas->space() != CanvasSpace::Overlay) continue;
        auto* root = canvas->find<Rect>();
        if (root->above()) continue;
        float lift = 0;
        if (_focus && _screen.keyboard && _focus->rect().canvas() == canvas) {
            auto field = _focus->rect().onScreen();
            float free = float(_screen.size.y - _screen.keyboard) - 24 * _unit;
            // The field's place already contains the present lift, so that is added again. With
            // unit 2, height 2000 and keyboard 800, free is 1152: a field ending at 1352 needs
            // 100. Next frame it ends at 1152, and 0 + 100 keeps it there.
            lift = std::max(0.f, (field.y + field.height - free) / _unit + root->_written.y);
        }
        // Without a keyboard or a focus the lift is 0, which brings the canvas down again.
        if (root->_placed && root->_written.y != lift) root->moveTo({0, lift});
    }
}

// ---- layout ------------------------------------------------------------------------------------------------------
void Interface::addStale(Rect& rect) {
    // The flag keeps a rectangle from being queued twice, however often it changes before layOut
    // clears it.
    if (!std::exchange(rect._queued, true)) _stale.push_back(&rect);
}

// From each widget that changed, up as far as somebody's size depends on it; then down as far as sizes change.
void Interface::layOut() {
    // The language is set before anything is measured in this run.
    if (auto& locale = localization::LocalizationSettings::Instance().selectedLocale(); _locale != &locale) {
        _locale = &locale;
        Theme::current().setLanguage(locale.id());
    }
    if (_placing) return;    // a layout group asks for a size: it has to make do with the present one
    _placing = true;
    // Placing may queue further rectangles, which the next round takes. After 8 rounds the rest
    // waits for the next call, so two that keep changing each other can't hang the frame.
    for (int rounds = 0; !_stale.empty() && rounds < 8; ++rounds) {
        auto stale = std::exchange(_stale, {});
        std::vector<Ref<Rect>> tops;
        for (auto& changed : stale) {
            if (!changed) continue;
            changed->_queued = false;
            auto* rect = changed.get();
            rect->_placeStale = true;
            // Climbs while the size above may depend on this one. A label whose new text needs the
            // same room stops at itself; otherwise the parent forgets what it needed and is asked
            // in turn.
            while (auto* above = rect->_above) {
                if (rect->_placed && !rect->needsChanged()) break;
                above->forgetNeeds();
                above->_placeStale = true;
                rect = above;
            }
            tops.push_back(rect);
        }
        for (auto& top : tops) {
            // An earlier top may have placed this one along with its own branch, or it may be gone
            // by now, hence the Ref.
            if (!top || !top->_placeStale) continue;
            if (!top->_above) {
                (void)top->parts();
                auto* canvas = top->_canvas;
                if (canvas && canvas->space() == CanvasSpace::Overlay) top->_laid = size(), top->moveTo({0, 0});
                else {
                    // Width first, since the height is worked out for that width.
                    top->_laid.x = top->neededWidth();
                    top->_laid.y = top->neededHeight(top->_laid.x);
                }
            }
            guarded([&] { top->placeInside(); });
        }
    }
    _placing = false;
}

// ---- drawing -----------------------------------------------------------------------------------------------------
/// Walks over the tree, lower widgets first. Branches with a canvas of their own wait for their turn.
class Painting {
public:
    Painting(Painter& painter) : _painter(painter) {}

    void drawRoot(Rect& rect) {
        // In the world the view already holds the root's own matrix, so draw, which would apply
        // its place once more, is passed over.
        if (rect.parts(); rect._canvas->space() == CanvasSpace::World) drawEntered(rect);
        else draw(rect);
        drawLater();
    }

private:
    struct Later {
        Rect* rect;
        int order;
        Painter::State state;
    };

    void draw(Rect& rect) {
        auto& transform = rect.transform();
        auto place = transform.localPosition();
        Painter::Group group;
        // Transforms have y up and the painter has y down, so the height is negated, and the turn
        // with it.
        group.place = {place.x, -place.y};
        if (auto scale = transform.localScale(); scale != vec3(1)) group.scale = scale;
        if (auto turn = transform.localRotation(); turn != quat(1, 0, 0, 0)) group.degrees = -transform.localEuler().z;
        (void)rect.parts();
        if (auto* opacity = rect._opacity; opacity && opacity->isEnabled())
            group.alpha = opacity->alpha(), group.grey = opacity->grey();
        // Nothing below could be seen either, so the whole branch is left out.
        if (group.alpha <= 0 || group.scale.x == 0 || group.scale.y == 0) return;
        if (rect._canvas && !rect._canvas->isEnabled()) return;

        _painter.enter(group);
        // The state is taken after enter, so the branch later appears with the place and opacity
        // it has here.
        if (rect._above && rect._canvas && rect._canvas->order() != 0)
            _later.push_back({&rect, rect._canvas->order(), _painter.state()});
        else drawEntered(rect);
        _painter.leave();
    }

    void drawLater() {
        // Equal orders keep the order of the tree. Even a negative order comes after the root's
        // other content.
        stableSort(_later, [](auto& a, auto& b) { return a.order < b.order; });
        // Drawing may add deeper canvases to _later and move its memory, hence the index and the
        // copy.
        for (std::size_t i = 0; i < _later.size(); ++i) {
            auto later = _later[i];
            _painter.enter(later.state);
            drawEntered(*later.rect);
            _painter.leave();
        }
        _later.clear();
    }

    void drawEntered(Rect& rect) {
        auto size = rect._laid, pivot = rect.pivot();
        // The box as seen from the pivot, y down: 100 by 40 with the pivot at {0.5, 1} starts at
        // {-50, 0}, with {0.5, 0} at {-50, -40}.
        Area box{-pivot.x * size.x, (pivot.y - 1) * size.y, size.x, size.y};
        // Shadows and badges reach a little beyond their card.
        if (rect._above && rect._above->_hidesOutside && _painter.isOutside(box.grown(64))) return;
        auto& parts = rect.parts();
        bool hides = false;
        Area shown = box;
        for (auto& part : parts) {
            if (!part.drawn) continue;
            if (part.component->isActive()) part.drawn->draw(_painter, box);
            // Asked of inactive parts too: they draw nothing but still clip.
            if (!part.drawn->hidesOutside()) continue;    // a list that is held still is no larger
            hides = true;
            if (auto* list = dynamic_cast<ScrollView*>(part.drawn)) shown = list->shownPart(box);
        }
        if (hides) _painter.clip(shown);
        for (auto* child : rect.inside()) {
            // The test further up reads this flag from the parent. So it is the grandchildren of a
            // hiding widget, such as rows in the content of a list, that are skipped when out of
            // view.
            child->_hidesOutside = hides;
            draw(*child);
        }
        if (hides) _painter.unclip();
        // After unclip, so this lies over the children and is not cut.
        for (auto& part : parts)
            if (part.drawn && part.component->isActive()) part.drawn->drawAbove(_painter, box);
    }

    Painter& _painter;
    std::vector<Later> _later;
};

glm::mat4 Interface::viewOf(const Rect& rect) { return Camera::main()->view() * rect.transform().matrix(); }

void Interface::drawInWorld(Canvas& canvas) {
    auto view = viewOf(*canvas.find<Rect>());
    // Projects the origin and one unit along each axis, to learn how many pixels a unit covers.
    auto middle = view * vec4(0, 0, 0, 1), across = view * vec4(1, 0, 0, 1), up = view * vec4(0, 1, 0, 1);
    if (std::min({middle.w, across.w, up.w}) <= 0) return;    // behind the camera
    auto pixels = [&](vec4 to) {
        // The screen spans 2 in these coordinates, hence the half: 0.01 across a width of 1920 is
        // 9.6 pixels.
        return glm::length((vec2(to) / to.w - vec2(middle) / middle.w) * vec2(_screen.size) / 2.f);
    };
    // Letters come in few sizes, or a camera that moves would draw them all anew in every frame.
    float detail = std::exp2(std::ceil(std::log2(std::max({pixels(across), pixels(up), 1e-4f})) * 4) / 4);
    // The matrix divides by detail again, so rounding changes the sharpness and not the size: 100
    // pixels a unit become about 108. The minus turns y over.
    auto flat = view * glm::mat4(1 / detail, 0, 0, 0, 0, -1 / detail, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1);
    _painter->begin(_screen.size, detail, &flat);
    _painter->setInk(Theme::current().color("text"));
    _painting->drawRoot(*canvas.find<Rect>());
    _drawCalls += _painter->end();
}

void Interface::draw() {
    auto* device = _application.find<graphics::Device>();
    if (!device || !device->isWatched) return;
    // A painter whose context is gone is replaced, and Painting with it, since that holds a
    // reference to the painter.
    if (!_painter || !_painter->isBound()) {
        _painter = std::make_unique<Painter>();
        _painting = std::make_shared<Painting>(*_painter);
    }
    device->begin();
    auto& all = roots();
    // What finds no room among the letters and pictures makes them all begin anew, once.
    for (int tries = 0; tries < 2; ++tries) {
        // Starts from 0 on each try, or a repeated one would count twice.
        _drawCalls = 0;
        for (auto* canvas : all)
            if (canvas->space() == CanvasSpace::World && Camera::main()) drawInWorld(*canvas);
        _painter->begin(_screen.size, _unit);
        _painter->setInk(Theme::current().color("text"));
        // Overlay roots lie around {0, 0}, so the origin moves to the middle of the screen.
        _painter->enter({size() / 2.f});
        for (auto* canvas : all)
            if (canvas->space() == CanvasSpace::Overlay) _painting->drawRoot(*canvas->find<Rect>());
        _painter->leave();
        if (!_painter->isIncomplete() || tries == 1) break;    // what is forgotten now couldn't be drawn
        _painter->forgetPictures();
    }
    _overlayDrawCalls = _painter->end();
    _drawCalls += _overlayDrawCalls;
}

// ---- hits --------------------------------------------------------------------------------------------------------
/// Looks for the topmost widget under a pixel: the walk of the drawing, backwards.
class Hitting {
public:
    Hitting(vec2 pixel, bool beside) : _pixel(pixel), _beside(beside) {}

    Rect* search(Rect& rect, bool isOwnTurn = false) {
        auto& parts = rect.parts();
        // Such a canvas is searched by hit on its own turn. Found here as well, it would lose its
        // place above its neighbours.
        if (!isOwnTurn && rect._above && rect._canvas && rect._canvas->order() != 0) return nullptr;
        if (rect._opacity && rect._opacity->isEnabled() && !rect._opacity->takesPointer()) return nullptr;
        if (rect._canvas && !rect._canvas->isEnabled()) return nullptr;
        bool hides = false;
        float reach = -1;
        for (auto& part : parts) {
            if (!part.drawn) continue;
            hides |= part.drawn->hidesOutside();
            // In the wider search a reach of 0 becomes slightly negative and finds nothing, so
            // only widgets that reach beyond their box take part. Left at -1, no part takes the
            // pointer.
            if (part.component->isActive() && part.drawn->takesPointer())
                reach = std::max(reach, _beside ? part.drawn->reach() - 1e-3f : 0);
        }
        // What is clipped away in drawing can't be hit either, children included.
        if (hides && !rect.isUnder(_pixel)) return nullptr;
        // Children are drawn over their parent, the last on top, so they are asked first and from
        // the end.
        auto& inside = rect.inside();
        for (auto child = inside.rbegin(); child != inside.rend(); ++child)
            if (auto* hit = search(**child)) return hit;
        if (reach < 0) return nullptr;
        auto local = rect.fromScreen(_pixel);
        // The local point has y up and the box y down.
        return rect.box().grown(reach).contains({local.x, -local.y}) ? &rect : nullptr;
    }

private:
    vec2 _pixel;
    bool _beside;    // only what a finger nearly meets
};

Rect* Interface::hit(vec2 pixel, const Canvas* only) {
    // Pointers run before the layout of the frame, so pending changes are settled first.
    layOut();
    auto& all = roots();
    auto isBelow = [](auto* a, auto* b) { return a->order() < b->order(); };
    _nested.clear();
    for (auto* canvas : _canvases)
        if (canvas->order() != 0 && canvas->find<Rect>()->above())
            _nested.insert(std::ranges::upper_bound(_nested, canvas, isBelow), canvas);

    auto search = [&](bool beside) -> Rect* {
        Hitting hitting(pixel, beside);
        for (auto root = all.rbegin(); root != all.rend(); ++root) {
            if (only && *root != only) continue;
            // For each root from the top, its nested canvases come first, highest order leading,
            // and then the root: drawRoot the other way round.
            for (auto canvas = _nested.rbegin(); canvas != _nested.rend(); ++canvas)
                if ((*canvas)->object().isBelow((*root)->object()))
                    if (auto* hit = hitting.search(*(*canvas)->find<Rect>(), true)) return hit;
            if (auto* hit = hitting.search(*(*root)->find<Rect>())) return hit;
        }
        return nullptr;
    };
    // A finger that just misses a button means it, unless something else lies there than what holds the button.
    auto* exact = search(false);
    if (exact && exact->object().findAbove<PointerClickHandler>()) return exact;
    auto* beside = search(true);
    // On a card just beside its own button, the button wins. If the finger is on another card,
    // that one keeps the press.
    return beside && (!exact || beside->object().isBelow(exact->object())) ? beside : exact;
}

bool Interface::isPointerOver(int pointer) { return _pointers->isOverWidget(pointer); }
bool Interface::isPressOnWidget(int pointer) { return _pointers->isPressOnWidget(pointer); }

}
