#pragma once

#include "engine/base/Each.h"
#include "engine/base/Map.h"

#include <array>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// One description of a type serves JSON, templates and copies. The tables are constants; all that walks over them is
// ordinary code, compiled once.
//
//     struct Pawn { Guid id; PawnType type{}; Box<Attack> last; FIELDS(id, (type, byName), last) };
//     ENUM(Rarity, std::int32_t, Common = 0, Uncommon, Rare)
namespace tindlewick {

enum class Kind : std::uint8_t {
    Bool,
    Int,
    Float,
    Text,
    Enum,
    Record,
    List,
    Map,
    Optional,
    Custom,
    Raw,
    Link,
    Asset,
    Event
};

struct Type;
struct Enumerators;

struct Field {
    std::string_view name;
    const Type* type;
    std::uint32_t offset;
    bool byName;
};

// Containers without their element type. `add` appends an element and returns it; of a map it takes the key.
struct ListOps {
    void* (*add)(void*);
    void (*clear)(void*);
    std::size_t (*size)(const void*);
    void* (*data)(void*);
};
struct MapOps {
    void* (*add)(void*, const void* key);
    void (*clear)(void*);
    std::size_t (*size)(const void*);
    const void* (*keyAt)(const void*, std::size_t);
    void* (*valueAt)(void*, std::size_t);
};
struct OptionalOps {
    void* (*set)(void*);
    void (*reset)(void*);
    void* (*get)(void*);
};
struct TextOps {
    bool (*parse)(void*, std::string_view);
    void (*print)(const void*, std::string&);
    void (*assign)(void* to, const void* from);
    std::string_view target{};    // the full name of the type that the text is a path to, if it is one
};

struct Type {
    Kind kind{};
    bool isUnsigned = false;
    bool isNumber = false;    // a Custom that JSON writes without quotes
    std::uint32_t size = 0;
    const Type* item = nullptr;    // element, value, or what an optional holds
    const Type* key = nullptr;
    const void* ops = nullptr;    // one of the above, by kind
    const Field* fields = nullptr;
    std::uint32_t fieldCount = 0;
    const Type* base = nullptr;
    const Enumerators& (*enumerators)() = nullptr;
    std::string_view name{};

