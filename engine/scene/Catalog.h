#pragma once

#include "engine/base/Waits.h"
#include "engine/scene/Library.h"
#include "engine/scene/Scenes.h"

namespace tindlewick {

/// Names a template or a data asset that is loaded when somebody asks for it, and not together with what names it.
/// Of a component's type, it names a template that has this component on its root. Authored as the path: Popups/Rename
template <class T = SceneObject> struct AssetReference {
    std::string path;
    explicit operator bool() const { return !path.empty(); }
    bool operator==(const AssetReference&) const = default;
};

template <class T> struct Describe<AssetReference<T>> {
    using Reference = AssetReference<T>;
    static constexpr TextOps ops{
        [](void* value, std::string_view text) {
            static_cast<Reference*>(value)->path = text == "none" ? "" : text;
            return true;
        },
        [](const void* value, std::string& out) { out += static_cast<const Reference*>(value)->path; },
        [](void* to, const void* from) { *static_cast<Reference*>(to) = *static_cast<const Reference*>(from); },
        fullTypeName<T>()};
    static constexpr Type type() {
        auto t = plain<Reference>(Kind::Custom);
        t.ops = &ops;
        t.name = "path";
        return t;
    }
};

/// The asset that is named; it is there from the start of the next frame on, and fails when there is none like it.
template <class T> Task<Asset<T>> LoadAsset(AssetReference<T> reference) {
    co_await NextFrame();
    co_return static_cast<T*>(&library().borrow(infoOf<T>(), reference.path));
}
/// What was loaded so may go, once everybody released it and nothing else names it: with the next UnloadUnusedAssets.
template <class T> void ReleaseAsset(const AssetReference<T>& reference) { library().giveBack(reference.path); }
Promise<> UnloadUnusedAssets();

/// Every asset of this type below a folder of assets/, such as "Localization", in the order of their names.
template <class T> Task<std::vector<Asset<T>>> LoadAssets(std::string label) {
    co_await NextFrame();
    std::vector<Asset<T>> all;
    for (auto& path : library().paths(label))
        if (auto& asset = library().any(path); asset.info().is(infoOf<T>())) all.push_back(static_cast<T*>(&asset));
    co_return all;
}

/// A new object of the template that is named. The task ends in the frame in which the object was started, right after
/// that; if its parent or scene is gone by then, it gives none.
template <class T> Task<Ref<T>> Instantiate(AssetReference<T> reference, Ref<SceneObject> parent = {}) {
    auto source = co_await LoadAsset(reference);
    Ref<T> made = Instantiate(*source, parent.get());
    ReleaseAsset(reference);
    co_await Application::current().get<Scenes>().afterStarts();
    co_return made;
}

}
