#pragma once

#include "engine/scene/Library.h"

// Objects that others find without a reference: each registers in a store, which is an asset that both sides name.
//
//     class GuideStore : public TypedTagStore<GuideType> {};          DATA_ASSET(GuideStore, DataAsset)
//     class GuideTarget : public TypedTag<GuideType, GuideStore> {    COMPONENT(GuideTarget, Component)
//         FIELDS(_store, _value)
//     };
//     auto* button = guides->Get<GuideTarget>([](auto& target) { return target.Value() == GuideType::Shop; });
namespace tindlewick {

/// The living tags of one store, in the order in which they started. As a SingleAsset it needs no name.
template <class Base, class Kind = DataAsset> class TagStore : public Kind {
public:
    void Register(Base& tag) {
        if (std::ranges::find(_tags, &tag) == _tags.end()) _tags.push_back(&tag);
    }
    void Unregister(Base& tag) { std::erase(_tags, &tag); }

    template <std::derived_from<Base> T, class F> T* Get(F pred) const {
        for (auto& tag : _tags)
            if (auto* found = dynamic_cast<T*>(tag.get()); found && pred(*found)) return found;
        return nullptr;
    }
    template <std::derived_from<Base> T> T* Get() const {
        return Get<T>([](T&) { return true; });
    }
    template <std::derived_from<Base> T> bool Has() const { return Get<T>(); }

private:
    std::vector<Ref<Base>> _tags;
};

class Tag;
class GenericTagStore : public TagStore<Tag> {};

/// Registers from its start to its end, also while its object is switched off in between.
class Tag : public Component {
protected:
    Task<> Start() override;
    void Destroyed() override;
    Asset<GenericTagStore> _store;
    FIELDS(_store)
};

template <class T> class ValueTag : public Component {
public:
    T Value() const { return _value; }

protected:
    T _value{};
};
template <class T, class Kind = DataAsset> class TypedTagStore : public TagStore<ValueTag<T>, Kind> {};

/// A tag with a value that says which of its kind it is.
template <class T, class Store> class TypedTag : public ValueTag<T> {
protected:
    Task<> Start() override {
        if (_store) _store->Register(*this);
        return {};
    }
    void Destroyed() override {
        if (_store) _store->Unregister(*this);
    }
    Asset<Store> _store;
};

}
