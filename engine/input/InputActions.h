#pragma once

#include "engine/base/InputEvents.h"
#include "engine/scene/Library.h"

namespace tindlewick {

/// Button: pressed and released. Value: goes on while it is not at rest. PassThrough: every change counts.
ENUM(InputActionType, std::int32_t, Value = 0, Button, PassThrough)

struct InputBinding {
    std::string path;    ///< "<Mouse>/leftButton"; of a composite its kind
    std::string name;    ///< of a composite's part its direction
    std::string processors, interactions, groups;
    bool isComposite = false, isPartOfComposite = false;
    FIELDS(path, name, processors, interactions, groups, isComposite, isPartOfComposite)
};
struct InputActionData {
    InputActionType type = InputActionType::Value;
    std::string control, processors, interactions;
    bool initialStateCheck = false;
    std::vector<InputBinding> bindings;
    FIELDS(type, control, processors, interactions, initialStateCheck, bindings)
};
struct InputControlScheme {
    std::string name;
    std::vector<std::string> devices;
    FIELDS(name, devices)
};

/// What players can do, and with what, as data: maps of named actions with their bindings.
class InputActionAsset : public DataAsset {
public:
    const std::string& name() const { return _name; }
    const Map<std::string, Map<std::string, InputActionData>>& maps() const { return _maps; }
    const std::vector<InputControlScheme>& controlSchemes() const { return _controlSchemes; }

private:
    std::string _name;
    Map<std::string, Map<std::string, InputActionData>> _maps;
    std::vector<InputControlScheme> _controlSchemes;
    FIELDS(_name, _maps, _controlSchemes)
};

/// One finger on the glass, in pixels. Delta: since the frame before.
struct Touch {
    enum class Phase : std::uint8_t { None, Began, Moved, Stationary, Ended, Canceled };
    int fingerId = -1;
    Phase phase = Phase::None;
    vec2 position{0}, delta{0}, startPosition{0};
    bool isInProgress() const { return phase == Phase::Began || phase == Phase::Moved || phase == Phase::Stationary; }
};

/// The devices as they are now: mouse, keyboard and fingers, from the events of the frame.
class InputDevices {
public:
    vec2 mousePosition{-1}, mouseDelta{0}, scroll{0};    ///< the last two: of this frame
    vec2 pointerPosition{-1};                            ///< of whatever pointed last
    bool isPressed(int key) const { return std::ranges::find(_keys, key) != _keys.end(); }
    bool isButtonPressed(int button) const { return std::ranges::find(_buttons, button) != _buttons.end(); }
    const std::vector<Touch>& touches() const { return _touches; }    ///< in the order in which they came down
    Touch touch(std::size_t index) const { return index < _touches.size() ? _touches[index] : Touch(); }

    void beginFrame();
    void apply(const InputEvent& event);

private:
    std::vector<int> _keys, _buttons;
    std::vector<Touch> _touches;
};

class InputAction;

/// What an action tells its hearers.
struct InputContext {
    double duration = 0;    ///< seconds since it started
    bool isPressed = false;
};

/// Hears everything that the actions of a map do.
class InputListener {
public:
    enum class Phase { Started, Performed, Canceled };
    virtual ~InputListener() = default;
    virtual void OnAction(const InputAction& action, Phase phase, InputContext context) = 0;
};

/// One thing that the player can do. It is told when it starts, when it is done and when it ends; while it is off it
/// tells nothing and its value is at rest.
class InputAction {
public:
    InputAction(std::string name, const InputActionData& data);
    const std::string& name() const { return _name; }
    void Enable() { _enabled = true; }
    void Disable();
    void setEnabled(bool enabled) { enabled ? Enable() : Disable(); }
    bool isEnabled() const { return _enabled; }
    void setBindingMask(std::string_view group);    ///< see InputActionSet

    vec2 value2() const;
    float value() const;
    Touch touch() const;

    Event<InputContext> started, performed, canceled;

private:
    friend class Input;
    struct Control {
        enum Kind {
            None,
            MousePosition,
            MouseDelta,
            Scroll,
            ScrollY,
            Button,
            Key,
            AnyTouch,
            FirstTouch,
            TouchPosition,
            TouchState,
            Pointer
        } kind = None;
        int code = 0;
    };
    struct Bound {
        Control control;
        vec2 direction{1, 0};    // of a composite's part
        std::string processors;
    };
    enum class Interaction { None, PressOnRelease, Hold, MultiTap };
    static Control controlOf(const std::string& path);
    static vec2 process(const std::string& processors, vec2 value);
    static vec2 read(const Control& control);
    void hear(const InputEvent& event, double time);
    void change(bool pressed, double time);
    void wait(double time);    // for interactions that end by themselves
    void cancel(double time);

    const std::string _name;
    const InputActionData _data;
    std::string _compositeProcessors;
    Interaction _interaction = Interaction::None;
    float _duration = 0.4f;
    std::vector<Bound> _bound;
    bool _enabled = false, _pressed = false, _held = false;
    double _since = 0, _lastTap = -1;
};

/// A working copy of an asset's actions, all off at first. It hears the devices as long as it lives.
class InputActionSet : public Object {
public:
    explicit InputActionSet(const InputActionAsset& asset);
    InputAction& FindAction(std::string_view path) const;    ///< "Camera/Pan"; throws when there is none
    void Enable();
    void Disable();
    std::span<const std::unique_ptr<InputAction>> actions() const { return _actions; }

    const InputControlScheme& scheme(std::string_view name) const;    ///< "Keyboard&Mouse"; throws when there is none
    /// From now on only the bindings of this group count, such as those of a scheme, and those of no group. "": all.
    void setBindingMask(std::string_view group);

    /// Tells it what the actions of a map do. None, or one that is told already, changes nothing.
    void AddCallbacks(std::string_view map, InputListener* listener);
    void RemoveCallbacks(std::string_view map, InputListener* listener);
    void SetCallbacks(std::string_view map, InputListener* listener);    ///< it alone; none: nobody

private:
    struct Hearing {
        std::string map;
        Ref<Object> listener;
        std::vector<std::function<void()>> undo;
    };
    std::string _name;
    std::vector<InputControlScheme> _schemes;
    std::vector<std::unique_ptr<InputAction>> _actions;
    std::vector<Hearing> _hearings;
};

const InputDevices& inputDevices();

}
