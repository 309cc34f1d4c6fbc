/*
 * Turns window events into the state of the devices and into the started, performed and canceled
 * events of actions. Once a frame Input resets what counts per frame, then lets each event change
 * the devices before the enabled actions hear it, and at the end gives held presses a chance to
 * ripen. An action can be polled, which reads the same devices, or listened to. An InputActionSet
 * builds its actions from an asset, enrols itself with Input and ties listeners to the actions of
 * one map.
 */
#include "engine/input/InputActions.h"

namespace tindlewick {

DATA_ASSET(InputActionAsset, DataAsset)

// ---- devices --------------------------------------------------------------------------------------------------------
void InputDevices::beginFrame() {
    // Movement is summed over a frame, so it starts at zero; positions and pressed keys carry
    // over.
    mouseDelta = scroll = vec2(0);
    // A touch that has ended stays in the list until the next frame begins, so its last phase can
    // still be read.
    std::erase_if(_touches, [](auto& touch) { return !touch.isInProgress(); });
    for (auto& touch : _touches) touch.phase = Touch::Phase::Stationary, touch.delta = vec2(0);
}

void InputDevices::apply(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    auto press = [](std::vector<int>& list, int code, bool down) {
        // Removed first in either case, so a repeated press does not list the code twice.
        std::erase(list, code);
        if (down) list.push_back(code);
    };
    if (event.kind == Kind::Wheel) scroll += event.delta;
    if (event.kind == Kind::KeyDown || event.kind == Kind::KeyUp) press(_keys, event.key, event.kind == Kind::KeyDown);
    // Relies on the order of the enum: the pointer kinds come first and PointerCancel is the last
    // of them.
    if (event.kind > Kind::PointerCancel) return;

    if (event.kind != Kind::PointerCancel) pointerPosition = event.position;
    // Pointer numbers up to this one belong to the mouse and serve as the codes of its buttons;
    // higher ones are fingers.
    if (event.pointer <= InputEvent::mouse) {
        if (event.kind == Kind::PointerMove) mouseDelta += event.delta;
        else press(_buttons, event.pointer, event.kind == Kind::PointerDown);
        if (event.kind != Kind::PointerCancel) mousePosition = event.position;
        return;
    }
    auto touch = std::ranges::find(_touches, event.pointer, &Touch::fingerId);
    if (event.kind == Kind::PointerDown) {
        // A finger that goes down again under a number still listed replaces the old touch.
        if (touch != _touches.end()) _touches.erase(touch);
        _touches.push_back({event.pointer, Touch::Phase::Began, event.position, vec2(0), event.position});
    } else if (touch != _touches.end()) {
        // Added up before the position is overwritten: moves from 10 to 13 and on to 17 in one
        // frame give 7.
        touch->delta += event.position - touch->position;
        touch->position = event.position;
        if (event.kind == Kind::PointerUp) touch->phase = Touch::Phase::Ended;
        else if (event.kind == Kind::PointerCancel) touch->phase = Touch::Phase::Canceled;
        else touch->phase = Touch::Phase::Moved;
    }
}

/// Hands the events of a frame to the devices and to all actions that are on, one by one.
class Input {
public:
    explicit Input(Application& application) : _events(application.get<InputEvents>()) {
        // The pass keeps the address of this object, so Input must not be moved and has to live as
        // long as the pass.
        application.addPass(Moment::Input, [this, &application] { step(application.clock().steadySeconds()); });
    }
    void add(InputActionSet& set) { _sets.push_back(&set); }
    InputDevices devices;

private:
    template <class F> void each(F call) {
        // Counts by index because a listener may create a set, and adding it would invalidate
        // iterators. The Pin holds the set while its actions are called.
        for (std::size_t i = 0; i < _sets.size(); ++i)
            if (Pin<InputActionSet> set(_sets[i].get()); set)
                for (auto& action : set->actions())
                    if (action->isEnabled()) guarded([&] { call(*action); });
    }
    void step(double time) {
        std::erase_if(_sets, [](auto& set) { return !set; });
        devices.beginFrame();
        for (auto& event : _events.all()) {
            // The devices come first: listeners that poll a value see it as of this event, and
            // hear() looks up the fingers there.
            devices.apply(event);
            each([&](InputAction& action) { action.hear(event, time); });
        }
        // Runs after all events, so a press released within this frame no longer counts as held.
        // One time serves the whole step; a press and release in the same frame last 0 seconds.
        each([&](InputAction& action) { action.wait(time); });
    }
    InputEvents& _events;
    std::vector<Ref<InputActionSet>> _sets;
};

const InputDevices& inputDevices() { return Application::current().get<Input>().devices; }

// ---- bindings -------------------------------------------------------------------------------------------------------
InputAction::Control InputAction::controlOf(const std::string& path) {
    using Kind = Control::Kind;
    // The number is compared with event.pointer for buttons and with event.key for keys; for
    // TouchState it is the index of the touch. Paths must match exactly, case included, hence both
    // spellings of press.
    static const std::map<std::string, Control, std::less<>> controls{
        {"<Mouse>/position", {Kind::Pointer}},
        {"<Mouse>/delta", {Kind::MouseDelta}},
        {"<Mouse>/scroll", {Kind::Scroll}},
        {"<Mouse>/scroll/y", {Kind::ScrollY}},
        {"<Mouse>/leftButton", {Kind::Button, -1}},
        {"<Mouse>/middleButton", {Kind::Button, -2}},
        {"<Mouse>/rightButton", {Kind::Button, -3}},
        {"<Touchscreen>/press", {Kind::FirstTouch}},
        {"<Touchscreen>/touch0/tap", {Kind::FirstTouch}},
        {"<Touchscreen>/position", {Kind::TouchPosition}},
        {"<Touchscreen>/touch0", {Kind::TouchState, 0}},
        {"<Touchscreen>/touch1", {Kind::TouchState, 1}},
        {"<Touchscreen>/touch*/press", {Kind::AnyTouch}},
        {"<Touchscreen>/touch*/Press", {Kind::AnyTouch}},
        {"<Touchscreen>/touch*/position", {Kind::Pointer}},
        // Keys by their place on the keyboard, as the window numbers them.
        {"<Keyboard>/a", {Kind::Key, 4}},
        {"<Keyboard>/d", {Kind::Key, 7}},
        {"<Keyboard>/e", {Kind::Key, 8}},
        {"<Keyboard>/q", {Kind::Key, 20}},
        {"<Keyboard>/s", {Kind::Key, 22}},
        {"<Keyboard>/w", {Kind::Key, 26}},
        {"<Keyboard>/enter", {Kind::Key, 40}},
        {"<Keyboard>/escape", {Kind::Key, 41}},
        {"<Keyboard>/tab", {Kind::Key, 43}},
        {"<Keyboard>/rightArrow", {Kind::Key, 79}},
        {"<Keyboard>/leftArrow", {Kind::Key, 80}},
        {"<Keyboard>/downArrow", {Kind::Key, 81}},
        {"<Keyboard>/upArrow", {Kind::Key, 82}},
        {"<Keyboard>/numpadEnter", {Kind::Key, 88}},
        {"<Keyboard>/leftShift", {Kind::Key, 225}}};
    auto found = controls.find(path);
    return found == controls.end() ? Control() : found->second;    // a device that no player of ours has yet
}

// "Clamp(min=-1,max=1)", "NormalizeVector2", "Invert"
vec2 InputAction::process(const std::string& processors, vec2 value) {
    // Reads the number right after a name such as "min=" and stops at the first character that
    // does not belong to it, here the comma.
    auto parameter = [&](std::string_view name, float otherwise) {
        auto at = processors.find(name);
        return at == processors.npos ? otherwise : std::strtof(processors.c_str() + at + name.size(), nullptr);
    };
    // A limit that is not given is infinite. The steps run in this fixed order, whatever their
    // order in the text: clamp, normalize, invert.
    if (processors.find("Clamp") != processors.npos)
        value = glm::clamp(value, parameter("min=", -INFINITY), parameter("max=", INFINITY));
    // Zero has no direction and normalizing it would divide by zero, so it stays as it is.
    if (processors.find("Normalize") != processors.npos && value != vec2(0)) value = glm::normalize(value);
    if (processors.find("Invert") != processors.npos) value = -value;
    return value;
}

// Every control gives a vec2; buttons, keys and touches put 1 or 0 into x.
vec2 InputAction::read(const Control& control) {
    auto& devices = inputDevices();
    auto first = devices.touch(0);
    switch (control.kind) {
    case Control::Pointer: return devices.pointerPosition;
    case Control::MousePosition: return devices.mousePosition;
    case Control::MouseDelta: return devices.mouseDelta;
    case Control::Scroll: return devices.scroll;
    // Moved into x, because value() returns just that part.
    case Control::ScrollY: return {devices.scroll.y, 0};
    case Control::Button: return {devices.isButtonPressed(control.code), 0};
    case Control::Key: return {devices.isPressed(control.code), 0};
    case Control::AnyTouch:
    case Control::FirstTouch: return {first.isInProgress(), 0};
    case Control::TouchPosition: return first.position;
    case Control::TouchState: return devices.touch(std::size_t(control.code)).position;
    case Control::None: break;
    }
    return vec2(0);
}

InputAction::InputAction(std::string name, const InputActionData& data) : _name(std::move(name)), _data(data) {
    setBindingMask("");
}

// Groups are a list: "Touch;Gamepad".
static bool isIn(std::string_view groups, std::string_view group) {
    // An empty mask takes every binding, and a binding without groups fits every mask. Otherwise a
    // whole name must match: "Game" is not in "Touch;Gamepad".
    if (group.empty() || groups.empty()) return true;
    for (auto one : std::views::split(groups, ';'))
        if (std::string_view(one.begin(), one.end()) == group) return true;
    return false;
}

// Chooses the bindings of one control scheme and works out anew how a press is interpreted.
void InputAction::setBindingMask(std::string_view group) {
    _bound.clear();
    _interaction = Interaction::None;
    // The action's own interactions come first; failing those, the first chosen binding that has
    // some decides for the whole action.
    auto interactions = _data.interactions;
    for (auto& binding : _data.bindings) {
        if (!isIn(binding.groups, group)) continue;
        // The head of a composite is no control itself; it only brings the processors for the sum
        // of its parts.
        if (binding.isComposite) {
            _compositeProcessors = binding.processors;
            continue;
        }
        Bound bound{controlOf(binding.path), {1, 0}, binding.processors};
        if (binding.isPartOfComposite)
            bound.direction = binding.name == "up"     ? vec2(0, 1)
                              : binding.name == "down" ? vec2(0, -1)
                              : binding.name == "left" ? vec2(-1, 0)
                                                       : vec2(1, 0);
        _bound.push_back(bound);
        if (interactions.empty()) interactions = binding.interactions;
    }
    if (interactions.starts_with("Press")) _interaction = Interaction::PressOnRelease;
    if (interactions.starts_with("Hold")) _interaction = Interaction::Hold;
    if (interactions.starts_with("MultiTap")) _interaction = Interaction::MultiTap;
    // The 9 skips "duration=", so "Hold(duration=0.4)" gives 0.4. Without it the earlier duration
    // stays.
    if (auto at = interactions.find("duration="); at != interactions.npos)
        _duration = std::strtof(interactions.c_str() + at + 9, nullptr);
}

// Adds up all chosen bindings: with up and right held, (0, 1) and (1, 0) make (1, 1), which a
// normalizing composite turns into about (0.71, 0.71).
vec2 InputAction::value2() const {
    if (!_enabled) return vec2(0);
    vec2 sum(0);
    for (auto& bound : _bound) {
        auto value = process(bound.processors, read(bound.control));
        // A held key reads (1, 0), so its x switches the direction on or off.
        if (bound.control.kind == Control::Key && _compositeProcessors.size()) value = bound.direction * value.x;
        // Positions make no sense as a sum, so the first pointer is the answer and the processors
        // of the action are passed over.
        if (bound.control.kind == Control::Pointer) return value;
        sum += value;
    }
    return process(_data.processors, process(_compositeProcessors, sum));
}
float InputAction::value() const { return value2().x; }

Touch InputAction::touch() const {
    for (auto& bound : _bound)
        if (_enabled && bound.control.kind == Control::TouchState)
            return inputDevices().touch(std::size_t(bound.control.code));
    return {};
}

// ---- interactions ---------------------------------------------------------------------------------------------------
void InputAction::hear(const InputEvent& event, double time) {
    using Kind = InputEvent::Kind;
    // Keys, buttons and presses of touches return after the first binding that takes the event, so
    // a control bound twice does not count twice.
    for (auto& bound : _bound) {
        bool isFirst = event.pointer == inputDevices().touch(0).fingerId;
        switch (bound.control.kind) {
        case Control::Pointer:
            // Performs on each such pointer event, with no notion of pressed or released.
            if (event.kind <= Kind::PointerUp) performed({0, false});
            continue;
        case Control::Key:
            // Repeats of a held key are left out, so they do not look like new presses.
            if (event.key != bound.control.code || event.isRepeat) continue;
            if (event.kind == Kind::KeyDown || event.kind == Kind::KeyUp)
                return change(event.kind == Kind::KeyDown, time);
            continue;
        case Control::Button:
            if (event.kind > Kind::PointerCancel || event.pointer != bound.control.code) continue;
            break;
        case Control::AnyTouch:
            if (event.kind > Kind::PointerCancel || event.pointer < 0) continue;
            break;
        case Control::FirstTouch:
            // The lifting finger is still found as the first one, since ended touches stay listed
            // until the next frame.
            if (event.kind > Kind::PointerCancel || event.pointer < 0 || !isFirst) continue;
            break;
        case Control::TouchState:
            if (event.kind > Kind::PointerCancel || event.pointer < 0
                || event.pointer != inputDevices().touch(std::size_t(bound.control.code)).fingerId)
                continue;
            // Goes past change(): the end of the touch cancels, any other pointer event of that
            // finger performs, and started is not raised.
            if (event.kind == Kind::PointerUp || event.kind == Kind::PointerCancel) canceled({time - _since, false});
            else performed({time - _since, true});
            continue;
        default: continue;
        }
        if (event.kind == Kind::PointerDown) return change(true, time);
        if (event.kind == Kind::PointerUp) return change(false, time);
        if (event.kind == Kind::PointerCancel) return cancel(time);
    }
}

void InputAction::change(bool pressed, double time) {
    // Only a real change counts. With two keys bound, the second press adds nothing while the
    // first is down.
    if (std::exchange(_pressed, pressed) == pressed) return;
    if (pressed) {
        _since = time;
        _held = false;
        started({0, true});
    }
    InputContext context{time - _since, pressed};
    switch (_interaction) {
    case Interaction::None:
        // Performs on pressing; a PassThrough action does so on release as well.
        if (pressed || _data.type == InputActionType::PassThrough) performed(context);
        break;
    case Interaction::PressOnRelease:
        if (!pressed) performed(context);
        break;
    case Interaction::MultiTap: {
        // Seconds. Down at 0, up at 0.1, down at 0.3, up at 0.4: both taps are short enough and
        // the pause is 0.2, so it performs on the second release.
        constexpr double tap = 0.25, pause = 0.35;
        if (pressed) break;
        // A lastTap of -1 means that no tap is waiting. Too long a press clears it, and so does a
        // finished pair, so a third tap begins a new one.
        if (context.duration > tap) _lastTap = -1;
        else if (_lastTap >= 0 && _since - _lastTap <= pause) {
            _lastTap = -1;
            performed(context);
        } else _lastTap = time;
        break;
    }
    // Left to wait(), since time passes without events.
    case Interaction::Hold: break;
    }
    // Each release ends with canceled, even right after performed.
    if (!pressed) canceled(context);
}

void InputAction::wait(double time) {
    // The small allowance keeps rounding from delaying a hold by a frame. With a duration of 0.4
    // nothing happens at 0.39, and at 0.41 it performs, once per press thanks to _held.
    if (_interaction != Interaction::Hold || !_pressed || _held || time - _since < double(_duration) - 1e-6) return;
    _held = true;
    performed({time - _since, true});
}

// Ends a press without counting it as a release, so nothing is performed, not even for
// PressOnRelease.
void InputAction::cancel(double time) {
    if (std::exchange(_pressed, false)) canceled({time - _since, false});
}

void InputAction::Disable() {
    if (!std::exchange(_enabled, false)) return;
    // Ends a press still held, so listeners get their canceled. The action is already off by then,
    // and polling it there gives zero.
    cancel(Application::current().clock().steadySeconds());
}

// ---- sets -----------------------------------------------------------------------------------------------------------
InputActionSet::InputActionSet(const InputActionAsset& asset) : _name(asset.name()), _schemes(asset.controlSchemes()) {
    // Actions are named map/name, the full path that FindAction() compares and the callbacks
    // search by map.
    for (auto& [map, actions] : asset.maps())
        for (auto& [name, data] : actions) _actions.push_back(std::make_unique<InputAction>(map + "/" + name, data));
    Application::current().get<Input>().add(*this);
}

// Takes the full path and throws if there is none, so the reference is always good while the set
// lives.
InputAction& InputActionSet::FindAction(std::string_view path) const {
    for (auto& action : _actions)
        if (action->name() == path) return *action;
    throw std::out_of_range(fmt::format("{} has no action '{}'", _name, path));
}
void InputActionSet::Enable() {
    for (auto& action : _actions) action->Enable();
}
void InputActionSet::Disable() {
    for (auto& action : _actions) action->Disable();
}

const InputControlScheme& InputActionSet::scheme(std::string_view name) const {
    auto found = std::ranges::find(_schemes, name, &InputControlScheme::name);
    if (found == _schemes.end()) throw std::out_of_range(fmt::format("{} has no scheme '{}'", _name, name));
    return *found;
}
void InputActionSet::setBindingMask(std::string_view group) {
    for (auto& action : _actions) action->setBindingMask(group);
}

void InputActionSet::AddCallbacks(std::string_view map, InputListener* listener) {
    // The events need an Object as owner; a listener that is none is passed over, and so is one
    // already joined to this map.
    auto* owner = dynamic_cast<Object*>(listener);
    auto isThis = [&](auto& hearing) { return hearing.map == map && hearing.listener == owner; };
    if (!owner || std::ranges::any_of(_hearings, isThis)) return;
    auto& hearing = _hearings.emplace_back(std::string(map), owner);
    for (auto& action : _actions) {
        // The slash keeps a map "UI" from taking in the actions of "UIMenu".
        if (!action->name().starts_with(hearing.map + "/")) continue;
        auto tell = [&](auto& event, InputListener::Phase phase) {
            // Each subscription returns its own undo, kept for RemoveCallbacks().
            hearing.undo.push_back(event.add(owner, [action = action.get(), listener, phase](InputContext context) {
                listener->OnAction(*action, phase, context);
            }));
        };
        tell(action->started, InputListener::Phase::Started);
        tell(action->performed, InputListener::Phase::Performed);
        tell(action->canceled, InputListener::Phase::Canceled);
    }
}
void InputActionSet::RemoveCallbacks(std::string_view map, InputListener* listener) {
    auto* owner = dynamic_cast<Object*>(listener);
    std::erase_if(_hearings, [&](auto& hearing) {
        // A null listener stands for all listeners of the map.
        if (hearing.map != map || (owner && hearing.listener != owner)) return false;
        // Must run before the entry goes, as nothing else remembers how to unsubscribe.
        for (auto& undo : hearing.undo) undo();
        return true;
    });
}
void InputActionSet::SetCallbacks(std::string_view map, InputListener* listener) {
    // Clears out everyone on this map, so the new listener is the only one; passing null just
    // removes them.
    RemoveCallbacks(map, nullptr);
    AddCallbacks(map, listener);
}

}
