#pragma once

#include "engine/widgets/Rect.h"

#include <deque>

namespace tindlewick {
/// Lists of objects find an entry by what it is, not by what is in it.
template <class T> bool operator==(const Pin<T>& a, const Pin<T>& b) { return a.get() == b.get(); }
}
namespace tindlewick::kit {

/// What a pooled list shows one entry with. It is bound to one after the other.
template <class T> class PooledElement : public Component {
public:
    virtual const T& data() const = 0;
    virtual void setData(const T& data) = 0;    ///< and shows it
    vec2 scale{1};                              ///< that its list gives it
    Rect& rect() const { return *find<Rect>(); }
};

/// Copies of one template that a list hands out and takes back: who waited longest goes first.
template <class T> class Pool {
public:
    Pool(const SceneObject& source, SceneObject& parentObject, int poolCapacity)
        : _template(&source),
          _parentObject(&parentObject),
          _poolRoot(newObject(fmt::format("[{}] Pool", typeName<T>()), &parentObject)) {
        for (int i = 0; i < poolCapacity; ++i) Return(*Instantiate<T>(source, _poolRoot.get()));
    }
    ~Pool() {
        if (_poolRoot) Destroy(_poolRoot.get());    // with all that is idle
    }
    Pool(const Pool&) = delete;

    T& GetNext() {
        while (!_itemQueue.empty()) {
            auto next = _itemQueue.front();
            _itemQueue.pop_front();
            if (!next) continue;
            next->object().setParent(_parentObject.get());
            next->object().setActive(true);
            return *next;
        }
        return *Instantiate<T>(*_template, _parentObject.get());
    }
    void Return(T& item) {
        item.object().setActive(false);
        if (_poolRoot) item.object().setParent(_poolRoot.get());
        _itemQueue.push_back(&item);
    }

private:
    const SceneObject* _template;    // it stays in the library
    Ref<SceneObject> _parentObject, _poolRoot;
    std::deque<Ref<T>> _itemQueue;
};

/// Idle widgets of one kind for all lists of a scene: the one released last goes first, and only so many are kept. Its
/// object is inactive, and so is what lies in it. A widget that is still lent when its list ends goes with the list.
template <class T> class GlobalPool : public Component {
public:
    T& Get() {
        while (!_idle.empty()) {
            auto next = _idle.back();
            _idle.pop_back();
            if (!next) continue;
            next->object().setActive(true);
            return *next;
        }
        return *Instantiate<T>(*_template, &object());
    }
    void Release(T& item) {
        if (std::ranges::find(_idle, Ref(&item)) != _idle.end()) return;
        ActionOnRelease(item);
        if (int(_idle.size()) < _maxCapacity) _idle.push_back(&item);
        else Destroy(&item.object());
    }
    bool makes(const SceneObject& source) const { return &source == _template.get(); }
    void Clear() {
        for (auto& idle : std::exchange(_idle, {}))
            if (idle) Destroy(&idle->object());
    }

protected:
    GlobalPool() = default;
    virtual void ActionOnRelease(T& item) {
        item.object().setActive(false);
        item.transform().setLocalScale(vec3(1));
        item.object().setParent(&object());
    }

private:
    Asset<SceneObject> _template;
    int _maxCapacity = 100;
    FIELDS(_template, _maxCapacity)
    std::vector<Ref<T>> _idle;
};

}
