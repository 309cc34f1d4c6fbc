#include "engine/base/Json.h"
#include <boost/json.hpp>
#include <charconv>
#include <cmath>
#include <cstring>
#include <fmt/format.h>

namespace tindlewick {
namespace {

char lower(char c) { return c >= 'A' && c <= 'Z' ? char(c | 32) : c; }
bool sameLetters(std::string_view a, std::string_view b) {
    if (a.size() != b.size()) return false;
    for (std::size_t i = 0; i < a.size(); ++i)
        if (lower(a[i]) != lower(b[i])) return false;
    return true;
}

namespace json = boost::json;

void writeText(std::string_view text, std::string& out) {
    out += '"';
    for (auto start = text.begin();;) {
        auto p = start;
        while (p != text.end() && *p != '"' && *p != '\\' && static_cast<unsigned char>(*p) >= 0x20) ++p;
        out.append(start, p);
        if (p == text.end()) break;
        switch (*p) {
        case '"': out += "\\\""; break;
        case '\\': out += "\\\\"; break;
        case '\n': out += "\\n"; break;
        case '\r': out += "\\r"; break;
        case '\t': out += "\\t"; break;
        default: out += fmt::format("\\u{:04x}", static_cast<unsigned char>(*p));
        }
        start = p + 1;
    }
    out += '"';
}
template <class N> void writeNumber(N value, std::string& out) {
    char buffer[64];
    out.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr);
}
template <class N> void writeFloat(N value, std::string& out) {
    if (!std::isfinite(value)) {
        out += "null";
        return;
    }
    fmt::format_to(std::back_inserter(out), "{}", value);    // std::to_chars writes 100000 as 1e+05
}

// As the library's own, which writes 1.5 as 1.5E0.
std::string textOf(const json::value& value) {
    std::string out;
    auto separated = [&](char open, char close, auto& items, auto write) {
        out += open;
        for (auto& item : items) {
            if (&item != &*items.begin()) out += ',';
            write(item);
        }
        out += close;
    };
    switch (value.kind()) {
    case json::kind::double_: writeFloat(value.get_double(), out); break;
    case json::kind::string: writeText(value.get_string(), out); break;
    case json::kind::array: separated('[', ']', value.get_array(), [&](auto& item) { out += textOf(item); }); break;
    case json::kind::object:
        separated('{', '}', value.get_object(), [&](auto& item) {
            writeText(item.key(), out);
            out += ':' + textOf(item.value());
        });
        break;
    default: out = json::serialize(value);
    }
    return out;
}

// Walks a parsed tree along the description. The path in an error is built on the way out.
class Reader {
public:
    static void read(const Type& type, const json::value& from, void* into) {
        if (from.is_null()) {    // null is "not given": an optional becomes empty, the rest keeps its default
            if (type.kind == Kind::Optional) type.as<OptionalOps>().reset(into);
            return;
        }
        switch (type.kind) {
        case Kind::Bool:
            if (!from.is_bool()) fail("true or false", from);
            *static_cast<bool*>(into) = from.get_bool();
            return;
        case Kind::Int: storeInteger(type, into, integer(type, from)); return;
        case Kind::Enum:
            storeInteger(type, into, from.is_string() ? enumerator(type, from.get_string()) : integer(type, from));
            return;
        case Kind::Float: {
            if (!from.is_number()) fail("a number", from);
            auto value = from.to_number<double>();
            if (type.size == 4) *static_cast<float*>(into) = float(value);
            else *static_cast<double*>(into) = value;
            return;
        }
        case Kind::Text:
            if (!from.is_string()) fail("a text", from);
            static_cast<std::string*>(into)->assign(std::string_view(from.get_string()));
            return;
        case Kind::Custom: {
            auto text = from.is_string() ? std::string(from.get_string()) : textOf(from);
            if (!type.as<TextOps>().parse(into, text)) fail(type.name, from);
            return;
        }
        case Kind::Record: record(type, from, into); return;
        case Kind::List: {
            if (!from.is_array()) fail("a list", from);
            auto& ops = type.as<ListOps>();
            ops.clear(into);
            std::size_t i = 0;
            for (auto& item : from.get_array())
                within([&] { return fmt::format("[{}]", i); },
                       [&] {
                           read(*type.item, item, ops.add(into));
                           ++i;
                       });
            return;
        }
        case Kind::Map: {
            if (!from.is_object()) fail("an object", from);
            auto& ops = type.as<MapOps>();
            ops.clear(into);
            for (auto& [name, item] : from.get_object())
                within([&] { return "." + std::string(name); },
                       [&] {
                           std::string textKey;
                           alignas(16) char other[64] = {};
                           void* key = type.key->kind == Kind::Text ? static_cast<void*>(&textKey) : other;
                           readKey(*type.key, name, key);
                           read(*type.item, item, ops.add(into, key));
                       });
            return;
        }
        case Kind::Optional: read(*type.item, from, type.as<OptionalOps>().set(into)); return;
        case Kind::Raw: static_cast<RawJson*>(into)->text = textOf(from); return;
        default: throw JsonError(": this type does not travel as JSON");
        }
    }

private:
    [[noreturn]] static void fail(std::string_view expected, const json::value& found) {
        auto text = textOf(found);
        throw JsonError(
            fmt::format(": expected {}, found {}", expected, text.size() > 40 ? text.substr(0, 40) + "..." : text));
    }
    template <class Step, class Run> static void within(Step step, Run run) {
        try {
            run();
        } catch (const JsonError& e) { throw JsonError(step() + e.what()); }
    }
    static std::int64_t integer(const Type& type, const json::value& from) {
        boost::system::error_code error;
        auto value = from.to_number<std::int64_t>(error);
        std::int64_t kept = 0;
        storeInteger(type, &kept, value);
        if (error || loadInteger(type, &kept) != value)
            fail(fmt::format("a whole number of {} bits", type.size * 8), from);
        return value;
    }
    static std::int64_t enumerator(const Type& type, std::string_view text) {
        auto& names = type.enumerators();
        if (auto* one = names.find(text)) return one->value;
        return number(text, fmt::format("a member of {}", names.type));
    }
    static std::int64_t number(std::string_view text, std::string_view expected) {
        std::int64_t value = 0;
        if (std::from_chars(text.data(), text.data() + text.size(), value).ptr != text.data() + text.size()
            || text.empty())
            fail(expected, json::string(text));
        return value;
    }
    static void readKey(const Type& type, std::string_view text, void* into) {
        if (type.kind == Kind::Text) static_cast<std::string*>(into)->assign(text);
        else if (type.kind == Kind::Enum) storeInteger(type, into, enumerator(type, text));
        else if (type.kind == Kind::Custom) {
            if (!type.as<TextOps>().parse(into, text)) fail(type.name, json::string(text));
        } else storeInteger(type, into, number(text, "a number as key"));
    }
    static void record(const Type& type, const json::value& from, void* into) {
        if (!from.is_object()) fail(type.name, from);
        // Servers send the keys in the order of the declaration: try the field after the last one first.
        const Type* lastType = &type;
        std::uint32_t next = 0;
        for (auto& [key, item] : from.get_object()) {
            const Field* field = nullptr;
            if (next < lastType->fieldCount && lastType->fields[next].name == key) field = &lastType->fields[next++];
            for (auto* t = &type; t && !field; t = t->base)
                for (std::uint32_t i = 0; i < t->fieldCount && !field; ++i)
                    if (sameLetters(t->fields[i].name, key)) {
                        field = &t->fields[i];
                        lastType = t;
                        next = i + 1;
                    }
            if (field)
                within([&] { return "." + std::string(field->name); },
                       [&] { read(*field->type, item, static_cast<char*>(into) + field->offset); });
        }
    }
};

void writeKey(const Type& type, const void* key, std::string& out) {
    std::string text;
    if (type.kind == Kind::Enum) {
        auto value = loadInteger(type, key);
        auto name = type.enumerators().name(value, true);
        if (name.empty()) writeNumber(value, text);
        else text = name;
    } else if (type.kind == Kind::Text) text = *static_cast<const std::string*>(key);
    else if (type.kind == Kind::Custom) type.as<TextOps>().print(key, text);
    else writeNumber(loadInteger(type, key), text);
    writeText(text, out);
}
void writeFields(const Type& type, const char* from, char& separator, std::string& out) {
    if (type.base) writeFields(*type.base, from, separator, out);
    for (auto& field : type.ownFields()) {
        out += std::exchange(separator, ',');
        writeText(field.name, out);
        out += ':';
        writeJson(*field.type, from + field.offset, out, field.byName);
    }
}

}    // namespace

