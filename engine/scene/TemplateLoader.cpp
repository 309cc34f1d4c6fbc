/*
 * Builds a tree of nodes, or a single data asset, from a parsed document. loadTemplate works in
 * passes: build creates the nodes with their components and reads the plain values, then the
 * references kept in _later are read, then bindByName fills what the file did not mention. Values
 * go through read, which picks a reader by the kind of the type and writes to a raw address.
 * _given holds the addresses that the file has written, so that no later pass binds them. Mistakes
 * are gathered by report, and finish throws them as one error.
 */
#include "engine/scene/TemplateLoader.h"

#include "engine/base/Event.h"
#include "engine/scene/Copier.h"

#include <charconv>

namespace tindlewick {
namespace {

using Shape = Document::Shape;

bool isUpper(std::string_view text) { return !text.empty() && text[0] >= 'A' && text[0] <= 'Z'; }
std::string nodeName(std::string_view field) {
    std::string name(field);
    if (!name.empty() && name[0] >= 'a' && name[0] <= 'z') name[0] = char(name[0] - 32);
    return name;
}

// An event is called OnClick in the code and onClick in a file, where a capital letter begins a node.
bool isCalled(const Field& field, std::string_view name) {
    // A field 'OnClick' answers to 'OnClick' and 'onClick', a field 'title' to 'title' but not to
    // 'Title'.
    return field.name.size() == name.size() && nodeName(field.name) == nodeName(name)
           && (field.name == name || !isUpper(name));
}

// Counts the least insertions, deletions and replacements that turn a into b. One row of the table
// is enough, as corner keeps the value that was overwritten last: for 'ab' and 'b' the row goes
// from 0 1 over 1 1 to 2 1, and its last entry, 1, is the result.
int distance(std::string_view a, std::string_view b) {
    std::vector<int> row(b.size() + 1);
    for (std::size_t j = 0; j <= b.size(); ++j) row[j] = int(j);
    for (std::size_t i = 0; i < a.size(); ++i) {
        int corner = std::exchange(row[0], int(i) + 1);
        for (std::size_t j = 0; j < b.size(); ++j)
            corner = std::exchange(row[j + 1], std::min({row[j] + 1, row[j + 1] + 1, corner + (a[i] != b[j])}));
    }
    return row.back();
}
template <class List> std::string nearest(std::string_view wrong, const List& list) {
    std::string_view best;
    // Up to 3 edits make a suggestion, 4 are too many; among equals the first wins.
    int least = 4;
    for (auto& one : list)
        if (int d = distance(wrong, one.name); d < least) least = d, best = one.name;
    return best.empty() ? "" : fmt::format("; did you mean '{}'?", best);
}

// What a reference to this type finds on a node.
Object* part(SceneObject& node, const ObjectInfo* type) {
    if (!type) return nullptr;
    return type == &infoOf<SceneObject>() ? static_cast<Object*>(&node) : node.find(*type);
}

const ObjectInfo* targetOf(const Type& type) { return findObjectInfo(type.as<LinkOps>().target); }

}

// ---- the file ------------------------------------------------------------------------------------------------------
void TemplateLoader::loadTemplate(const Document& file, Pin<Object>& slot) {
    auto root = Create<SceneObject>();
    root->_inert = true;
    // The slot holds the root before it is built, and still does if finish throws.
    slot = root;
    // The root is named after the last part of the path: 'ui/shop/Popup' gives 'Popup'. Without a
    // slash rfind gives npos, which plus 1 wraps to 0, so the whole path is taken.
    build(*root, file, _path.substr(_path.rfind('/') + 1));
    for (auto& later : _later) read(*later.type, *later.text, later.into, *later.owner);
    for (auto& [component, line] : _created) bindByName(*component, line);
    finish();
}

void TemplateLoader::loadAsset(const Document& file, Pin<Object>& slot) {
    auto* info = findObjectInfo(file.tag);
    if (!info || info->isAbstract() || !info->is(infoOf<DataAsset>())) {
        report(file.line, file.tag.empty() ? "a data asset begins with its type, as in !GameConfig"
                                           : fmt::format("there is no data asset '{}'", file.tag));
        return finish();
    }
    slot = info->described->create();
    auto& asset = static_cast<DataAsset&>(*slot);
    asset._path = _path;
    for (auto& entry : file.items) {
        auto field = std::ranges::find_if(info->fields, [&](auto& one) { return isCalled(one, entry.key); });
        if (field != info->fields.end())
            read(*field->type, entry, reinterpret_cast<char*>(slot.get()) + field->offset, asset);
        else
            report(entry.line,
                   fmt::format("{} has no field '{}'{}", info->name, entry.key, nearest(entry.key, info->fields)));
    }
    bindSingles(asset);
    finish();
    asset.Loaded();
}

void TemplateLoader::report(int line, std::string_view what) {
    _faults.push_back({line, fmt::format("{}.yaml:{}: {}", _path, line, what)});
}

void TemplateLoader::finish() {
    // The passes find faults out of order; sorted, they read from the top of the file down.
    std::ranges::sort(_faults, {}, &std::pair<int, std::string>::first);
    std::string all;
    for (auto& [line, what] : _faults) all += (all.empty() ? "" : "\n") + what;
    if (!all.empty()) throw AuthoringError(all);
}

// ---- nodes ---------------------------------------------------------------------------------------------------------
void TemplateLoader::build(SceneObject& object, const Document& text, const std::string& name) {
    std::vector<std::string_view> parts;
    // Splits at each plus: 'Image+Button' has 12 characters, gives 'Image' and loses 6, then gives
    // 'Button' and, by min(6, 7), loses the last 6. Without the min the final step would remove
    // more than is there.
    for (std::string_view tag = text.tag; !tag.empty();) {
        parts.push_back(tag.substr(0, tag.find('+')));
        tag.remove_prefix(std::min(tag.size(), parts.back().size() + 1));
    }
    if (parts.empty()) report(text.line, fmt::format("'{}' needs a type, as in !Image", name));
    else if (parts[0].find('/') != parts[0].npos) {
        try {
            // A first part with a slash is the path of another template, whose content is copied
            // in. Its components do not enter _created, so bindByName leaves them alone; what
            // fails there is reported at this node's line.
            Copier::copyInto(_library.nested(std::string(parts[0])), object);
        } catch (const std::exception& error) { report(text.line, error.what()); }
        parts.erase(parts.begin());
    }
    object.setName(name);
    for (auto part : parts)
        if (part != "Node") addComponent(object, part, text.line);
    // A plain node among widgets is one of them.
    if (object.parent())
        for (auto& component : object.parent()->components())
            if (component->info().companion == &component->info() && !object.find(component->info()))
                addComponent(object, component->info(), text.line);
    // Last, because it needs the components to set fields on, and the children it builds look at
    // those of their parent.
    apply(object, text);
}

// A short name that several components share is answered with their full names, one of which the
// file then has to use.
static std::string whyNoComponent(std::string_view name) {
    std::vector<std::string_view> namesakes;
    for (auto* one : allObjectInfos())
        if (one->name == name && one->is(infoOf<Component>())) namesakes.push_back(one->described->name);
    return namesakes.size() > 1 ? fmt::format("'{}' may be {}", name, fmt::join(namesakes, " or "))
                                : fmt::format("there is no component '{}'", name);
}

void TemplateLoader::addComponent(SceneObject& object, std::string_view name, int line) {
    auto* info = findObjectInfo(name);
    if (!info || info->isAbstract() || !info->is(infoOf<Component>())) return report(line, whyNoComponent(name));
    if (object.find(*info)) return report(line, fmt::format("'{}' has a {} already", object.name(), name));
    addComponent(object, *info, line);
}

// The companion comes first, and its own companion before that. A type may be its own companion,
// which the test lets pass without a recursion.
void TemplateLoader::addComponent(SceneObject& object, const ObjectInfo& type, int line) {
    if (type.companion && type.companion != &type && !object.find(*type.companion))
        addComponent(object, *type.companion, line);
    _created.push_back({&Copier::addComponent(object, type), line});
}

void TemplateLoader::apply(SceneObject& object, const Document& text) {
    if (text.shape == Shape::Text && !text.text.empty())
        return report(text.line, fmt::format("'{}' is a node: write its fields as 'name: value'", text.key));
    // Three kinds of entry: a key with a dot or without a capital at its start is a field, a
    // capital with a tag is a new node, a capital without one changes a node that exists by now,
    // from a copied template or from further up in the file.
    for (auto& entry : text.items) {
        if (!isUpper(entry.key) || entry.key.find('.') != entry.key.npos) setField(object, entry);
        else if (!entry.tag.empty()) {
            if (object.child(entry.key))
                report(entry.line, fmt::format("'{}' has a '{}' already; leave out the type to change it",
                                               object.name(), entry.key));
            auto child = Create<SceneObject>();
            auto& made = *child;
            object.attach(std::move(child));
            build(made, entry, entry.key);
        } else if (auto* existing = findBelow(object, entry.key, entry.line)) apply(*existing, entry);
        else
            report(entry.line,
                   fmt::format("there is no '{}' below '{}' to change; a new node needs a type, as in !Image",
                               entry.key, object.name()));
    }
}

void TemplateLoader::setField(SceneObject& object, const Document& entry) {
    std::string_view name = entry.key, owner;
    // 'Image.color' splits into the owner 'Image' and the name 'color'; without a dot each
    // component of the node is searched.
    if (auto dot = name.find('.'); dot != name.npos) owner = name.substr(0, dot), name.remove_prefix(dot + 1);
    Component* found = nullptr;
    const Field* field = nullptr;
    std::vector<Field> known;
    for (auto& component : object.components()) {
        auto& info = component->info();
        if (!owner.empty() && info.name != owner) continue;
        for (auto& one : info.fields) {
            known.push_back(one);
            if (!isCalled(one, name)) continue;
            // The search goes on after a hit, so a name that a second component has too is
            // reported and not settled by order.
            if (found)
                return report(entry.line, fmt::format("'{}' could be {}.{} or {}.{}: write one of them", name,
                                                      found->info().name, name, info.name, name));
            found = component.get();
            field = &one;
        }
    }
    if (!found) {
        // The node's own names come second: a component field 'scale' hides the scale of the node.
        if (owner.empty() && setNodeField(object, entry)) return;
        return report(entry.line,
                      fmt::format("'{}' has no field '{}'{}", object.name(), entry.key, nearest(name, known)));
    }
    auto* into = reinterpret_cast<char*>(found) + field->offset;
    // Marked before reading, so a faulty value brings one fault and not a second one for being
    // unbound.
    _given.insert(into);
    auto& links = found->info().links;
    if (std::ranges::find(links, field->name, &Field::name) == links.end()) read(*field->type, entry, into, *found);
    else _later.push_back({field->type, &entry, into, found});    // once every node stands
}

// What every node has, whatever stands on it.
bool TemplateLoader::setNodeField(SceneObject& object, const Document& entry) {
    auto& transform = object.transform();
    // A lone number counts for all three axes: 'scale: 2' sets (2, 2, 2). Other text is read as a
    // vec3.
    auto readVector = [&](vec3 value, auto set) {
        float all = 0;
        if (parseNumbers(entry.text, &all, 1)) value = vec3(all);
        else read(typeOf<vec3>, entry, &value, object);
        set(value);
    };
    if (entry.key == "active") read(typeOf<bool>, entry, &object._activeSelf, object);
    else if (entry.key == "layer") read(typeOf<int>, entry, &object.layer, object);
    else if (entry.key == "position") readVector({}, [&](vec3 value) { transform.setLocalPosition(value); });
    else if (entry.key == "rotation") readVector({}, [&](vec3 value) { transform.setLocalEuler(value); });
    else if (entry.key == "scale") readVector({}, [&](vec3 value) { transform.setLocalScale(value); });
    else return false;
    // Also after a faulty value: the name was known, and read has reported the rest.
    return true;
}

// ---- paths ---------------------------------------------------------------------------------------------------------
SceneObject* TemplateLoader::findBelow(SceneObject& from, std::string_view path, int line) {
    auto first = path.substr(0, path.find('/'));
    // For 'Title' the slash is missing and first.size() + 1 is 6, one past the end; min holds it
    // at 5, as substr throws beyond the size.
    auto rest = path.substr(std::min(path.size(), first.size() + 1));
    std::vector<SceneObject*> level, next;
    for (auto& child : from.children()) level.push_back(child.get());
    for (; !level.empty(); level.swap(next), next.clear()) {
        SceneObject* found = nullptr;
        for (auto* object : level) {
            if (object->name() == first) {
                if (found) report(line, fmt::format("there are two '{}' here: write the path", first));
                found = object;
            }
            for (auto& child : object->children()) next.push_back(child.get());
        }
        if (found)
            if (auto* end = found->at(rest)) return end;
    }
    return nullptr;
}

// Widens the search from the node outwards: first below it, then below its parent, and so on up to
// the root. From 'Popup/Panel/Button', a 'Title' beside the button is found below 'Panel' before
// one elsewhere in 'Popup'.
SceneObject* TemplateLoader::findFrom(SceneObject& from, std::string_view path, int line) {
    if (path == ".") return &from;
    for (auto* at = &from; at; at = at->parent()) {
        if (auto* found = findBelow(*at, path, line)) return found;
        // The root has no parent below which it could be found, so it is compared by its own name.
        if (!at->parent() && at->name() == path) return at;
    }
    return nullptr;
}

// ---- references that nobody wrote ----------------------------------------------------------------------------------
void TemplateLoader::bindByName(Component& component, int line) {
    for (auto& field : component.info().fields) {
        auto* into = reinterpret_cast<char*>(&component) + field.offset;
        if (_given.contains(into)) continue;
        auto kind = field.type->kind;
        if ((kind == Kind::List || kind == Kind::Map) && field.type->item->kind == Kind::Link) {
            bindChildren(component, field, into, kind == Kind::List, line);
            continue;
        }
        if (kind != Kind::Link) continue;
        auto* target = targetOf(*field.type);
        auto* node = findBelow(component.object(), nodeName(field.name), line);
        bool isOptional = field.type->as<LinkOps>().isOptional;
        Object* object = node                    ? part(*node, target)
                         : target && !isOptional ? component.object().find(*target)
                                                 : nullptr;
        if (object) reinterpret_cast<Handle*>(into)->set(object);
        else if (!isOptional)
            report(line, fmt::format("{}.{} is not bound: add a {} '{}', or write '{}: none'", component.info().name,
                                     field.name, target ? target->name : field.type->as<LinkOps>().target,
                                     nodeName(field.name), field.name));
    }
    bindSingles(component);
}

// "stars" takes the children of "Stars" in order; a map takes those that are named like a member of its enumeration.
void TemplateLoader::bindChildren(Component& component, const Field& field, void* into, bool list, int line) {
    auto* target = targetOf(*field.type->item);
    auto* node = findBelow(component.object(), nodeName(field.name), line);
    if (!node)
        return report(line, fmt::format("{}.{} is not bound: add a node '{}' with its parts, or write '{}: []'",
                                        component.info().name, field.name, nodeName(field.name), field.name));
    for (auto& child : node->children()) {
        auto* object = part(*child, target);
        if (!object) continue;
        if (list) {
            static_cast<Handle*>(field.type->as<ListOps>().add(into))->set(object);
            continue;
        }
        auto& members = field.type->key->enumerators();
        if (auto* member = members.find(child->name()))
            static_cast<Handle*>(field.type->as<MapOps>().add(into, &member->value))->set(object);
        else
            report(line, fmt::format("{}.{}: {} has no member '{}'{}", component.info().name, field.name, members.type,
                                     child->name(), nearest(child->name(), members.declared)));
    }
}

// Fills an asset field whose type exists once, if it is still empty and the file did not write it;
// a written 'none' therefore stays none.
void TemplateLoader::bindSingles(Object& object) {
    for (auto& field : object.info().fields) {
        if (field.type->kind != Kind::Asset) continue;
        auto& handle = *reinterpret_cast<Handle*>(reinterpret_cast<char*>(&object) + field.offset);
        auto* target = targetOf(*field.type);
        if (!handle && !_given.contains(&handle) && target && target->is(infoOf<SingleAsset>()))
            handle.set(_library.findSingle(*target));
    }
}

// ---- values --------------------------------------------------------------------------------------------------------
void TemplateLoader::bad(const Document& text, std::string_view expected) {
    report(text.line, fmt::format("'{}' should be {}, not '{}'", text.key, expected, text.text));
}

void TemplateLoader::read(const Type& type, const Document& text, void* into, Object& owner) {
    bool single =
        type.kind <= Kind::Text || type.kind == Kind::Custom || type.kind == Kind::Link || type.kind == Kind::Asset;
    // Enumerations are exempt, as a list of members is allowed there.
    if (single && type.kind != Kind::Enum && text.shape != Shape::Text) return bad(text, "a single value");
    auto* first = text.text.data();
    auto* last = first + text.text.size();
    switch (type.kind) {
    case Kind::Bool:
        if (text.text != "true" && text.text != "false") return bad(text, "true or false");
        *static_cast<bool*>(into) = text.text == "true";
        return;
    case Kind::Int: {
        std::int64_t value = 0, kept = 0;
        // The whole text has to be used up: '12px' stops at the p and is refused, and so is an
        // empty text, where first equals last.
        if (std::from_chars(first, last, value).ptr != last || first == last) return bad(text, "a whole number");
        // A trial in kept shows whether the value fits before the field is touched: 300 in 8
        // unsigned bits comes back as 44 and is refused.
        storeInteger(type, &kept, value);
        if (loadInteger(type, &kept) != value)
            return bad(text, fmt::format("a whole number of {} bits", type.size * 8));
        storeInteger(type, into, value);
        return;
    }
    case Kind::Float: {
        double value = 0;
        if (std::from_chars(first, last, value).ptr != last || first == last) return bad(text, "a number");
        if (type.size == 4) *static_cast<float*>(into) = float(value);
        else *static_cast<double*>(into) = value;
        return;
    }
    case Kind::Text: *static_cast<std::string*>(into) = text.text; return;
    case Kind::Enum: return readEnumeration(type, text, into);
    case Kind::Custom:
        if (!type.as<TextOps>().parse(into, text.text)) bad(text, fmt::format("a {}", type.name));
        else if (auto target = type.as<TextOps>().target; !target.empty() && text.text != "none")
            _library.laterReferences.push_back({fmt::format("{}.yaml:{}", _path, text.line), text.text, target});
        return;
    case Kind::Record: return readRecord(type, text, into, owner);
    case Kind::List: {
        auto& ops = type.as<ListOps>();
        // What the file writes replaces the defaults instead of adding to them, and a value that
        // is not a list counts as a list of one: 'sizes: 3' gives [3].
        ops.clear(into);
        if (text.shape != Shape::List) read(*type.item, text, ops.add(into), owner);
        else
            for (auto& item : text.items) read(*type.item, item, ops.add(into), owner);
        return;
    }
    case Kind::Map: return readMap(type, text, into, owner);
    case Kind::Optional: return read(*type.item, text, type.as<OptionalOps>().set(into), owner);
    case Kind::Link: return readLink(type, text, *static_cast<Handle*>(into), owner);
    case Kind::Asset: return readAsset(type, text, *static_cast<Handle*>(into));
    case Kind::Event: {
        auto& event = *static_cast<AuthoredEvent*>(into);
        event.bindings.clear();
        if (!owner.info().is(infoOf<Component>())) return report(text.line, "only components have events to bind");
        auto& component = static_cast<Component&>(owner);
        if (text.shape == Shape::List)
            for (auto& one : text.items) bindEvent(type.as<EventOps>(), one, event, component);
        else if (text.text != "none") bindEvent(type.as<EventOps>(), text, event, component);
        return;
    }
    default: report(text.line, fmt::format("'{}' cannot be authored", text.key));
    }
}

void TemplateLoader::readEnumeration(const Type& type, const Document& text, void* into) {
    std::int64_t value = 0;
    // Members are joined bit by bit: a list of two members worth 1 and 4 stores 5, a single one
    // stores its own value, an empty list 0. An unknown name is reported and adds nothing.
    auto add = [&](const Document& one) {
        if (auto* found = type.enumerators().find(one.text)) value |= found->value;
        else
            report(text.line, fmt::format("{} has no member '{}'{}", type.enumerators().type, one.text,
                                          nearest(one.text, type.enumerators().declared)));
    };
    if (text.shape == Shape::List)
        for (auto& one : text.items) add(one);
    else add(text);
    storeInteger(type, into, value);
}

void TemplateLoader::readRecord(const Type& type, const Document& text, void* into, Object& owner) {
    if (text.shape == Shape::Text && !text.text.empty()) return bad(text, fmt::format("the fields of a {}", type.name));
    for (auto& entry : text.items) {
        const Field* field = nullptr;
        // Climbs from the type to its bases and stops at the first level that has the name, so a
        // derived field hides one of its base. Offsets count from the start of the whole record,
        // for base fields too.
        for (auto* level = &type; level && !field; level = level->base)
            for (auto& one : level->ownFields())
                if (isCalled(one, entry.key)) field = &one;
        if (field) read(*field->type, entry, static_cast<char*>(into) + field->offset, owner);
        else
            report(entry.line,
                   fmt::format("{} has no field '{}'{}", type.name, entry.key, nearest(entry.key, type.ownFields())));
    }
}

void TemplateLoader::readMap(const Type& type, const Document& text, void* into, Object& owner) {
    if (text.shape == Shape::Text && !text.text.empty()) return bad(text, "entries of the form 'key: value'");
    auto& ops = type.as<MapOps>();
    ops.clear(into);
    for (auto& entry : text.items) {
        // The key is read like a value, into a string or into 64 zeroed bytes; a key that is not
        // text must therefore fit into 64 bytes and need no more than 16-byte alignment.
        std::string textKey;
        alignas(16) char otherKey[64] = {};
        void* key = type.key->kind == Kind::Text ? static_cast<void*>(&textKey) : otherKey;
        Document keyText;
        keyText.shape = Shape::Text;
        keyText.line = entry.line;
        keyText.key = text.key;
        keyText.text = entry.key;
        read(*type.key, keyText, key, owner);
        read(*type.item, entry, ops.add(into, key), owner);
    }
}

void TemplateLoader::readLink(const Type& type, const Document& text, Handle& into, Object& owner) {
    if (text.text == "none") return into.set(nullptr);
    if (!owner.info().is(infoOf<Component>()))
        return report(text.line, fmt::format("'{}': a data asset can't refer to a node", text.key));
    auto* target = targetOf(type);
    auto* node = findFrom(static_cast<Component&>(owner).object(), text.text, text.line);
    if (!node) return report(text.line, fmt::format("{}: there is no node '{}'", text.key, text.text));
    if (auto* object = part(*node, target)) into.set(object);
    else
        report(text.line, fmt::format("{}: '{}' has no {}", text.key, text.text,
                                      target ? target->name : type.as<LinkOps>().target));
}

void TemplateLoader::readAsset(const Type& type, const Document& text, Handle& into) {
    // Marked here as well, because loadAsset reads without setField; otherwise bindSingles would
    // fill a field written as 'none'.
    _given.insert(&into);
    if (text.text == "none") return into.set(nullptr);
    auto* target = targetOf(type);
    if (!target)
        return report(text.line, fmt::format("{}: {} is no described type", text.key, type.as<LinkOps>().target));
    try {
        into.set(&_library.load(*target, text.text));
    } catch (const std::exception& error) { report(text.line, fmt::format("{}: {}", text.key, error.what())); }
}

// ---- events --------------------------------------------------------------------------------------------------------
// "Popup.Yes", "Close", "Tabs.Select(2)": the nearest component upwards that has the operation, or one that is named.
void TemplateLoader::bindEvent(const EventOps& event, const Document& text, AuthoredEvent& into, Component& owner) {
    std::string_view target = text.text;
    std::optional<std::string_view> constant;
    // 'Tabs.Select(2)' has 14 characters with the bracket at 11, so the constant is the 14 - 11 -
    // 2 = 1 character from 12 on, '2'. The brackets come off first, as a dot in a constant like
    // 1.5 would else be taken for the one before the operation. 'Close()' has an empty constant,
    // which is not the same as none.
    if (auto open = target.find('('); open != target.npos && target.ends_with(')')) {
        constant = target.substr(open + 1, target.size() - open - 2);
        target = target.substr(0, open);
    }
    auto dot = target.rfind('.');
    auto name = dot == target.npos ? target : target.substr(dot + 1);
    target = dot == target.npos ? std::string_view{} : target.substr(0, dot);

    auto operationOf = [&](Component& component) -> const Operation* {
        auto& operations = component.info().operations;
        auto at = std::ranges::find(operations, name, &Operation::name);
        return at == operations.end() ? nullptr : &*at;
    };
    std::vector<Component*> candidates;
    // A type name takes precedence over a node's; the first such component upwards is the only
    // candidate, even if it lacks the operation.
    if (auto* type = findObjectInfo(target)) {
        for (auto* at = &owner.object(); at && candidates.empty(); at = at->parent())
            if (auto* component = at->find(*type)) candidates.push_back(component);
    } else if (!target.empty()) {
        auto* node = findFrom(owner.object(), target, text.line);
        if (!node) return report(text.line, fmt::format("{}: there is no node or component '{}'", text.key, target));
        for (auto& component : node->components()) candidates.push_back(component.get());
    } else {
        // Stops at the first node upwards where another component has the operation; two of them
        // on that node are ambiguous. The owner itself is left out, so it can be bound only by
        // naming it or its node.
        for (auto* at = &owner.object(); at && candidates.empty(); at = at->parent())
            for (auto& component : at->components())
                if (component.get() != &owner && operationOf(*component)) candidates.push_back(component.get());
        if (candidates.size() > 1)
            return report(text.line, fmt::format("{}: '{}' could be {}.{} or {}.{}: write one of them", text.key, name,
                                                 candidates[0]->info().name, name, candidates[1]->info().name, name));
    }

    for (auto* component : candidates) {
        auto* operation = operationOf(*component);
        if (!operation) continue;
        Binding binding;
        binding.target.set(component);
        binding.operation = operation;
        // Without a constant the arguments come from the event, and the operation may take fewer
        // than it gives, as long as they are its first ones: an event with (int, string) fits an
        // operation with (int). The count is compared first, so equal does not read past the
        // event's list.
        if (constant) {
            if (!readConstant(*operation, *constant, text, *component, binding)) return;
        } else if (operation->count > event.count
                   || !std::equal(operation->parameters, operation->parameters + operation->count, event.parameters))
            return report(text.line, fmt::format("{}: {}.{} needs an argument that the event does not give", text.key,
                                                 component->info().name, name));
        _library.bound.insert(operation);
        into.bindings.push_back(std::move(binding));
        return;
    }
    std::vector<Operation> known;
    for (auto* component : candidates)
        known.insert(known.end(), component->info().operations.begin(), component->info().operations.end());
    report(text.line, fmt::format("{}: there is no operation '{}'{}", text.key, text.text, nearest(name, known)));
}

// Reads the constant in the type of the single parameter. False means that no binding is made; a
// value that can't be read is reported by read and still gives true, and finish then fails the
// load.
bool TemplateLoader::readConstant(const Operation& operation, std::string_view constant, const Document& text,
                                  Component& component, Binding& into) {
    auto fail = [&](std::string what) {
        report(text.line, fmt::format("{}: {}.{} {}", text.key, component.info().name, operation.name, what));
        return false;
    };
    if (operation.count != 1) return fail(fmt::format("takes {} arguments, not one", operation.count));
    auto& type = *operation.parameters[0];
    // Text needs a string; the other permitted kinds share one std::int64_t, whose 8 bytes read
    // fills from the start in the parameter's own type.
    if (type.kind == Kind::Text) into.constant = std::make_shared<std::string>();
    else if (type.kind <= Kind::Float || type.kind == Kind::Enum) into.constant = std::make_shared<std::int64_t>();
    else return fail("takes no constant");
    Document value = text;
    value.text = constant;
    read(type, value, into.constant.get(), component);
    return true;
}

}