    template <class Ops> const Ops& as() const { return *static_cast<const Ops*>(ops); }
    std::span<const Field> ownFields() const { return {fields, fieldCount}; }
};

/// Of an Int or Enum, whatever its size.
void storeInteger(const Type& type, void* to, std::int64_t value);
std::int64_t loadInteger(const Type& type, const void* from);

template <class T> struct Describe;
template <class T> inline constinit const Type typeOf = Describe<T>::type();

// ---- names of types -------------------------------------------------------------------------------------------
template <class T> constexpr std::string_view fullTypeName() {
    std::string_view text = __PRETTY_FUNCTION__;
    text.remove_prefix(text.find("T = ") + 4);
    text.remove_suffix(1);
    return text;
}
template <class T> constexpr std::string_view typeName() {
    auto text = fullTypeName<T>();
    if (auto colon = text.rfind(':'); colon != text.npos) text.remove_prefix(colon + 1);
    return text;
}

// ---- fields ---------------------------------------------------------------------------------------------------
constexpr std::string_view plainName(std::string_view name) {
    if (name.starts_with('_')) name.remove_prefix(1);
    if (name.ends_with('_')) name.remove_suffix(1);
    return name;
}
// What a FIELDS line says of a member beside its name: FIELDS(id, (type, byName), (mover, as("pawn")))
struct FieldMark {
    bool byName = false;
    std::string_view key{};    // where it differs from the member's name
};
inline constexpr FieldMark byName{true};    // this enumeration is written as its name
constexpr FieldMark as(std::string_view key, FieldMark mark = {}) { return {mark.byName, key}; }

template <class Member> constexpr Field field(std::string_view name, std::size_t offset, FieldMark mark = {}) {
    return {mark.key.empty() ? plainName(name) : mark.key, &typeOf<Member>, static_cast<std::uint32_t>(offset),
            mark.byName};
}
struct NoBase {};

#define TW_FIELD(item) TW_CAT(TW_FIELD_, TW_MARKED(item))(item)
#define TW_FIELD_0(member) ::tindlewick::field<decltype(Self::member)>(#member, offsetof(Self, member)),
#define TW_FIELD_1(item) TW_FIELD_2 item
#define TW_FIELD_2(member, mark)                                                                                       \
    ::tindlewick::field<decltype(Self::member)>(#member, offsetof(Self, member), ::tindlewick::mark),
#define FIELDS_OF(Base, ...)                                                                                           \
    friend struct ::tindlewick::Access;                                                                                \
    void hasFields() const;                                                                                            \
    using DescribedBase = Base;                                                                                        \
    template <class Self> static constexpr auto describeFields() {                                                     \
        return std::array{__VA_OPT__(TW_EACH(TW_FIELD, __VA_ARGS__))::tindlewick::Field{}};                            \
    }
#define FIELDS(...) FIELDS_OF(::tindlewick::NoBase, __VA_ARGS__)

struct Access {    // so that a FIELDS line may stand among private members
    template <class T> static constexpr auto fields() { return T::template describeFields<T>(); }
    template <class T> static constexpr auto operations() { return T::template describeOperations<T>(); }
    // The class that holds the line: an inherited line must not count twice.
    template <class Owner> static Owner* ownerOf(void (Owner::*)() const);
    template <class T> static constexpr bool hasFields() {
        if constexpr (requires { &T::hasFields; }) return std::is_same_v<decltype(ownerOf(&T::hasFields)), T*>;
        else return false;
    }
    template <class T> static constexpr bool hasOperations() {
        if constexpr (requires { &T::hasOperations; }) return std::is_same_v<decltype(ownerOf(&T::hasOperations)), T*>;
        else return false;
    }
    template <class T> using Base = typename T::DescribedBase;
};
template <class T> inline constexpr auto fieldsOf = Access::fields<T>();

template <class T> constexpr Type plain(Kind kind) { return {.kind = kind, .size = sizeof(T)}; }

// ---- enumerations ---------------------------------------------------------------------------------------------
// ENUM(Rarity, std::int32_t, Common = 0, Uncommon, Rare) declares the enumeration and its names.
struct Enumerators {
    struct One {
        std::string_view name;
        std::int64_t value;
    };
    std::string_view type;
    std::vector<One> declared;
    std::vector<One> wire;    // names that differ on the wire
    std::string_view name(std::int64_t value, bool onWire = false) const;
    const One* find(std::string_view name) const;
};
struct EnumSlot {
    std::int64_t value = 0;
    bool given = false;
    constexpr EnumSlot() = default;
    constexpr EnumSlot(std::int64_t v) : value(v), given(true) {}
};
Enumerators readEnumerators(std::string_view type, std::string_view text, std::string_view wire, const EnumSlot* slots,
                            std::size_t count);

#define ENUM(Name, Base, ...) ENUM_WIRE(Name, Base, "", __VA_ARGS__)
#define ENUM_WIRE(Name, Base, wire, ...)                                                                               \
    enum class Name : Base { __VA_ARGS__ };                                                                            \
    template <class TwEnum> const ::tindlewick::Enumerators& describeEnumerators(TwEnum)                               \
        requires std::is_same_v<TwEnum, Name>                                                                          \
    {                                                                                                                  \
        struct TwSlots {                                                                                               \
            ::tindlewick::EnumSlot __VA_ARGS__;                                                                        \
        };                                                                                                             \
        static const auto all = [] {                                                                                   \
            TwSlots twSlots;                                                                                           \
            return ::tindlewick::readEnumerators(#Name, #__VA_ARGS__, wire,                                            \
                                                 reinterpret_cast<const ::tindlewick::EnumSlot*>(&twSlots),            \
                                                 sizeof twSlots / sizeof(::tindlewick::EnumSlot));                     \
        }();                                                                                                           \
        return all;                                                                                                    \
    }
template <class T> const Enumerators& enumeratorsOf() { return describeEnumerators(T{}); }

// ---- what a field may hold ------------------------------------------------------------------------------------
template <class T>
concept Described = Access::hasFields<T>();

template <class T> struct Describe {
    static constexpr Type type() {
        if constexpr (std::is_enum_v<T>) {
            auto t = plain<T>(Kind::Enum);
            t.enumerators = enumeratorsOf<T>;
            t.isUnsigned = std::is_unsigned_v<std::underlying_type_t<T>>;
            return t;
        } else {
            static_assert(Described<T>, "this type has no FIELDS line");
            auto t = plain<T>(Kind::Record);
            t.fields = fieldsOf<T>.data();
            t.fieldCount = fieldsOf<T>.size() - 1;    // the last one only keeps the list of an empty record valid
            if constexpr (!std::is_same_v<Access::Base<T>, NoBase>) t.base = &typeOf<Access::Base<T>>;
            t.name = typeName<T>();
            return t;
        }
    }
};
template <> struct Describe<bool> {
    static constexpr Type type() { return plain<bool>(Kind::Bool); }
};
template <> struct Describe<float> {
    static constexpr Type type() { return plain<float>(Kind::Float); }
};
template <> struct Describe<double> {
    static constexpr Type type() { return plain<double>(Kind::Float); }
};
template <> struct Describe<std::string> {
    static constexpr Type type() { return plain<std::string>(Kind::Text); }
};
template <class T>
    requires std::is_integral_v<T>
struct Describe<T> {
    static constexpr Type type() {
        auto t = plain<T>(Kind::Int);
        t.isUnsigned = std::is_unsigned_v<T>;
        return t;
    }
};

template <class T> struct Describe<std::vector<T>> {
    using List = std::vector<T>;
    static constexpr ListOps ops{[](void* list) -> void* { return &static_cast<List*>(list)->emplace_back(); },
                                 [](void* list) { static_cast<List*>(list)->clear(); },
                                 [](const void* list) { return static_cast<const List*>(list)->size(); },
                                 [](void* list) -> void* { return static_cast<List*>(list)->data(); }};
    static constexpr Type type() {
        auto t = plain<List>(Kind::List);
        t.item = &typeOf<T>;
        t.ops = &ops;
        return t;
    }
};
template <class K, class V> struct Describe<Map<K, V>> {
    using M = Map<K, V>;
    static constexpr MapOps ops{
        [](void* map, const void* key) -> void* { return &static_cast<M*>(map)->slot(*static_cast<const K*>(key)); },
        [](void* map) { static_cast<M*>(map)->clear(); },
        [](const void* map) { return static_cast<const M*>(map)->size(); },
        [](const void* map, std::size_t i) -> const void* { return &static_cast<const M*>(map)->begin()[i].first; },
        [](void* map, std::size_t i) -> void* { return &static_cast<M*>(map)->begin()[i].second; }};
    static constexpr Type type() {
        auto t = plain<M>(Kind::Map);
        t.key = &typeOf<K>;
        t.item = &typeOf<V>;
        t.ops = &ops;
        return t;
    }
};
template <class T, class O> struct DescribeOptional {
    static constexpr OptionalOps ops{[](void* o) -> void* { return &static_cast<O*>(o)->emplace(); },
                                     [](void* o) { static_cast<O*>(o)->reset(); },
                                     [](void* o) -> void* {
                                         auto& value = *static_cast<O*>(o);
                                         return value ? &*value : nullptr;
                                     }};
    static constexpr Type type() {
        auto t = plain<O>(Kind::Optional);
        t.item = &typeOf<T>;
        t.ops = &ops;
        return t;
    }
};
template <class T> struct Describe<std::optional<T>> : DescribeOptional<T, std::optional<T>> {};

// An optional that may hold the record it is a field of: copied like a value.
template <class T> class Box {
public:
    Box() = default;
    Box(T value) : _value(std::make_unique<T>(std::move(value))) {}
    Box(const Box& other) : _value(other._value ? std::make_unique<T>(*other._value) : nullptr) {}
    Box(Box&&) noexcept = default;
    Box& operator=(Box other) noexcept {
        _value = std::move(other._value);
        return *this;
    }
    T& emplace() { return *(_value = std::make_unique<T>()); }
    void reset() { _value.reset(); }
    explicit operator bool() const { return _value != nullptr; }
    T& operator*() { return *_value; }
    const T& operator*() const { return *_value; }
    const T* operator->() const { return _value.get(); }

private:
    std::unique_ptr<T> _value;
};
template <class T> struct Describe<Box<T>> : DescribeOptional<T, Box<T>> {};

// A value that travels as one text: a GUID, a big integer, a decimal. It has parse and print.
template <class T>
    requires requires(T& t, std::string& s) {
        { T::parse(std::string_view{}, t) } -> std::same_as<bool>;
        t.print(s);
    }
struct Describe<T> {
    static constexpr TextOps ops{
        [](void* value, std::string_view text) { return T::parse(text, *static_cast<T*>(value)); },
        [](const void* value, std::string& out) { static_cast<const T*>(value)->print(out); },
        [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); }};
    static constexpr Type type() {
        auto t = plain<T>(Kind::Custom);
        t.ops = &ops;
        t.name = typeName<T>();
        t.isNumber = requires { T::isNumber; };
        return t;
    }
};

}    // namespace tindlewick
