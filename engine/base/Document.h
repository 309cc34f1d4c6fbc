#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace tindlewick {

/// A text file as a tree that remembers its lines: what every loader of authored data reads.
struct Document {
    enum class Shape { Empty, Text, List, Map };
    Shape shape = Shape::Empty;
    int line = 0;
    std::string key;    // of an entry of a map
    std::string tag;    // "Image+Button" of "!Image+Button"
    std::string text;
    std::vector<Document> items;    // of a list, or the entries of a map, in order

    const Document* find(std::string_view name) const;
};
struct DocumentError {
    int line;
    std::string what;
};

Document readYaml(std::string_view text);    ///< throws DocumentError

}
