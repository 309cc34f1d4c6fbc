#pragma once
// Records to and from JSON by their FIELDS line.
#include "engine/base/Type.h"
#include <stdexcept>

namespace tindlewick {

struct JsonError : std::runtime_error {
    using runtime_error::runtime_error;
};

void readJson(std::string_view text, const Type& type, void* into);
void writeJson(const Type& type, const void* value, std::string& out, bool byName = false);

template <class T> T fromJson(std::string_view text) {
    T value{};
    readJson(text, typeOf<T>, &value);
    return value;
}
template <class T> std::string toJson(const T& value) {
    std::string out;
    writeJson(typeOf<T>, &value, out);
    return out;
}

// JSON that no record describes: kept as its text.
struct RawJson {
    std::string text = "null";
};
template <> struct Describe<RawJson> {
    static constexpr Type type() { return plain<RawJson>(Kind::Raw); }
};

}    // namespace tindlewick
