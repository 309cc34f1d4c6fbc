#include "engine/base/Type.h"
#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace tindlewick {

Enumerators readEnumerators(std::string_view type, std::string_view text, std::string_view wire, const EnumSlot* slots,
                            std::size_t count) {
    Enumerators result{type, {}, {}};
    std::int64_t next = 0;
    for (std::size_t i = 0; i < count; ++i) {
        auto item = text.substr(0, text.find(','));
        text.remove_prefix(std::min(text.size(), item.size() + 1));
        item.remove_prefix(std::min(item.find_first_not_of(" \t\n"), item.size()));
        auto value = slots[i].given ? slots[i].value : next;
        next = value + 1;
        result.declared.push_back({item.substr(0, item.find_first_of(" \t=")), value});
    }
    for (std::size_t i = 0; !wire.empty(); ++i) {
        auto item = wire.substr(0, wire.find(' '));
        wire.remove_prefix(std::min(wire.size(), item.size() + 1));
        result.wire.push_back({item, result.declared.at(i).value});
    }
    return result;
}
std::string_view Enumerators::name(std::int64_t value, bool onWire) const {
    for (auto& one : onWire && !wire.empty() ? wire : declared)
        if (one.value == value) return one.name;
    return {};
}
const Enumerators::One* Enumerators::find(std::string_view name) const {
    for (auto& one : wire)
        if (one.name == name) return &one;
    for (auto& one : declared)
        if (one.name == name) return &one;
    return nullptr;
}

// Little-endian, as all our devices are.
void storeInteger(const Type& type, void* to, std::int64_t value) { std::memcpy(to, &value, type.size); }
std::int64_t loadInteger(const Type& type, const void* from) {
    std::int64_t value = 0;
    std::memcpy(&value, from, type.size);
    if (type.isUnsigned || type.size == 8) return value;
    int unused = 64 - int(type.size) * 8;
    return std::int64_t(std::uint64_t(value) << unused) >> unused;
}

}    // namespace tindlewick
