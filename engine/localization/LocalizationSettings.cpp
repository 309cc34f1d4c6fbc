/*
 * Holds the languages and tables, and turns paths into text. The first call of Instance() reads
 * the yaml files, merges those of the same name across languages into one table, then appends the
 * tables that are assets. Lookups take the first table that fits, so a text table precedes an
 * asset table of the same id. After forgetTexts() the next Instance() reads again.
 */
#include "engine/localization/LocalizationSettings.h"

#include "engine/base/Document.h"

namespace tindlewick::localization {

DATA_ASSET(LocalizationSettings, SingleAsset)

LocalizationSettings& LocalizationSettings::Instance() {
    auto& settings = library().single<LocalizationSettings>();
    // The flag is set before the reading, so a call of Instance() from within it would not start
    // another.
    if (!std::exchange(settings._isRead, true)) settings.readTexts();
    return settings;
}

// A table has the keys of all languages, in the order of the first that has them.
void LocalizationSettings::readTexts() {
    if (_locales.empty()) {    // without settings, as in a test, whatever lies there is offered
        _ownLocale = Create<Locale>();
        _locales.push_back(Asset<Locale>(_ownLocale.get()));
    }
    auto source = library().source();
    if (!source) return;
    std::map<std::string, std::vector<std::pair<Locale*, Document>>> files;
    auto all = source->list();
    for (auto& locale : _locales)
        for (auto& path : all) {
            auto folder = "Texts/" + locale->id() + "/";
            if (!path.starts_with(folder) || !path.ends_with(".yaml")) continue;
            try {
                // "Texts/en/HUD.yaml" has 17 characters: less 9 for the folder and 5 for the
                // ending, the 3 of "HUD" remain.
                files[path.substr(folder.size(), path.size() - folder.size() - 5)].push_back(
                    {locale.get(), readYaml(*source->read(path))});
            } catch (const DocumentError& error) {
                throw AuthoringError(fmt::format("{}:{}: {}", path, error.line, error.what));
            }
        }
    for (auto& [name, languages] : files) {
        auto table = Create<LocalizationStringTable>();
        table->id = name;
        // All keys come first, since translations are stored by key position and every language
        // must share the same positions.
        for (auto& [locale, file] : languages)
            for (auto& entry : file.items)
                if (std::ranges::find(table->keys, entry.key) == table->keys.end()) table->addKey(entry.key);
        for (auto& [locale, file] : languages) {
            auto& translations = table->AddLocale(*locale).translations;
            for (std::size_t i = 0; i < table->keys.size(); ++i)
                if (auto* entry = file.find(table->keys[i])) translations[i] = entry->text;
        }
        _tables.push_back(table);
    }
    for (auto& table : _localizationTables) {
        // "Tables/Icons" gives "Icons"; without a slash, npos + 1 wraps to 0 and the whole path
        // stays.
        table->id = table->path().substr(table->path().rfind('/') + 1);
        table->FillLocales(_locales);
        _tables.push_back(Pin<LocalizationTable>(table.get()));
    }
}

LocalizationTable& LocalizationSettings::add(Pin<LocalizationTable> table) {
    _tables.push_back(table);
    return *table;
}

// Tables given to add() go too, and reading does not bring them back. The chosen language stays.
void LocalizationSettings::forgetTexts() {
    _tables.clear();
    _isRead = false;
}

Locale& LocalizationSettings::selectedLocale() const {
    if (_selectedLocale) return *_selectedLocale;
    if (_locales.empty()) throw std::logic_error("no language is offered");
    return *_locales[0];
}

void LocalizationSettings::setSelectedLocale(Locale& locale) {
    // Set before the event, because hearers translate during it.
    _selectedLocale = &locale;
    OnLocaleChanged(&locale);
}

Locale* LocalizationSettings::findLocale(std::string_view id) const {
    for (auto& locale : _locales)
        if (locale->id() == id) return locale.get();
    return nullptr;
}

std::string translated(std::string_view path) {
    LocalizedString text;
    // parse() also accepts "" and "none", but leaves the reference empty; these count as missing
    // here.
    if (LocalizedString::parse(path, text) && !text.IsEmpty()) return text.GetValue();
    // emplace succeeds only once per path, so repeated requests log a single error.
    if (LocalizationSettings::Instance()._missing.emplace(path).second) logError("There is no text '{}'", path);
    return std::string(path);
}

}
