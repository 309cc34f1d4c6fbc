#pragma once

#include "engine/base/Guid.h"
#include "engine/scene/Library.h"

#include <unordered_map>

namespace tindlewick::localization {

/// A language. Two are the same when they are the same object.
class Locale : public DataAsset {
public:
    const std::string& id() const { return _id; }              ///< "en"
    const std::string& name() const { return _name; }          ///< in the language itself: "English"
    const std::string& culture() const { return _culture; }    ///< of what the shaper and the case rules need: "tr-TR"

private:
    friend class LocalizationSettings;
    std::string _id = "en", _name, _culture;
    FIELDS(_id, _name, _culture)
};

/// The values of one table in one language, in the order of the table's keys.
class TranslationTable : public DataAsset {
public:
    std::string id;
    Ref<Locale> locale;
    virtual void AddDefaultEntry() {}
};
template <class T> class TranslationTableOf : public TranslationTable {
public:
    std::vector<T> translations;
    T fallback{};    ///< for a position that has no entry
    void AddDefaultEntry() override { translations.emplace_back(); }
    virtual T Translate(int index) const {
        return index < 0 || index >= int(translations.size()) ? fallback : translations[index];
    }
};

class LocalizationTable : public DataAsset {
public:
    std::string id;
    std::vector<std::string> keys;
    std::vector<Guid> keyIdents;    ///< of each key, at its position

    Guid KeyToGuid(std::string_view key) const;    ///< throws when there is no such key
    void addKey(std::string key);                  ///< its identifier follows from its name
    virtual TranslationTable* GetTranslationTable(const Locale* locale) const = 0;
    virtual TranslationTable& AddLocale(Locale& locale) = 0;
    virtual void FillLocales(const std::vector<Asset<Locale>>& locales) = 0;    ///< from its file

protected:
    int positionOf(std::string_view key) const;    // -1: absent
    int positionOf(Guid guid) const;
    static const Locale* selectedLocale();

private:
    mutable std::unordered_map<Guid, int> _positions;    // as far as they were asked for
};

/// A table whose values are a T, by key, by identifier or by position; in the language of now, or another one.
template <class T> class LocalizedValues : public LocalizationTable {
public:
    T fallback{};    ///< for a language without a table
    T Translate(std::string_view key, const Locale* locale = nullptr) const { return at(positionOf(key), locale); }
    T TranslateWithGuid(Guid guid, const Locale* locale = nullptr) const { return at(positionOf(guid), locale); }
    T Translate(int index, const Locale* locale = nullptr) const { return at(index, locale); }

protected:
    virtual T at(int position, const Locale* locale) const = 0;
};

/// Keys, and a translation table for each language. There is no fallback to another language.
/// As a file: "values: {Banner: {en: Pictures/banner, de: Pictures/banner-de}}".
template <class Table, class T> class LocalizationTableOf : public LocalizedValues<T> {
public:
    using Files = LocalizationTableOf;
    using Value = T;
    std::vector<Pin<Table>> translationTables;

    virtual T GetDefaultValue() const { return {}; }
    static Pin<Table> CreateTranslationTable() { return Create<Table>(); }
    Table* GetTranslationTable(const Locale* locale) const override {
        for (auto& table : translationTables)
            if (table->locale.get() == locale) return table.get();
        return nullptr;
    }
    Table& AddLocale(Locale& locale) override {
        auto table = CreateTranslationTable();
        table->id = this->id;
        table->locale = &locale;
        table->translations.assign(this->keys.size(), GetDefaultValue());
        translationTables.push_back(table);
        return *table;
    }

protected:
    T at(int position, const Locale* locale) const override {
        auto* table = GetTranslationTable(locale ? locale : this->selectedLocale());
        return table ? table->Translate(position) : this->fallback;
    }

private:
    void FillLocales(const std::vector<Asset<Locale>>& locales) override {
        for (auto& [key, byLocale] : _values) this->addKey(key);
        for (auto& locale : locales) {
            auto& translations = AddLocale(*locale).translations;
            std::size_t position = 0;
            for (auto& [key, byLocale] : _values) {
                if (auto* value = byLocale.find(locale->id())) translations[position] = *value;
                ++position;
            }
        }
    }
    Map<std::string, Map<std::string, T>> _values;
    FIELDS(_values)
};

class TranslationStringTable : public TranslationTableOf<std::string> {
public:
    std::string Translate(int index) const override;    ///< \n in a stored text is a new line
};
class TranslationAssetTable : public TranslationTableOf<Ref<Object>> {};
class TranslationPrefabTable : public TranslationTableOf<Ref<SceneObject>> {};

class LocalizationStringTable : public LocalizationTableOf<TranslationStringTable, std::string> {};
class LocalizationAssetTable : public LocalizationTableOf<TranslationAssetTable, Ref<Object>> {};
class LocalizationPrefabTable : public LocalizationTableOf<TranslationPrefabTable, Ref<SceneObject>> {};

/// In the source file of a kind of table.
#define LOCALIZATION_TABLE(Table)                                                                                      \
    DATA_ASSET(Table::Files, LocalizationTable)                                                                        \
    DATA_ASSET(Table, Table::Files)

}
