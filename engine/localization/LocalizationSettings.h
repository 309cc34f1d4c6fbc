#pragma once

#include "engine/localization/LocalizedReference.h"

namespace tindlewick::localization {

/// The offered languages, all tables, and the language that is spoken now.
/// Texts are files of "Key: text": assets/Texts/en/HUD.yaml is the English half of the table HUD.
class LocalizationSettings : public SingleAsset {
public:
    static LocalizationSettings& Instance();

    /// The first language, until somebody chooses. Assigning raises the event, the same language too.
    Locale& selectedLocale() const;
    void setSelectedLocale(Locale& locale);
    Event<Ref<Locale>> OnLocaleChanged;

    const std::vector<Asset<Locale>>& locales() const { return _locales; }
    Locale* findLocale(std::string_view id) const;

    template <class T = LocalizationStringTable> T* table(std::string_view id) const {
        for (auto& table : _tables)
            if (table->id == id)
                if (auto* found = dynamic_cast<T*>(table.get())) return found;
        return nullptr;
    }
    LocalizationTable& add(Pin<LocalizationTable> table);
    void forgetTexts();    ///< new ones have come: the next who asks reads them

    /// A value of the table with this name in the language of now; the fallback when there is no such table.
    template <class T = std::string, class Key>
    T Translate(std::string_view tableId, const Key& key, T fallback = {}) const {
        for (auto& table : _tables)
            if (table->id == tableId) {
                auto* typed = dynamic_cast<const LocalizedValues<T>*>(table.get());
                return typed ? typed->Translate(key) : fallback;
            }
        return fallback;
    }

private:
    friend std::string translated(std::string_view path);
    void readTexts();

    std::vector<Asset<Locale>> _locales;
    std::vector<Asset<LocalizationTable>> _localizationTables;    // besides the texts
    std::vector<Pin<LocalizationTable>> _tables;
    Ref<Locale> _selectedLocale;
    Pin<Locale> _ownLocale;
    bool _isRead = false;
    std::set<std::string, std::less<>> _missing;    // that were told of
    FIELDS(_locales, _localizationTables)
};

template <class Table, class Value>
bool LocalizedReference<Table, Value>::parse(std::string_view text, LocalizedReference& reference) {
    reference = {};
    if (text.empty() || text == "none") return true;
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

/// "HUD/EndTurn" in the language of now. For what the game says without a label; a key that is missing shows itself.
std::string translated(std::string_view path);

}
