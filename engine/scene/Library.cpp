/*
 * Finds, loads and keeps templates and data assets, so that whoever asks for a path gets the same
 * instance. Requests end in loadOnce, which fills a slot of _loaded from a YAML document or an
 * import; load first decides, from the type of the reference, which road to take. Assets that
 * exist once are also kept by type in _single and may come without a file. borrow counts its users
 * on top of this, so that unloadUnused can drop what was given back.
 */
#include "engine/scene/Library.h"

#include "engine/scene/Copier.h"
#include "engine/scene/TemplateLoader.h"

namespace tindlewick {

DATA_ASSET(DataAsset, Object)
DATA_ASSET(SingleAsset, DataAsset)

static std::vector<std::pair<const ObjectInfo& (*)(), Library::Import>>& registeredImports() {
    // Made on the first call, so registrations from other source files may run in any order at
    // start-up. They keep the function that gives the type, and the constructor of Library is what
    // calls it.
    static std::vector<std::pair<const ObjectInfo& (*)(), Library::Import>> imports;
    return imports;
}
RegisterImport::RegisterImport(const ObjectInfo& (*type)(), Pin<Object> (*import)(const std::string& path)) {
    registeredImports().emplace_back(type, import);
}

static std::vector<void (*)(Library&)>& preparations() {
    static std::vector<void (*)(Library&)> all;
    return all;
}
BeforeFirstFile::BeforeFirstFile(void (*prepare)(Library&)) { preparations().push_back(prepare); }

Library::Library(Application& application) {
    for (auto& [type, import] : registeredImports()) _imports[&type()] = import;
    // Subsystems look at scenes when they are disposed, never the other way round.
    application.atShutDown([this] {
        _loaded.clear();
        _single.clear();
    });
}

Document Library::document(const std::string& path) {
    // The flag is set before the loop, so a preparation that itself reads a file doesn't start the
    // loop again.
    if (!std::exchange(_prepared, true))
        for (auto* prepare : preparations()) prepare(*this);
    auto text = _source ? _source->read(path + ".yaml") : std::nullopt;
    if (!text) throw AuthoringError(fmt::format("there is no file '{}.yaml'", path));
    try {
        auto document = readYaml(*text);
        // Thrown inside the try, so that it gets the path and line in front like other faults:
        // HUD/Turn.yaml:1: the file is empty.
        if (document.shape == Document::Shape::Empty) throw DocumentError{1, "the file is empty"};
        return document;
    } catch (const DocumentError& error) {
        throw AuthoringError(fmt::format("{}.yaml:{}: {}", path, error.line, error.what));
    }
}

template <class Load> Object& Library::loadOnce(const std::string& path, Load load) {
    // A request that doesn't come through borrow ends the counting, and the asset then stays.
    // borrow reads the count before this and puts it back afterwards.
    _borrowed.erase(path);
    // The reference stays valid while load brings in other files, since a std::map doesn't move
    // its entries.
    auto& slot = _loaded[path];
    if (slot) return *slot;
    _unfinished.insert(path);
    try {
        load(slot);
    } catch (...) {
        // The empty slot has to go, or has would report the path as loaded.
        _loaded.erase(path), _unfinished.erase(path);
        throw;
    }
    _unfinished.erase(path);
    return *slot;
}

const SceneObject& Library::get(const std::string& path) {
    auto& loaded = loadOnce(path, [&](auto& slot) { TemplateLoader(*this, path).loadTemplate(document(path), slot); });
    auto* root = dynamic_cast<SceneObject*>(&loaded);
    if (!root) throw WrongAsset(fmt::format("'{}' is a data asset, not a template", path));
    return *root;
}

Pin<SceneObject> Library::take(const std::string& path) {
    // Asked before get, which would make it true. A tree that was there already is copied; one
    // loaded just for this call is handed out itself.
    bool shared = has(path);
    auto& tree = const_cast<SceneObject&>(get(path));
    if (shared) {
        auto copy = Create<SceneObject>();
        Copier::copyInto(tree, *copy);
        return copy;
    }
    // Pinned before forget, which drops the Pin that _loaded holds.
    Pin<SceneObject> taken(&tree);
    forget(path);
    return taken;
}

const SceneObject& Library::nested(const std::string& path) {
    // When A nests B and B nests A, A is still in _unfinished as B asks for it. Without this check
    // B would get an A that isn't complete.
    if (_unfinished.contains(path)) throw AuthoringError(fmt::format("'{}' contains itself", path));
    return get(path);
}

Object& Library::asset(const std::string& path) {
    return loadOnce(path, [&](auto& slot) { TemplateLoader(*this, path).loadAsset(document(path), slot); });
}

Object& Library::any(const std::string& path) {
    return loadOnce(path, [&](auto& slot) {
        auto file = document(path);
        auto* type = findObjectInfo(file.tag);
        TemplateLoader loader(*this, path);
        if (type && type->is(infoOf<DataAsset>())) loader.loadAsset(file, slot);
        else loader.loadTemplate(file, slot);
    });
}

std::vector<std::string> Library::paths(const std::string& folder) const {
    std::vector<std::string> all;
    // With the slash, HUD doesn't also match HUDLarge/Turn.yaml.
    auto start = folder.empty() ? folder : folder + "/";
    for (auto& file : _source ? _source->list() : std::vector<std::string>())
        if (file.starts_with(start) && file.ends_with(".yaml")) all.push_back(file.substr(0, file.size() - 5));
    return all;
}

// What an abstract type stands for, when only one asset can be meant.
static const ObjectInfo* onlyConcrete(const ObjectInfo& type) {
    const ObjectInfo* found = nullptr;
    for (auto* info : allObjectInfos()) {
        if (info->isAbstract() || !info->is(type)) continue;
        if (found) return nullptr;
        found = info;
    }
    return found;
}

Object* Library::findSingle(const ObjectInfo& type) {
    auto* concrete = type.isAbstract() ? onlyConcrete(type) : &type;
    return concrete ? &single(*concrete) : nullptr;
}

void Library::setSource(std::shared_ptr<ContentSource> source) {
    _source = std::move(source);
    // ContentCache counts its editions from 0, so -1 makes the next findByName list the new
    // source.
    _edition = -1;
}

std::optional<std::string> Library::findByName(std::string_view name) {
    if (!_source) return std::nullopt;
    if (int edition = _source->edition(); edition != _edition) {
        _edition = edition;
        _places.clear();
        for (auto& path : paths()) _places.emplace(path.substr(path.rfind('/') + 1), path);
    }
    for (auto [place, end] = _places.equal_range(name); place != end; ++place)
        if (document(place->second).tag == name) return place->second;    // templates may have the same name
    return std::nullopt;
}

Object& Library::single(const ObjectInfo& type) {
    if (type.isAbstract()) {
        if (auto* found = findSingle(type)) return *found;
        throw AuthoringError(fmt::format("there is no single {} to be had", type.name));
    }
    if (auto found = _single.find(&type); found != _single.end()) return *found->second;
    if (auto path = findByName(type.name)) {
        auto& made = asset(*path);
        _single[&type] = Pin<Object>(&made);
        return made;
    }
    auto made = type.described->create();
    // Stored before its references are bound, so that two singles which refer to each other find
    // the one already made and don't go round forever.
    _single[&type] = made;
    // References to other singles, as a file would have them.
    for (auto& field : type.fields) {
        if (field.type->kind != Kind::Asset) continue;
        auto* target = findObjectInfo(field.type->as<LinkOps>().target);
        if (target && target->is(infoOf<SingleAsset>()))
            reinterpret_cast<Handle*>(reinterpret_cast<char*>(made.get()) + field.offset)->set(findSingle(*target));
    }
    return *made;
}

Object& Library::load(const ObjectInfo& type, const std::string& path) {
    if (&type == &infoOf<SceneObject>()) return const_cast<SceneObject&>(get(path));
    if (type.is(infoOf<Component>())) {
        if (auto* component = get(path).find(type)) return *component;
        throw WrongAsset(fmt::format("'{}' has no {} on its root", path, type.name));
    }
    // Goes up the base types, so an import for a base serves derived types too. The type's name in
    // the key keeps imports of one path as different types apart.
    for (auto* level = &type; level; level = level->base)
        if (auto import = _imports.find(level); import != _imports.end())
            return loadOnce(fmt::format("{}:{}", level->name, path), [&](auto& slot) { slot = import->second(path); });
    if (auto* named = findObjectInfo(path); named && named->is(infoOf<SingleAsset>()) && named->is(type))
        return single(*named);
    auto& made = any(path);
    if (!made.info().is(type))
        throw WrongAsset(fmt::format("'{}' is a {}, not a {}", path, made.info().name, type.name));
    return made;
}

void Library::forget(const std::string& path) { _loaded.erase(path); }

Object& Library::borrow(const ObjectInfo& type, const std::string& path) {
    auto held = _borrowed.find(path);
    // Read before load, because loadOnce erases the count. -1 means somebody else had it loaded,
    // so it isn't counted. A first borrow goes from 0 to 1, a second from 1 to 2; after a plain
    // get in between, the second finds -1.
    int before = held != _borrowed.end() ? held->second : has(path) ? -1 : 0;
    auto& object = load(type, path);
    if (before >= 0 && has(path)) _borrowed[path] = before + 1;
    return object;
}

void Library::giveBack(const std::string& path) {
    // At 0 the asset stays loaded until unloadUnused, so borrowing it again before that needs no
    // new load.
    if (auto held = _borrowed.find(path); held != _borrowed.end() && held->second > 0) --held->second;
}

void Library::unloadUnused() {
    std::erase_if(_borrowed, [&](auto& held) {
        if (held.second == 0) forget(held.first);
        return held.second == 0;
    });
}

}
