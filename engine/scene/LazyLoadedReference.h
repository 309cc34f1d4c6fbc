#pragma once

#include "engine/scene/Catalog.h"

namespace tindlewick {

/// A reference of a configuration or service that is loaded once, when it is first needed or by Preload, and then hands
/// the same asset to everybody. One that can't be loaded is logged and gives none until Release.
template <class T> class LazyLoadedReference {
public:
    LazyLoadedReference() = default;
    LazyLoadedReference(AssetReference<T> reference) : _reference(std::move(reference)) {}
    LazyLoadedReference(const LazyLoadedReference& other) : _reference(other._reference) {}    // a copy loads by itself
    LazyLoadedReference& operator=(const LazyLoadedReference& other) {
        _reference = other._reference;
        _loading = {};
        return *this;
    }

    Task<Asset<T>> GetValue() {
        if (!_loading) _loading = load(_reference);
        return _loading;
    }
    Task<> Preload() { return wait(GetValue()); }
    /// For what was preloaded; before that it starts the load and gives none.
    Asset<T> GetValueSync() {
        auto loading = GetValue();
        if (loading.IsFinished() && loading.outcome()->status == Outcome::Resolved) return *loading.outcome()->value;
        logError("{} was asked for before it was loaded", _reference.path);
        return {};
    }
    void Release() {
        if (std::exchange(_loading, {})) ReleaseAsset(_reference);
    }

private:
    friend struct Describe<LazyLoadedReference>;
    static Task<Asset<T>> load(AssetReference<T> reference) {
        auto loading = LoadAsset(reference);
        try {
            co_return co_await loading;
        } catch (const WrongAsset&) { throw; } catch (const std::exception& error) {
            logError("{} can't be loaded: {}", reference.path, error.what());
        }
        co_return {};
    }
    static Task<> wait(Task<Asset<T>> loading) { co_await loading; }

    AssetReference<T> _reference;
    Task<Asset<T>> _loading;
};

template <class T> struct Describe<LazyLoadedReference<T>> {
    using Lazy = LazyLoadedReference<T>;
    static constexpr TextOps ops{
        [](void* value, std::string_view text) {
            return typeOf<AssetReference<T>>.template as<TextOps>().parse(&static_cast<Lazy*>(value)->_reference, text);
        },
        [](const void* value, std::string& out) { out += static_cast<const Lazy*>(value)->_reference.path; },
        [](void* to, const void* from) { *static_cast<Lazy*>(to) = *static_cast<const Lazy*>(from); },
        fullTypeName<T>()};
    static constexpr Type type() {
        auto t = plain<Lazy>(Kind::Custom);
        t.ops = &ops;
        t.name = "path";
        return t;
    }
};

}
