/*
 * Copies trees of scene objects, and single assets, field by field from the descriptions of their
 * types. A tree takes three passes: copyTree makes the objects and notes in each source's _copy
 * what became of it, redirectTree turns links inside the tree to the copies, and forget clears the
 * notes. The notes lie in the source itself, so these passes must run in this order and to the end
 * before the same source is copied again. Instantiate adds a name, a place and a parent.
 */
#include "engine/scene/Copier.h"

#include "engine/scene/Scenes.h"

namespace tindlewick {
namespace {

// Both values must exist already and be different ones: lists and maps clear the target before
// they read the source. Links still name the source's objects afterwards; redirect deals with
// those.
void copyValue(const Type& type, void* to, const void* from) {
    switch (type.kind) {
    case Kind::Text: *static_cast<std::string*>(to) = *static_cast<const std::string*>(from); return;
    case Kind::Custom: type.as<TextOps>().assign(to, from); return;
    case Kind::Link:
    case Kind::Asset: *static_cast<Handle*>(to) = *static_cast<const Handle*>(from); return;
    case Kind::Event: *static_cast<AuthoredEvent*>(to) = *static_cast<const AuthoredEvent*>(from); return;
    case Kind::Record:
        if (type.base) copyValue(*type.base, to, from);
        for (auto& field : type.ownFields())
            copyValue(*field.type, static_cast<char*>(to) + field.offset,
                      static_cast<const char*>(from) + field.offset);
        return;
    case Kind::List: {
        auto& ops = type.as<ListOps>();
        ops.clear(to);
        auto* item = static_cast<const char*>(ops.data(const_cast<void*>(from)));
        for (auto left = ops.size(from); left--; item += type.item->size) copyValue(*type.item, ops.add(to), item);
        return;
    }
    case Kind::Map: {
        auto& ops = type.as<MapOps>();
        ops.clear(to);
        for (std::size_t i = 0, size = ops.size(from); i < size; ++i)
            copyValue(*type.item, ops.add(to, ops.keyAt(from, i)), ops.valueAt(const_cast<void*>(from), i));
        return;
    }
    case Kind::Optional: {
        auto& ops = type.as<OptionalOps>();
        if (auto* held = ops.get(const_cast<void*>(from))) copyValue(*type.item, ops.set(to), held);
        else ops.reset(to);
        return;
    }
    // Byte for byte, which suits only kinds that own nothing. A new kind that holds memory needs a
    // case above, or both values would share it.
    default: std::memcpy(to, from, type.size);
    }
}

void copyFields(const Object& from, Object& to) {
    auto& info = from.info();
    auto* source = reinterpret_cast<const char*>(&from);
    auto* target = reinterpret_cast<char*>(&to);
    for (auto& run : info.bytes) std::memcpy(target + run.offset, source + run.offset, run.size);
    for (auto& field : info.values) copyValue(*field.type, target + field.offset, source + field.offset);
    for (auto& field : info.links) copyValue(*field.type, target + field.offset, source + field.offset);
}

}

void Copier::redirect(Handle& handle) {
    // An object outside the copied tree has no _copy, so a link to it stays as it is. A button's
    // link to its own label moves to the new label. A component that the filter left out has no
    // copy either, and links to it keep naming the source's.
    if (auto* object = handle.object(); object && object->_copy) handle.set(object->_copy);
}

void Copier::redirect(const Type& type, void* value) {
    switch (type.kind) {
    case Kind::Link: redirect(*static_cast<Handle*>(value)); return;
    case Kind::Event:
        for (auto& binding : static_cast<AuthoredEvent*>(value)->bindings) redirect(binding.target);
        return;
    case Kind::Record:
        if (type.base) redirect(*type.base, value);
        for (auto& field : type.ownFields()) redirect(*field.type, static_cast<char*>(value) + field.offset);
        return;
    case Kind::List: {
        auto& ops = type.as<ListOps>();
        auto* item = static_cast<char*>(ops.data(value));
        for (auto left = ops.size(value); left--; item += type.item->size) redirect(*type.item, item);
        return;
    }
    case Kind::Map:
        for (std::size_t i = 0, size = type.as<MapOps>().size(value); i < size; ++i)
            redirect(*type.item, type.as<MapOps>().valueAt(value, i));
        return;
    case Kind::Optional:
        if (auto* held = type.as<OptionalOps>().get(value)) redirect(*type.item, held);
        return;
    // Asset handles end here as well: a copy shares its assets with the source.
    default: return;
    }
}

Component& Copier::addComponent(SceneObject& object, const ObjectInfo& type) {
    auto made = type.described->create();
    auto& component = static_cast<Component&>(*made);
    component._info = &type;
    component._object = Ref<SceneObject>(&object);
    // This Pin keeps the component alive once made goes out of scope, so the returned reference
    // stays good.
    object._components.push_back(Pin<Component>(&component));
    return component;
}

void Copier::copyTree(const SceneObject& source, SceneObject& copy, Filter isWanted) {
    copy.layer = source.layer;
    copy._activeSelf = source._activeSelf;
    copy._transform._position = source._transform._position;
    copy._transform._rotation = source._transform._rotation;
    copy._transform._scale = source._transform._scale;
    copy._components.reserve(source._components.size());
    copy._children.reserve(source._children.size());
    source._copy = &copy;
    for (auto& component : source._components) {
        // The filter picks components only; child objects are copied in any case, even if they end
        // up with none.
        if (isWanted && !isWanted(*component)) continue;
        auto& fresh = addComponent(copy, component->info());
        copyFields(*component, fresh);
        fresh._enabled = component->_enabled;
        component->_copy = &fresh;
    }
    for (auto& child : source._children) {
        auto fresh = Create<SceneObject>();
        fresh->_name = child->_name;
        copyTree(*child, *fresh, isWanted);
        copy.attach(std::move(fresh));
    }
}

// Runs once the whole tree is copied, because a link may name an object that comes later in it and
// has no _copy until then.
void Copier::redirectTree(SceneObject& copy) {
    for (auto& component : copy._components)
        for (auto& field : component->info().links)
            redirect(*field.type, reinterpret_cast<char*>(component.get()) + field.offset);
    for (auto& child : copy._children) redirectTree(*child);
}

// A note left behind would mislead a later copy: a link from another tree to this source would be
// turned to the old copy.
void Copier::forget(const SceneObject& source) {
    source._copy = nullptr;
    for (auto& component : source._components) component->_copy = nullptr;
    for (auto& child : source._children) forget(*child);
}

void Copier::copyInto(const SceneObject& source, SceneObject& copy) { copyInto(source, copy, nullptr); }

void Copier::copyInto(const SceneObject& source, SceneObject& copy, Filter isWanted) {
    copyTree(source, copy, isWanted);
    redirectTree(copy);
    forget(source);
}

Pin<Object> Copier::copyAsset(const Object& source) {
    auto copy = source.info().described->create();
    copyFields(source, *copy);
    return copy;
}

SceneObject* Instantiate(const SceneObject& source, SceneObject* parent) {
    auto copy = Create<SceneObject>();
    copy->setName(source.name() + "(Clone)");
    Copier::copyInto(source, *copy);
    copy->setParent(parent);
    return copy.get();
}

SceneObject* Instantiate(const SceneObject& source, vec3 position, quat rotation, SceneObject* parent) {
    auto copy = Create<SceneObject>();
    copy->setName(source.name() + "(Clone)");
    Copier::copyInto(source, *copy);
    auto* above = parent ? &parent->transform() : nullptr;
    // Position and rotation are meant in the world, so they are converted to the parent's space.
    // With a parent at 10 on x, unturned and unscaled, a position of 12 becomes 2; with a parent
    // turned by 30 degrees, a turn of 90 about the same axis becomes 60. The scale stays that of
    // the source.
    copy->transform().setLocalPosition(above ? above->toLocal(position) : position);
    copy->transform().setLocalRotation(above ? glm::inverse(above->rotation()) * rotation : rotation);
    copy->setParent(parent);
    return copy.get();
}

}
