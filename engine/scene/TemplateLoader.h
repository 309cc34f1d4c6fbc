#pragma once

#include "engine/base/Document.h"
#include "engine/scene/Library.h"

namespace tindlewick {

/// Reads one file into a tree of objects or a data asset, and tells all its faults at once.
class TemplateLoader {
public:
    TemplateLoader(Library& library, std::string path) : _library(library), _path(std::move(path)) {}
    /// The object is in its slot before its fields are read: a popup may name the asset that names the popup.
    void loadTemplate(const Document& file, Pin<Object>& slot);
    void loadAsset(const Document& file, Pin<Object>& slot);

private:
    struct Later {
        const Type* type;
        const Document* text;
        void* into;
        Object* owner;
    };

    void report(int line, std::string_view what);
    void finish();

    // nodes
    void build(SceneObject& object, const Document& text, const std::string& name);
    void addComponent(SceneObject& object, const ObjectInfo& type, int line);
    void addComponent(SceneObject& object, std::string_view name, int line);
    void apply(SceneObject& object, const Document& text);
    void setField(SceneObject& object, const Document& entry);
    bool setNodeField(SceneObject& object, const Document& entry);

    // paths: the first name is looked for below the node, then below its ancestors; the rest are children
    SceneObject* findBelow(SceneObject& from, std::string_view path, int line);
    SceneObject* findFrom(SceneObject& from, std::string_view path, int line);

    // references that nobody wrote
    void bindByName(Component& component, int line);
    void bindChildren(Component& component, const Field& field, void* into, bool list, int line);
    void bindSingles(Object& object);

    // values
    void bad(const Document& text, std::string_view expected);
    void read(const Type& type, const Document& text, void* into, Object& owner);
    void readEnumeration(const Type& type, const Document& text, void* into);
    void readRecord(const Type& type, const Document& text, void* into, Object& owner);
    void readMap(const Type& type, const Document& text, void* into, Object& owner);
    void readLink(const Type& type, const Document& text, Handle& into, Object& owner);
    void readAsset(const Type& type, const Document& text, Handle& into);
    void bindEvent(const EventOps& event, const Document& text, AuthoredEvent& into, Component& owner);
    bool readConstant(const Operation& operation, std::string_view constant, const Document& text, Component& component,
                      Binding& into);

    Library& _library;
    std::string _path;
    std::vector<std::pair<int, std::string>> _faults;
    std::vector<std::pair<Ref<Component>, int>> _created;    // by this file, not by a nested template
    std::vector<Later> _later;
    std::set<const void*> _given;
};

}
