#include "engine/base/ObjectInfo.h"

#include <deque>
#include <map>
#include <mutex>
#include <typeindex>
#include <unordered_map>

namespace tindlewick {
namespace {

struct Registry {
    std::deque<ObjectInfo> all;
    std::map<std::string_view, ObjectInfo*> byFullName;
    std::map<std::string_view, ObjectInfo*> byShortName;    // none where two share it
    std::unordered_map<std::type_index, ObjectInfo*> byId;
    std::once_flag linked;
};
Registry& registry() {
    static Registry all;
    return all;
}

bool mayLink(const Type& type, int depth = 0) {
    switch (type.kind) {
    case Kind::Link:
    case Kind::Event: return true;
    case Kind::List:
    case Kind::Map:
    case Kind::Optional: return mayLink(*type.item, depth);
    case Kind::Record:
        for (auto& field : type.ownFields())
            if (depth < 8 && mayLink(*field.type, depth + 1)) return true;
        return type.base && mayLink(*type.base, depth);
    default: return false;
    }
}

ObjectInfo* find(const std::map<std::string_view, ObjectInfo*>& map, std::string_view name) {
    auto found = map.find(name);
    return found == map.end() ? nullptr : found->second;
}

void link(ObjectInfo& info, std::map<ObjectInfo*, bool>& done) {
    if (std::exchange(done[&info], true)) return;
    auto& described = *info.described;
    if (auto* base = find(registry().byFullName, described.baseName); base && base != &info) {
        link(*base, done);
        info.base = base;
        info.fields = base->fields;
        info.operations = base->operations;
        info.companion = base->companion;
    }
    if (!described.companion.empty()) info.companion = find(registry().byShortName, described.companion);
    info.fields.insert(info.fields.end(), described.fields.begin(), described.fields.end());
    info.operations.insert(info.operations.end(), described.operations.begin(), described.operations.end());
    for (auto& field : info.fields) {
        auto kind = field.type->kind;
        if (mayLink(*field.type)) info.links.push_back(field);
        else if (kind <= Kind::Float || kind == Kind::Enum) {
            if (!info.bytes.empty() && info.bytes.back().offset + info.bytes.back().size == field.offset)
                info.bytes.back().size += field.type->size;
            else info.bytes.push_back({field.offset, field.type->size});
        } else info.values.push_back(field);
    }
}

// Once, at the first question: by then all the program's types have told of themselves.
Registry& linkedRegistry() {
    auto& all = registry();
    std::call_once(all.linked, [&] {
        std::map<ObjectInfo*, bool> done;
        for (auto& info : all.all) link(info, done);
    });
    return all;
}

}

RegisterObjectType::RegisterObjectType(const ObjectType& type) {
    auto& all = registry();
    auto shortName = type.name.substr(type.name.rfind(':') + 1);
    auto& info = all.all.emplace_back();
    info.described = &type;
    info.name = shortName;
    all.byFullName[type.name] = &info;
    all.byId[*type.id] = &info;
    if (auto [at, fresh] = all.byShortName.emplace(shortName, &info); !fresh) at->second = nullptr;
}

const ObjectInfo* findObjectInfo(std::string_view name) {
    auto& all = linkedRegistry();
    if (auto* info = find(all.byShortName, name)) return info;
    if (auto* info = find(all.byFullName, name)) return info;
    if (name.find("::") != name.npos)    // "hud::Level"
        for (auto& [full, info] : all.byFullName)
            if (full.ends_with(name) && full[full.size() - name.size() - 1] == ':') return info;
    return nullptr;
}

const ObjectInfo& infoOf(const std::type_info& type) {
    auto& all = linkedRegistry();
    auto found = all.byId.find(type);
    if (found == all.byId.end())
        throw std::logic_error(std::string(type.name()) + " has no COMPONENT or DATA_ASSET line");
    return *found->second;
}

std::vector<const ObjectInfo*> allObjectInfos() {
    std::vector<const ObjectInfo*> all;
    for (auto& info : linkedRegistry().all) all.push_back(&info);
    return all;
}

}