void readJson(std::string_view text, const Type& type, void* into) {
    json::monotonic_resource pool;
    json::parse_options options;
    options.max_depth = 256;    // 32 by default: an attack that sets off five others is deeper
    boost::system::error_code error;
    json::stream_parser parser({}, options);
    parser.reset(&pool);    // the tree lives in the pool: twice as fast
    auto read = parser.write_some(text.data(), text.size(), error);
    if (!error) parser.finish(error);
    if (error) {
        auto before = text.substr(0, read);
        auto line = std::ranges::count(before, '\n') + 1;
        throw JsonError(
            fmt::format("line {}, column {}: {}", line, read - (before.rfind('\n') + 1) + 1, error.message()));
    }
    auto tree = parser.release();
    try {
        Reader::read(type, tree, into);
    } catch (const JsonError& e) { throw JsonError(std::string(type.name) + e.what()); }
}

void writeJson(const Type& type, const void* value, std::string& out, bool byName) {
    switch (type.kind) {
    case Kind::Bool: out += *static_cast<const bool*>(value) ? "true" : "false"; return;
    case Kind::Int: writeNumber(loadInteger(type, value), out); return;
    case Kind::Enum: {
        auto number = loadInteger(type, value);
        if (byName) writeKey(type, value, out);
        else writeNumber(number, out);
        return;
    }
    case Kind::Float:
        if (type.size == 4) writeFloat(*static_cast<const float*>(value), out);
        else writeFloat(*static_cast<const double*>(value), out);
        return;
    case Kind::Text: writeText(*static_cast<const std::string*>(value), out); return;
    case Kind::Custom: {
        std::string text;
        type.as<TextOps>().print(value, text);
        if (type.isNumber) out += text;
        else writeText(text, out);
        return;
    }
    case Kind::Record: {
        char separator = '{';
        writeFields(type, static_cast<const char*>(value), separator, out);
        if (separator == '{') out += '{';
        out += '}';
        return;
    }
    case Kind::List: {
        auto& ops = type.as<ListOps>();
        auto* at = static_cast<const char*>(ops.data(const_cast<void*>(value)));
        out += '[';
        for (std::size_t i = 0, n = ops.size(value); i < n; ++i) {
            if (i) out += ',';
            writeJson(*type.item, at + i * type.item->size, out, byName);
        }
        out += ']';
        return;
    }
    case Kind::Map: {
        auto& ops = type.as<MapOps>();
        out += '{';
        for (std::size_t i = 0, n = ops.size(value); i < n; ++i) {
            if (i) out += ',';
            writeKey(*type.key, ops.keyAt(value, i), out);
            out += ':';
            writeJson(*type.item, ops.valueAt(const_cast<void*>(value), i), out, byName);
        }
        out += '}';
        return;
    }
    case Kind::Optional:
        if (auto* held = type.as<OptionalOps>().get(const_cast<void*>(value))) writeJson(*type.item, held, out, byName);
        else out += "null";
        return;
    case Kind::Raw: out += static_cast<const RawJson*>(value)->text; return;
    default: throw JsonError("this type does not travel as JSON");
    }
}

}    // namespace tindlewick
