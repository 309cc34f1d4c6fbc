#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

namespace tindlewick {

/// Fills in whatever stands for `what` in a text. What was filled in isn't searched again.
inline void replaceAll(std::string& text, std::string_view what, std::string_view with) {
    if (what.empty()) return;
    for (std::size_t at = 0; (at = text.find(what, at)) != text.npos; at += with.size())
        text.replace(at, what.size(), with);
}
inline std::string filled(std::string text, std::initializer_list<std::pair<std::string_view, std::string>> values) {
    for (auto& [what, with] : values) replaceAll(text, what, with);
    return text;
}

}
