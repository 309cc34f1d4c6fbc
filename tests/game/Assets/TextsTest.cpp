/*
 * Compares the English and German tables of texts key by key. A table found in any language folder
 * is read in both languages, and a key must stand in both with the same placeholders. The wording
 * is free; the sorted lists of marks are what has to match.
 */
#include "engine/base/Document.h"
#include "engine/scene/Library.h"

#include <gtest/gtest.h>

namespace tindlewick {

// "{amount}", "[COMP]", and the marks of rich text, in any order.
static std::vector<std::string> placeholders(const std::string& text) {
    std::vector<std::string> found;
    // The search goes on right after the opening character, and repeats are kept: "Pay {amount}
    // <b>now</b>" gives "</b>", "<b>" and "{amount}" once sorted.
    for (std::size_t at = 0; (at = text.find_first_of("{[<", at)) != text.npos; ++at) {
        auto end = text.find_first_of("}]>", at);
        if (end == text.npos) continue;
        auto mark = text.substr(at, end - at + 1);
        found.push_back(mark.find('|') == mark.npos ? mark : "<|>");    // words for a finger and for a mouse
    }
    std::ranges::sort(found);
    return found;
}

TEST(Texts, EveryLanguageSaysTheSameThings) {
    FolderSource assets(ASSETS_FOLDER);
    auto read = [&](std::string path) {
        std::map<std::string, std::string> texts;
        // A missing file reads as an empty table, so every key of the other language is reported.
        if (auto file = assets.read(path))
            for (auto& entry : readYaml(*file).items) texts[entry.key] = entry.text;
        return texts;
    };
    std::set<std::string> tables;
    // "Texts/en/Menu.yaml" gives "/Menu.yaml", since "Texts/" has 6 characters. A file has to lie
    // in a folder below Texts/, or substr throws.
    for (auto& path : assets.list())
        if (path.starts_with("Texts/")) tables.insert(path.substr(path.find('/', 6)));
    ASSERT_FALSE(tables.empty());
    for (auto& table : tables) {
        auto english = read("Texts/en" + table), german = read("Texts/de" + table);
        for (auto& [key, text] : english) {
            if (!german.contains(key)) ADD_FAILURE() << "Texts/de" << table << " lacks " << key;
            else EXPECT_EQ(placeholders(text), placeholders(german[key])) << "Texts/de" << table << ": " << key;
            EXPECT_FALSE(text.empty()) << "Texts/en" << table << ": " << key;
        }
        for (auto& [key, text] : german)
            if (!english.contains(key)) ADD_FAILURE() << "Texts/en" << table << " lacks " << key;
    }
}

}
