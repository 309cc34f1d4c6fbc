/*
 * Turns references into "Table/Key" text and back: parse goes from key to identifier through the
 * tables of LocalizationSettings, and print goes from identifier to key.
 */
#include "engine/localization/LocalizationSettings.h"

namespace tindlewick::localization {

template <class Table, class Value>
bool LocalizedReference<Table, Value>::parse(std::string_view text, LocalizedReference& reference) {
    // Cleared first, so text that is refused leaves an empty reference.
    reference = {};
    if (text.empty() || text == "none") return true;
    // The last slash divides: "Menu/HUD/EndTurn" is the key "EndTurn" in the table "Menu/HUD".
    auto slash = text.rfind('/');
    if (slash == text.npos) return false;
    auto* table = LocalizationSettings::Instance().table<Table>(text.substr(0, slash));
    auto key = text.substr(slash + 1);
    if (!table || std::ranges::find(table->keys, key) == table->keys.end()) return false;
    reference = {table, table->KeyToGuid(key)};
    return true;
}

template <class Table, class Value> void LocalizedReference<Table, Value>::print(std::string& out) const {
    if (IsEmpty()) out += "none";
    else if (auto at = std::ranges::find(_table->keyIdents, _guid); at != _table->keyIdents.end())
        out += _table->id + "/" + _table->keys[at - _table->keyIdents.begin()];
}

// The members are defined in this source file, so each kind in use has to be instantiated here to
// link.
template class LocalizedReference<LocalizationStringTable, std::string>;
template class LocalizedReference<LocalizationAssetTable, Ref<Object>>;
template class LocalizedReference<LocalizationPrefabTable, Ref<SceneObject>>;

}
