/*
 * Turns message envelopes and single records into JSON text and back, driven by Type descriptions
 * instead of code for each struct. Writing goes straight into a string: write puts the cid and the
 * body's name around what Writer::record appends, and Writer recurses through the fields by Kind.
 * Reading first builds a Boost.JSON tree in a monotonic pool, then Reader walks tree and Type side
 * by side and stores values at field offsets in memory the caller owns. Input that doesn't fit
 * ends in FormatError, and the target may be half filled by then.
 */
#include "engine/net/GameServerMessages.h"

#include <boost/json.hpp>
#include <charconv>

namespace tindlewick::net {
namespace {
namespace json = boost::json;

// "matchId" is "match_id" on the wire.
void appendWireName(std::string_view name, std::string& out) {
    for (char c : name)
        if (c >= 'A' && c <= 'Z') out += {'_', char(c | 32)};
        else out += c;
}
bool isWireName(std::string_view name, std::string_view key) {
    std::size_t at = 0;
    for (char c : name) {
        if (c >= 'A' && c <= 'Z') {
            if (at >= key.size() || key[at++] != '_') return false;
            c = char(c | 32);
        }
        if (at >= key.size() || key[at++] != c) return false;
    }
    return at == key.size();
}

class Reader {
public:
    explicit Reader(Unknown unknown) : _unknown(unknown) {}
    void read(const Type& type, const json::value& from, void* into) const {
        // A null leaves the target as it was: a plain field keeps its default and an optional
        // stays empty. This has to come before the switch, or Kind::Optional would call set for
        // it.
        if (from.is_null()) return;
        switch (type.kind) {
        case Kind::Bool:
            if (!from.is_bool()) fail(from);
            *static_cast<bool*>(into) = from.get_bool();
            return;
        case Kind::Int:
        case Kind::Enum: storeInteger(type, into, integer(type, from)); return;
        case Kind::Float:
            if (!from.is_number()) fail(from);
            *static_cast<double*>(into) = from.to_number<double>();
            return;
        case Kind::Text: *static_cast<std::string*>(into) = text(from); return;
        case Kind::Custom:
            if (!type.as<TextOps>().parse(into, text(from))) fail(from);
            return;
        case Kind::Optional: read(*type.item, from, type.as<OptionalOps>().set(into)); return;
        case Kind::List: {
            if (!from.is_array()) fail(from);
            // add runs before the item is read, so a null in the array still takes up an element.
            // Nothing empties the list first, so callers should pass a fresh record.
            for (auto& item : from.get_array()) read(*type.item, item, type.as<ListOps>().add(into));
            return;
        }
        case Kind::Map: {
            if (!from.is_object()) fail(from);
            for (auto& [name, item] : from.get_object()) {
                std::string key(name);
                read(*type.item, item, type.as<MapOps>().add(into, &key));
            }
            return;
        }
        default: record(type, from, into);
        }
    }

private:
    [[noreturn]] static void fail(const json::value& found) {
        throw FormatError(fmt::format("a {} stands where something else belongs", json::to_string(found.kind())));
    }
    static std::string_view text(const json::value& from) {
        if (!from.is_string()) fail(from);
        return from.get_string();
    }
    // Takes both forms, since 64-bit numbers travel as texts: "42" and 42 give the same value.
    // from_chars must stop exactly at the end, so "42x" fails, as does an empty text; a number
    // with a fraction such as 1.5 fails through to_number's error.
    static std::int64_t integer(const Type& type, const json::value& from) {
        std::int64_t value = 0;
        if (from.is_string()) {
            auto digits = text(from);
            auto end = digits.data() + digits.size();
            if (digits.empty() || std::from_chars(digits.data(), end, value).ptr != end) fail(from);
        } else {
            boost::system::error_code error;
            value = from.to_number<std::int64_t>(error);
            if (error) fail(from);
        }
        // A trip through the field's own width finds what wouldn't fit. For a 32-bit field
        // 3000000000 comes back as -1294967296, differs from value and fails instead of being
        // stored cut short.
        std::int64_t kept = 0;
        storeInteger(type, &kept, value);
        if (loadInteger(type, &kept) != value) fail(from);
        return value;
    }
    void record(const Type& type, const json::value& from, void* into) const {
        if (!from.is_object()) fail(from);
        for (auto& [key, item] : from.get_object()) {
            const Field* found = nullptr;
            for (auto& field : type.ownFields())
                if (isWireName(field.name, key)) found = &field;
            // The offset counts from the start of the record, so into must point at an object of
            // exactly this type. Fields the JSON doesn't name are never touched.
            if (found) read(*found->type, item, static_cast<char*>(into) + found->offset);
            else if (_unknown == Unknown::Refused) throw FormatError(fmt::format("unknown field \"{}\"", key));
        }
    }
    Unknown _unknown;
};

// Decides what Defaults::LeftOut may omit. Default means zero or empty here, not the initializer
// in the struct: ChannelType::Room is 1 and is therefore written. A field with another initializer
// would read back differently if its zero were left out. Nested records fall to the last case and
// are written even when all their fields are empty.
bool isDefault(const Type& type, const void* value) {
    switch (type.kind) {
    case Kind::Bool: return !*static_cast<const bool*>(value);
    case Kind::Int:
    case Kind::Enum: return loadInteger(type, value) == 0;
    case Kind::Float: return *static_cast<const double*>(value) == 0;
    case Kind::Text: return static_cast<const std::string*>(value)->empty();
    case Kind::List: return type.as<ListOps>().size(value) == 0;
    case Kind::Map: return type.as<MapOps>().size(value) == 0;
    case Kind::Custom: {
        std::string text;
        type.as<TextOps>().print(value, text);
        return text.empty();
    }
    default: return false;
    }
}

// Appends to out and never clears it, so nested values and the envelope around them share one
// string.
struct Writer {
    std::string& out;
    Defaults defaults;

