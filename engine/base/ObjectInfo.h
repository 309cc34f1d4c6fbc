#pragma once

#include "engine/base/Object.h"
#include "engine/base/Type.h"

#include <typeinfo>

namespace tindlewick {

/// What a template may bind to an event.
struct Operation {
    std::string_view name;
    const Type* const* parameters;
    std::uint32_t count;
    void (*call)(Object&, void* const* arguments);
};

/// A type as its COMPONENT or DATA_ASSET line describes it: constant data.
struct ObjectType {
    std::string_view name;    // full
    std::string_view baseName;
    const std::type_info* id;
    std::span<const Field> fields;
    std::span<const Operation> operations;
    Pin<Object> (*create)();        // none for an abstract type
    std::string_view companion;     // a component that every node with this one has too: a widget's rectangle
    std::uint32_t overrides = 0;    // of a component: which steps of the frame it takes part in
};

/// The same with what it inherits, sorted by how it is copied.
struct ObjectInfo {
    const ObjectType* described = nullptr;
    std::string_view name;    // short
    const ObjectInfo* base = nullptr;
    const ObjectInfo* companion = nullptr;
    std::vector<Field> fields;    // inherited ones first
    std::vector<Operation> operations;

    struct Bytes {
        std::uint32_t offset, size;
    };
    std::vector<Bytes> bytes;     // numbers, flags, enumerations: runs that are copied as they are
    std::vector<Field> values;    // texts, lists, maps, records
    std::vector<Field> links;     // what may refer to an object of the copied tree, also inside lists and maps

    bool isAbstract() const { return !described->create; }
    bool is(const ObjectInfo& other) const {
        for (auto* type = this; type; type = type->base)
            if (type == &other) return true;
        return false;
    }
};

const ObjectInfo* findObjectInfo(std::string_view name);    ///< "TurnButton", or "hud::Level" where two have the name
const ObjectInfo& infoOf(const std::type_info& type);    ///< throws when the type has no COMPONENT or DATA_ASSET line
std::vector<const ObjectInfo*> allObjectInfos();
template <class T> const ObjectInfo& infoOf() {
    static const auto& info = infoOf(typeid(T));
    return info;
}

struct RegisterObjectType {
    explicit RegisterObjectType(const ObjectType& type);
};

// ---- references as fields ----------------------------------------------------------------------------------------
struct LinkOps {
    std::string_view target;    // full name: T may be incomplete where the field is described
    bool isOptional = false;
};

template <class T> struct Describe<Ref<T>> {
    static constexpr LinkOps ops{fullTypeName<T>()};
    static constexpr Type type() {
        auto t = plain<Ref<T>>(Kind::Link);
        t.ops = &ops;
        return t;
    }
};
template <class T> struct Describe<Maybe<T>> {
    static constexpr LinkOps ops{fullTypeName<T>(), true};
    static constexpr Type type() {
        auto t = plain<Maybe<T>>(Kind::Link);
        t.ops = &ops;
        return t;
    }
};
template <class T> struct Describe<Asset<T>> {
    static constexpr LinkOps ops{fullTypeName<T>()};
    static constexpr Type type() {
        auto t = plain<Asset<T>>(Kind::Asset);
        t.ops = &ops;
        return t;
    }
};
template <class... A> inline constexpr std::array<const Type*, sizeof...(A) + 1> typesOf{&typeOf<A>..., nullptr};

// ---- OPERATIONS(Show, Hide) ---------------------------------------------------------------------------------------
template <auto operation> struct OperationCall;
template <class T, class R, class... A, R (T::*operation)(A...)> struct OperationCall<operation> {
    static constexpr auto& parameters = typesOf<std::remove_cvref_t<A>...>;
    static void call(Object& object, void* const* arguments) {
        [&]<std::size_t... i>(std::index_sequence<i...>) {
            (void)arguments;
            (void)(static_cast<T&>(object).*operation)(*static_cast<std::remove_cvref_t<A>*>(arguments[i])...);
        }(std::index_sequence_for<A...>{});
    }
    static constexpr Operation describe(std::string_view name) { return {name, parameters.data(), sizeof...(A), call}; }
};
#define TW_OPERATION(name) ::tindlewick::OperationCall<&Self::name>::describe(#name),
#define OPERATIONS(...)                                                                                                \
    friend struct ::tindlewick::Access;                                                                                \
    void hasOperations() const;                                                                                        \
    template <class Self> static constexpr auto describeOperations() {                                                 \
        return std::array{TW_EACH(TW_OPERATION, __VA_ARGS__)};                                                         \
    }

// ---- COMPONENT(Class, Base), DATA_ASSET(Class, Base): in the source file -------------------------------------------
template <class T> inline constexpr auto operationsOf = Access::operations<T>();
template <class T> constexpr std::uint32_t overridesOf() { return 0; }    // components say more

template <class T, class Base> constexpr ObjectType describeObject(std::uint32_t overrides) {
    static_assert(std::is_base_of_v<Base, T>);
    ObjectType type{fullTypeName<T>(), fullTypeName<Base>(), &typeid(T), {}, {}, nullptr, {}, overrides};
    if constexpr (Access::hasFields<T>()) type.fields = {fieldsOf<T>.data(), fieldsOf<T>.size() - 1};
    if constexpr (Access::hasOperations<T>()) type.operations = operationsOf<T>;
    if constexpr (requires { T::companion; }) type.companion = T::companion;
    if constexpr (std::is_default_constructible_v<T>)
        type.create = []() -> Pin<Object> {
            // Fields are found by their distance from the Object: it must come first among the bases.
            auto made = Create<T>();
            if (static_cast<void*>(static_cast<Object*>(made.get())) != static_cast<void*>(made.get()))
                throw std::logic_error("the component base must be the first one");
            return made;
        };
    return type;
}
template <class T, class Base> inline const ObjectType objectTypeOf = describeObject<T, Base>(0);
#define DATA_ASSET(Class, Base)                                                                                        \
    static const ::tindlewick::RegisterObjectType TW_CAT(registerObjectType,                                           \
                                                         __COUNTER__)(::tindlewick::objectTypeOf<Class, Base>);

}
