#pragma once

#include "engine/base/Counted.h"
#include "engine/base/Current.h"
#include "engine/base/ObjectInfo.h"

#include <cstring>

namespace tindlewick {

/// What a template bound to an event: an operation of some component, with a constant or the event's own arguments.
struct Binding {
    Handle target;
    const Operation* operation = nullptr;
    std::shared_ptr<void> constant;    // shared by all copies, never written
};
struct AuthoredEvent {
    std::vector<Binding> bindings;
    void raise(void* const* arguments) const;
};

class EventHandler {
public:
    virtual ~EventHandler() = default;
    virtual bool is(const void* /*object*/, const void* /*method*/, std::size_t) const { return false; }
    Life life;    // its owner's
    Application* home = currentApplication;
};

/// The handlers of one event. The list is copied when it changes during a raise, never for the raise.
class EventHandlers {
public:
    struct List {
        std::vector<std::shared_ptr<EventHandler>> all;
        int count = 0;    // of the raises that go over it, and this
    };
    Counted<List> list{new List};

    void push(std::shared_ptr<EventHandler> handler);
    void remove(const EventHandler* handler);
    void remove(const void* object, const void* method, std::size_t size);

private:
    std::vector<std::shared_ptr<EventHandler>>& own();
};

/// Handlers run at once, in the order added, over the list as it was when the raise began. A subscription ends with
/// its object: nobody needs to unsubscribe for that.
///
///     match.OnTurnChanged.add(this, &Hud::HandleTurn);
///     match.OnTurnChanged.add(this, [this](int turn) { … });
template <class... A> class Event {
    struct Handler : EventHandler {
        virtual void call(const A&... a) = 0;
    };

public:
    using Undo = std::function<void()>;

    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    /// An exact signature picks the right one of several overloads …
    template <class T> Undo add(T* object, void (std::type_identity_t<T>::*method)(A...)) {
        return addMethod(object, method);
    }
    /// … and any other operation that can take the arguments will do, flows too.
    template <class T, class M>
        requires std::is_member_function_pointer_v<M>
    Undo add(T* object, M method) {
        return addMethod(object, method);
    }
    template <class F>
        requires std::invocable<F&, const A&...>
    Undo add(Object* owner, F function) {
        struct Call : Handler {
            F function;
            explicit Call(F f) : function(std::move(f)) {}
            void call(const A&... a) override { (void)function(a...); }
        };
        return push(owner, std::make_shared<Call>(std::move(function)));
    }
    /// Takes away one occurrence; removing what is not there does nothing.
    template <class T> void remove(T* object, void (std::type_identity_t<T>::*method)(A...)) {
        if (_handlers) _handlers->remove(object, &method, sizeof method);
    }
    template <class T, class M>
        requires std::is_member_function_pointer_v<M>
    void remove(T* object, M method) {
        if (_handlers) _handlers->remove(object, &method, sizeof method);
    }
    void clear() { _handlers = nullptr; }
    std::size_t size() const { return _handlers ? _handlers->list->all.size() : 0; }

    void operator()(A... a) const {
        // Nothing of *this is touched after the first handler.
        auto handlers = _handlers ? _handlers->list : Counted<EventHandlers::List>();
        if (!_authored.bindings.empty()) {
            void* own[] = {const_cast<void*>(static_cast<const void*>(&a))..., nullptr};
            _authored.raise(own);
        }
        if (!handlers) return;
        Entered here(currentApplication);    // comes back to it, wherever the handlers are at home
        for (auto& handler : handlers->all) {
            if (!handler->life) continue;
            currentApplication = handler->home;
            static_cast<Handler&>(*handler).call(a...);
        }
    }

private:
    template <class T, class M> Undo addMethod(T* object, M method) {
        struct Call : Handler {
            T* object;
            M method;
            Call(T* o, M m) : object(o), method(m) {}
            void call(const A&... a) override { (void)(object->*method)(a...); }
            bool is(const void* o, const void* m, std::size_t size) const override {
                return o == object && size == sizeof method && !std::memcmp(m, &method, size);
            }
        };
        return push(object, std::make_shared<Call>(object, method));
    }
    Undo push(Object* owner, std::shared_ptr<Handler> handler) {
        handler->life = Life(*owner);
        if (!_handlers) _handlers = std::make_shared<EventHandlers>();
        _handlers->push(handler);
        return [handlers = std::weak_ptr(_handlers), handler = handler.get()] {
            if (auto all = handlers.lock()) all->remove(handler);
        };
    }

    AuthoredEvent _authored;    // first member: the loader and the copier know the event by it
    std::shared_ptr<EventHandlers> _handlers;
};

struct EventOps {
    const Type* const* parameters;
    std::uint32_t count;
};
template <class... A> struct Describe<Event<A...>> {
    static constexpr EventOps ops{typesOf<std::remove_cvref_t<A>...>.data(), sizeof...(A)};
    static constexpr Type type() {
        Type t{.kind = Kind::Event, .size = sizeof(Event<A...>)};
        t.ops = &ops;
        return t;
    }
};

}
