/*
 * Holds a value that differs by language as a table and a key's identifier, and looks it up only
 * when GetValue is called, so a change of the selected locale shows at the next call. parse and
 * print carry the reference from and to text. The Describe specialization hands these two and a
 * copy to the type description as functions on untyped pointers.
 */
#pragma once

#include "engine/localization/LocalizationTable.h"

namespace tindlewick::localization {

/// One text, sprite or other value that differs by language: a table and the identifier of a key in it.
/// In a template it is written as "Table/Key".
template <class Table, class Value> class LocalizedReference {
public:
    LocalizedReference() = default;
    LocalizedReference(Table* table, Guid guid) : _guid(guid), _table(table) {}

    // Needs a table, so ask IsEmpty first. A null locale means the selected one. An identifier
    // that the table lacks gives a fallback value, not an error.
    Value GetValue(const Locale* locale = nullptr) const { return _table->TranslateWithGuid(_guid, locale); }
    // Looks at the table alone: a reference with a table and an unknown identifier does not count
    // as empty.
    bool IsEmpty() const { return !_table; }
    void SetGuid(Guid guid) { _guid = guid; }
    Guid guid() const { return _guid; }
    Table* table() const { return _table.get(); }

    /// "HUD/EndTurn", or "none". Refuses what no table has.
    static bool parse(std::string_view text, LocalizedReference& reference);
    void print(std::string& out) const;
    friend bool operator==(const LocalizedReference&, const LocalizedReference&) = default;

private:
    Guid _guid;
    Ref<Table> _table;
};

using LocalizedString = LocalizedReference<LocalizationStringTable, std::string>;
using LocalizedAsset = LocalizedReference<LocalizationAssetTable, Ref<Object>>;
using LocalizedPrefab = LocalizedReference<LocalizationPrefabTable, Ref<SceneObject>>;

}

namespace tindlewick {
using localization::LocalizedString;

template <class Table, class Value> struct Describe<localization::LocalizedReference<Table, Value>> {
    using Reference = localization::LocalizedReference<Table, Value>;
    static constexpr TextOps ops{
        [](void* value, std::string_view text) { return Reference::parse(text, *static_cast<Reference*>(value)); },
        [](const void* value, std::string& out) { static_cast<const Reference*>(value)->print(out); },
        [](void* to, const void* from) { *static_cast<Reference*>(to) = *static_cast<const Reference*>(from); }};
    static constexpr Type type() {
        auto t = plain<Reference>(Kind::Custom);
        // ops is static, so this pointer outlives the function.
        t.ops = &ops;
        t.name = "key of the localized tables, as in 'HUD/EndTurn'";
        return t;
    }
};
}
