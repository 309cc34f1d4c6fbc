#pragma once

#include "engine/base/InputEvents.h"
#include "engine/base/Screen.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Pointer.h"

namespace tindlewick {

class InputField;
class Painter;

/// All canvases of an application, and the three steps of the frame in which they take part: the pointer, the layout,
/// the drawing. The first widget brings it to life.
class Interface {
public:
    explicit Interface(Application& application);
    ~Interface();
    static Interface& current() { return Application::current().get<Interface>(); }

    float unit() const { return _unit; }    ///< pixels for a unit of the overlays
    vec2 size() const;                      ///< of the screen in units
    const Screen& screen() const { return _screen; }

    /// The topmost widget under a point that takes the pointer, on any canvas, or on one.
    Rect* hit(vec2 pixel, const Canvas* only = nullptr);
    /// Over a widget, not the world; or pressed on one and not let go. Right before the widgets hear of the frame's
    /// events too, so that the world can ask when a click reaches it.
    bool isPointerOver(int pointer = InputEvent::mouse);
    bool isPressOnWidget(int pointer = InputEvent::mouse);    ///< that goes on, wherever the pointer is now

    Event<Ref<SceneObject>> OnClick;    ///< what is just about to take a click

    /// The field that typing goes to.
    Ref<InputField> focus() const { return _focus; }
    void setFocus(InputField* field);

    void layOut();    ///< all that is stale; nothing when nothing is
    bool isStale() const { return !_stale.empty(); }
    void addStale(Rect& rect);
    void addCanvas(Canvas& canvas);
    void removeCanvas(Canvas& canvas);
    int drawCalls() const { return _drawCalls; }                  ///< of the last frame
    int overlayDrawCalls() const { return _overlayDrawCalls; }    ///< those without the canvases in the world
    std::size_t laidOut() const { return _laidOut; }              ///< rectangles placed since the start
    std::size_t bytes() const;                                    ///< of the device's memory

private:
    friend class Rect;
    friend class Pointers;
    void measureScreen();
    void runKeys();
    void keepFocusVisible();
    void draw();
    const std::vector<Canvas*>& roots();          // lowest first
    static glm::mat4 viewOf(const Rect& rect);    // from a widget in the world into the picture
    void drawInWorld(Canvas& canvas);

    Application& _application;
    std::unique_ptr<Painter> _painter;
    std::shared_ptr<class Painting> _painting;
    std::unique_ptr<class Pointers> _pointers;
    std::vector<Canvas*> _canvases, _roots, _nested;    // as they were switched on; as they lie; those within others
    std::vector<Ref<Rect>> _stale;
    Ref<InputField> _focus;
    Screen _screen;
    float _unit = 1;
    int _drawCalls = 0, _overlayDrawCalls = 0;
    std::size_t _laidOut = 0;
    bool _placing = false;
    const Object* _locale = nullptr;    // that the fonts are set for
};

}
