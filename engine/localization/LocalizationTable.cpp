/*
 * Finds a table's keys by name or by identifier and turns stored text into what the player reads.
 * addKey derives the identifier from the table's id and the key; both positionOf lookups lead to
 * the position that the keys, the identifiers and the translations of each language share. A
 * missing key gives -1, which ends in a fallback value, except in KeyToGuid, which throws.
 */
#include "engine/base/Application.h"
#include "engine/base/Replace.h"
#include "engine/base/Screen.h"
#include "engine/localization/LocalizationSettings.h"

namespace tindlewick::localization {

DATA_ASSET(Locale, DataAsset)
DATA_ASSET(LocalizationTable, DataAsset)
LOCALIZATION_TABLE(LocalizationStringTable)
LOCALIZATION_TABLE(LocalizationAssetTable)
LOCALIZATION_TABLE(LocalizationPrefabTable)

namespace {

// The same key has the same identifier on every device and in every version.
Guid identOf(std::string_view table, std::string_view key) {
    // Both halves take in the same letters and differ only in their start values. Another
    // constant, separator or order would give the same key another identifier.
    Guid guid;
    std::uint64_t halves[2]{0xcbf29ce484222325, 0x9e3779b97f4a7c15};
    for (auto part : {table, std::string_view("/"), key})
        for (unsigned char letter : part)
            for (auto& half : halves) half = (half ^ letter) * 0x100000001b3 ^ half >> 29;
    std::memcpy(guid.bytes.data(), halves, sizeof halves);
    return guid;
}

}

int LocalizationTable::positionOf(std::string_view key) const {
    auto found = std::ranges::find(keys, key);
    return found == keys.end() ? -1 : int(found - keys.begin());
}

int LocalizationTable::positionOf(Guid guid) const {
    // A remembered position counts only while keyIdents still holds this identifier there;
    // otherwise the list is searched again. Absent identifiers are not remembered.
    if (auto known = _positions.find(guid);
        known != _positions.end() && known->second < int(keyIdents.size()) && keyIdents[known->second] == guid)
        return known->second;
    auto found = std::ranges::find(keyIdents, guid);
    if (found == keyIdents.end()) return -1;
    return _positions[guid] = int(found - keyIdents.begin());
}

Guid LocalizationTable::KeyToGuid(std::string_view key) const {
    auto position = positionOf(key);
    if (position < 0) throw std::out_of_range(fmt::format("the table '{}' has no key '{}'", id, key));
    return keyIdents.at(position);
}

void LocalizationTable::addKey(std::string key) {
    // The table's id has to be set by now, as it goes into the identifier. The key is hashed
    // before the next line moves it away.
    keyIdents.push_back(identOf(id, key));
    keys.push_back(std::move(key));
}

const Locale* LocalizationTable::selectedLocale() { return &LocalizationSettings::Instance().selectedLocale(); }

// "<Tap|Click> an item": the first is for fingers, the second for a mouse.
static void chooseByDevice(std::string& text) {
    const bool isTouch = Application::current().get<Screen>().isTouch;
    for (std::size_t bar = 0; (bar = text.find('|', bar)) != text.npos;) {
        const auto start = text.rfind('<', bar), end = text.find('>', bar);
        if (start == text.npos || end == text.npos) return;
        // In "<Tap|Click> an item" the bar is at 4 and the brackets are at 0 and 10: a touch
        // screen takes letters 1 to 3, "Tap", and the search goes on at 3.
        const auto chosen = isTouch ? text.substr(start + 1, bar - start - 1) : text.substr(bar + 1, end - bar - 1);
        text.replace(start, end - start + 1, chosen);
        bar = start + chosen.size();
    }
}

std::string TranslationStringTable::Translate(int index) const {
    auto text = TranslationTableOf::Translate(index);
    chooseByDevice(text);
    replaceAll(text, "\\n", "\n");
    return text;
}

}
