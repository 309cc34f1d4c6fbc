/*
 * Prints a component type as template text, taking the defaults from an instance that it makes for
 * the purpose. skeletonOf checks the type and writes its tag; Skeleton::write then prints the
 * plain fields, and link turns a reference into a node of its own, whose component goes through
 * write again one step further in. Both append to the shared text, and _open holds the types being
 * written, which ends a chain of types that lead back to themselves.
 */
#include "engine/scene/Skeleton.h"

#include "engine/base/Json.h"
#include "engine/scene/Library.h"

namespace tindlewick {
namespace {

// With its namespaces, where two have the short name.
std::string_view templateName(const ObjectInfo& type) {
    // The short name serves only if looking it up leads back to this very type.
    return findObjectInfo(type.name) == &type ? type.name : type.described->name;
}

class Skeleton {
public:
    std::string text;

    void write(const ObjectInfo& component, const std::string& indent) {
        _open.push_back(&component);
        auto made = component.described->create();
        std::string nodes;
        for (auto& field : component.fields) {
            if (field.type->kind == Kind::Link) {
                // link appends to text, so nodes takes its place for the call; that puts the
                // references after all plain values of the component.
                std::swap(text, nodes);
                link(field, indent);
                std::swap(text, nodes);
                continue;
            }
            auto value = valueOf(*field.type, reinterpret_cast<char*>(made.get()) + field.offset);
            if (!value.empty()) text += fmt::format("{}{}: {}\n", indent, nameOf(component, field), value);
        }
        text += nodes;
        _open.pop_back();
    }

private:
    static std::string authored(std::string_view name) {
        std::string text(name);
        text[0] = char(std::tolower(text[0]));
        return text;
    }
    // Where its companion has a field of this name too, the component has to be named.
    static std::string nameOf(const ObjectInfo& component, const Field& field) {
        auto* beside = component.companion;
        bool shared = beside && beside != &component
                      && std::ranges::find(beside->fields, field.name, &Field::name) != beside->fields.end();
        return shared ? fmt::format("{}.{}", component.name, authored(field.name)) : authored(field.name);
    }

    void link(const Field& field, const std::string& indent) {
        auto* target = findObjectInfo(field.type->as<LinkOps>().target);
        bool isNode = target == &infoOf<SceneObject>();
        // A type that is still being written further up becomes 'none': if A refers to B and B to
        // A, A prints a B node whose own A is 'none'.
        bool endless = std::ranges::find(_open, target) != _open.end();
        if (!target || (!isNode && target->isAbstract()) || endless) {
            text += fmt::format("{}{}: none\n", indent, authored(field.name));
            return;
        }
        std::string name(field.name);
        name[0] = char(std::toupper(name[0]));
        auto before = text.size();
        text += fmt::format("{}{}: !{}\n", indent, name, isNode ? "Node" : templateName(*target));
        auto head = text.size();
        if (!isNode) write(*target, indent + "  ");
        // Nothing was written below the tag, so the braces go in before its line break: 'Icon:
        // !Image' becomes 'Icon: !Image {}'.
        if (text.size() == head) text.insert(head - 1, " {}");
        else if (text.size() - before > 1'000'000)
            throw std::length_error("its references name each other without end");
    }

    std::string valueOf(const Type& type, void* value) {
        switch (type.kind) {
        case Kind::Bool:
        case Kind::Int:
        case Kind::Float: {
            std::string out;
            writeJson(type, value, out);
            return out == "null" ? "" : out;
        }
        case Kind::Text: return toJson(*static_cast<std::string*>(value));
        case Kind::Enum: return std::string(type.enumerators().name(loadInteger(type, value)));
        case Kind::Custom: {
            // What only a running game can name (a style of the theme) prints as nothing that could be read again.
            auto& asText = type.as<TextOps>();
            std::string out;
            asText.print(value, out);
            return out.empty() || !asText.parse(value, out) ? "" : toJson(out);
        }
        // A list that has elements by default prints nothing, so that its default stands; '[]'
        // would empty it.
        case Kind::List: return type.as<ListOps>().size(value) ? "" : "[]";
        // Written out, '[]' keeps the loader from asking for a node to take the entries from.
        case Kind::Map: return type.item && type.item->kind == Kind::Link ? "[]" : "";
        default: return {};
        }
    }

    std::vector<const ObjectInfo*> _open;    // from the root down, so that nothing contains itself
};

}

std::string skeletonOf(const ObjectInfo& component) {
    if (component.isAbstract() || !component.is(infoOf<Component>()))
        throw std::invalid_argument(fmt::format("'{}' is no component that can be made", component.name));
    Skeleton skeleton;
    skeleton.write(component, "");
    return fmt::format("!{}{}\n{}", templateName(component), skeleton.text.empty() ? " {}" : "", skeleton.text);
}

}
