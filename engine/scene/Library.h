#pragma once

#include "engine/base/Document.h"
#include "engine/scene/Content.h"
#include "engine/scene/SceneObject.h"

#include <set>

namespace tindlewick {

/// Every fault of a file, a line each: "HUD/Turn.yaml:9: 'Title' has no field 'sting'; did you mean 'string'?"
struct AuthoringError : std::runtime_error {
    using runtime_error::runtime_error;
};

/// There is an asset of this name, but of another type than the reference to it.
struct WrongAsset : AuthoringError {
    using AuthoringError::AuthoringError;
};

/// What designers write: a shared live object with operations. One instance per file, whatever road leads to it.
class DataAsset : public Object {
public:
    const std::string& path() const { return _path; }    ///< "" for one that has no file

protected:
    virtual void Loaded() {}    ///< once all its fields are read

private:
    friend class Library;
    friend class TemplateLoader;
    std::string _path;
};

/// A data asset that exists once: references to it bind themselves. Its fields come from the file that has
/// the name of its type, in whatever folder it lies, if there is one.
class SingleAsset : public DataAsset {};

/// The templates and data assets of an application, each loaded once and kept: one inert copy of every tree.
class Library {
public:
    explicit Library(Application& application);
    void setSource(std::shared_ptr<ContentSource> source);
    const std::shared_ptr<ContentSource>& source() const { return _source; }

    const SceneObject& get(const std::string& path);    ///< a template: "HUD/TurnDisplay"
    Pin<SceneObject> take(const std::string& path);     ///< a tree of one's own, for what is needed once
    Object& asset(const std::string& path);             ///< a data asset
    template <class T> T& asset(const std::string& path);
    Object& single(const ObjectInfo& type);
    /// For an abstract type the one concrete asset of it; none when there is no such.
    Object* findSingle(const ObjectInfo& type);
    template <class T> T& single() { return static_cast<T&>(single(infoOf<T>())); }
    Object& load(const ObjectInfo& type, const std::string& path);    ///< by what a reference of this type may name
    Object& any(const std::string& path);                             ///< a template or a data asset
    std::vector<std::string> paths(const std::string& folder = {}) const;    ///< of all that any() can load
    bool has(const std::string& path) const { return _loaded.contains(path); }
    void forget(const std::string& path);    ///< frees it; references to it read as none

    /// As load, for one who gives it back. unloadUnused frees what only borrowers asked for, and have given back.
    Object& borrow(const ObjectInfo& type, const std::string& path);
    void giveBack(const std::string& path);
    void unloadUnused();

    /// Types that aren't written as text, such as models and sounds, are made by a function from their path.
    using Import = std::function<Pin<Object>(const std::string& path)>;
    template <class T> void addImport(Import import) { _imports[&infoOf<T>()] = std::move(import); }

    /// Operations that some template bound: one that is not among them was forgotten by somebody.
    std::set<const Operation*> bound;

    /// References that load later, as they were read: where they stand, and what they name.
    struct LaterReference {
        std::string place, path;
        std::string_view type;    // its full name
    };
    std::vector<LaterReference> laterReferences;

private:
    friend class TemplateLoader;
    const SceneObject& nested(const std::string& path);    // as get, for a template that is copied into another
    template <class Load> Object& loadOnce(const std::string& path, Load load);
    Document document(const std::string& path);
    std::optional<std::string> findByName(std::string_view name);

    std::shared_ptr<ContentSource> _source;
    bool _prepared = false;
    std::map<std::string, Pin<Object>, std::less<>> _loaded;
    std::set<std::string, std::less<>> _unfinished;
    std::map<const ObjectInfo*, Pin<Object>> _single;
    std::multimap<std::string, std::string, std::less<>> _places;    // of all files, by name
    int _edition = -1;                                               // of the source, when they were listed
    std::map<const ObjectInfo*, Import> _imports;
    std::map<std::string, int, std::less<>> _borrowed;    // how often, of what nobody else asked for
};

struct RegisterImport {
    RegisterImport(const ObjectInfo& (*type)(), Pin<Object> (*import)(const std::string& path));
};
/// In the source file of a type that isn't written as text: IMPORTED_ASSET(Model, readModel). Every library then has
/// it.
#define IMPORTED_ASSET(Class, import)                                                                                  \
    DATA_ASSET(Class, ::tindlewick::Object)                                                                            \
    static const ::tindlewick::RegisterImport TW_CAT(registerImport, __COUNTER__)(&::tindlewick::infoOf<Class>, import);

/// Runs once for each application, before its first file is read: the theme names its colours there.
struct BeforeFirstFile {
    explicit BeforeFirstFile(void (*prepare)(Library&));
};

template <class T> T& Library::asset(const std::string& path) { return static_cast<T&>(load(infoOf<T>(), path)); }
inline Library& library() { return Application::current().get<Library>(); }

}
