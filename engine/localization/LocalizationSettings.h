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
    void readTexts();

    std::vector<Asset<Locale>> _locales;
    std::vector<Pin<LocalizationTable>> _tables;
    Ref<Locale> _selectedLocale;
    Pin<Locale> _ownLocale;
    bool _isRead = false;
    FIELDS(_locales)
};

/// "HUD/EndTurn" in the language of now. For what the game says without a label; a key that is missing shows itself.
std::string translated(std::string_view path);

}