    void text(std::string_view text) const { out += json::serialize(json::string_view(text)); }
    void write(const Type& type, const void* value) const {
        switch (type.kind) {
        case Kind::Bool: out += *static_cast<const bool*>(value) ? "true" : "false"; return;
        case Kind::Int:
        case Kind::Enum:
            // Eight-byte integers go out in quotes, because many JSON readers keep numbers as
            // doubles, which are exact only up to 2^53. An opCode of 5 becomes "5", a 32-bit code
            // of 5 stays 5.
            if (type.size == 8) fmt::format_to(std::back_inserter(out), "\"{}\"", loadInteger(type, value));
            else fmt::format_to(std::back_inserter(out), "{}", loadInteger(type, value));
            return;
        case Kind::Float: fmt::format_to(std::back_inserter(out), "{}", *static_cast<const double*>(value)); return;
        case Kind::Text: return text(*static_cast<const std::string*>(value));
        case Kind::Custom:
            out += '"';    // Base64 needs no escapes
            type.as<TextOps>().print(value, out);
            out += '"';
            return;
        case Kind::Optional: return write(*type.item, type.as<OptionalOps>().get(const_cast<void*>(value)));
        case Kind::List: {
            auto& ops = type.as<ListOps>();
            auto* items = static_cast<const char*>(ops.data(const_cast<void*>(value)));
            out += '[';
            for (std::size_t i = 0; i < ops.size(value); ++i) {
                if (i) out += ',';
                // Elements are reached by their size alone, so a list type has to keep them side
                // by side in memory.
                write(*type.item, items + i * type.item->size);
            }
            out += ']';
            return;
        }
        case Kind::Map: {
            auto& ops = type.as<MapOps>();
            out += '{';
            for (std::size_t i = 0; i < ops.size(value); ++i) {
                if (i) out += ',';
                text(*static_cast<const std::string*>(ops.keyAt(value, i)));
                out += ':';
                write(*type.item, ops.valueAt(const_cast<void*>(value), i));
            }
            out += '}';
            return;
        }
        default: record(type, value);
        }
    }
    void record(const Type& type, const void* record) const {
        // The separator is '{' until a first field is written and ',' from then on. If it is still
        // '{' after the loop, no field was written and the brace is added there, which gives {}.
        char separator = '{';
        for (auto& field : type.ownFields()) {
            auto* value = static_cast<const char*>(record) + field.offset;
            // An empty optional is left out in both modes; a filled one is written even if it
            // holds false or an empty text.
            if (field.type->kind == Kind::Optional) {
                if (!field.type->as<OptionalOps>().get(const_cast<char*>(value))) continue;
            } else if (defaults == Defaults::LeftOut && isDefault(*field.type, value)) continue;
            out += std::exchange(separator, ',');
            out += '"';
            appendWireName(field.name, out);
            out += "\":";
            write(*field.type, value);
        }
        if (separator == '{') out += '{';
        out += '}';
    }
};

// The returned tree lives in the pool's memory, so the pool must outlive it. Callers declare the
// pool before the tree for this reason.
json::value parse(std::string_view text, json::storage_ptr pool) {
    boost::system::error_code error;
    auto tree = json::parse(text, error, std::move(pool));
    if (error) throw FormatError("no JSON: " + error.message());
    return tree;
}

struct BodyKind {
    const Type* type;
    void* (*make)(void* body);
};
template <class Body> struct BodyKinds;
template <class... T> struct BodyKinds<std::variant<std::monostate, T...>> {
    using Body = std::variant<std::monostate, T...>;
    // Row i belongs to alternative i + 1 of the variant, since monostate has no row. make puts a
    // fresh T into the body and returns its address for Reader to fill.
    static constexpr BodyKind all[] = {
        {&typeOf<T>, [](void* body) -> void* { return &static_cast<Body*>(body)->template emplace<T>(); }}...};
};

// A Ping with the cid 7 becomes {"cid":"7","ping":{}}. An empty cid is left out together with its
// comma, and index 0 means there is no body to write.
template <class M> std::string write(const M& message, Defaults defaults) {
    std::string out = "{";
    Writer writer{out, defaults};
    if (!message.cid.empty()) {
        out += "\"cid\":";
        writer.text(message.cid);
    }
    if (auto kind = message.body.index()) {
        fmt::format_to(std::back_inserter(out), "{}\"{}\":", message.cid.empty() ? "" : ",", M::names[kind]);
        std::visit(
            [&]<class T>(const T& body) {
                if constexpr (!std::is_same_v<T, std::monostate>) writer.record(typeOf<T>, &body);
            },
            message.body);
    }
    return out += '}';
}

template <class M> void read(std::string_view text, M& message, Unknown unknown) {
    constexpr std::string_view start = "\"cid\":\"";    // even of a text that is no JSON
    // Done before anything can throw, so the caller finds the cid in message even when parsing
    // fails. Only the first 64 characters are searched; after a good parse the cid of the envelope
    // replaces this one.
    if (auto at = text.substr(0, 64).find(start); at != text.npos) {
        auto cid = text.substr(at + start.size());
        message.cid = cid.substr(0, cid.find('"'));
    }
    json::monotonic_resource pool;
    auto tree = parse(text, &pool);
    if (!tree.is_object()) throw FormatError("an envelope is an object");
    for (auto& [key, item] : tree.get_object()) {
        if (key == "cid") {
            if (!item.is_string()) throw FormatError("a cid is a text");
            message.cid = std::string_view(item.get_string());
            continue;
        }
        auto name = std::ranges::find(M::names, std::string_view(key));
        // names[0] is the empty name of monostate, which an empty key must not select. Once a body
        // is set, a second one counts as unknown and is refused or skipped like any other.
        if (name != std::end(M::names) && name != std::begin(M::names) && message.body.index() == 0) {
            // rpc is names[1] and so takes row 0. make runs even when item is null, so
            // {"ping":null} still gives a Ping.
            auto& kind = BodyKinds<typename M::Body>::all[name - std::begin(M::names) - 1];
            Reader(unknown).read(*kind.type, item, kind.make(&message.body));
        } else if (unknown == Unknown::Refused) throw FormatError(fmt::format("unknown message \"{}\"", key));
    }
}

}

std::string writeRecord(const Type& type, const void* record, Defaults defaults) {
    std::string out;
    Writer{out, defaults}.record(type, record);
    return out;
}
void readRecord(std::string_view text, const Type& type, void* record, Unknown unknown) {
    json::monotonic_resource pool;
    Reader(unknown).read(type, parse(text, &pool), record);
}

std::string writeMessage(const ClientMessage& message) { return write(message, Defaults::Written); }
std::string writeMessage(const ServerMessage& message) { return write(message, Defaults::LeftOut); }
// What a client says is read strictly, what the server says leniently: a server can add fields and
// messages without breaking clients that don't know them.
void readMessage(std::string_view text, ClientMessage& message) { read(text, message, Unknown::Refused); }
void readMessage(std::string_view text, ServerMessage& message) { read(text, message, Unknown::Ignored); }

}
