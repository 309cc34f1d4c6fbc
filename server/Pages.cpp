/*
 * Builds HTML replies from form files and reads what such a form posts back. The constructor keeps
 * the lines that belong to the state and sets title and content into the shared frame, unescaped,
 * as they come from the server's own files. Text from elsewhere goes in through fill, which
 * escapes it, and reply comes last because it moves the text out.
 */
#include "server/Pages.h"

#include "engine/base/Files.h"
#include "engine/base/Replace.h"
#include "engine/net/BrowserListener.h"

#include <sstream>

namespace tindlewick::server {

static std::string languageOf(const HttpCall& call) {
    // A language that isn't named is at npos, the largest position, so English wins when neither
    // is there.
    auto german = call.languages.find("de"), english = call.languages.find("en");
    return german < english ? "de" : "en";
}

// The commas on both sides make only whole names match: "paid" is in "open,paid", but "pai" isn't.
static bool isIn(std::string_view states, std::string_view state) {
    return fmt::format(",{},", states).find(fmt::format(",{},", state)) != std::string::npos;
}

Page::Page(const World& world, const HttpCall& call, std::string_view name, std::string_view state)
    : _language(languageOf(call)) {
    const auto forms = world.settings().content / "forms";
    std::istringstream lines(readFile(forms / fmt::format("{}-{}.html", name, _language)));
    std::string title, content;
    std::getline(lines, title);
    for (std::string line; std::getline(lines, line);) {
        std::string_view shown = line;
        if (shown.starts_with('@')) {
            const auto end = std::min(shown.find(' '), shown.size());
            if (!isIn(shown.substr(1, end - 1), state)) continue;
            shown.remove_prefix(end);
        }
        content.append(shown) += '\n';
    }
    _text = readFile(forms / "frame.html");
    replaceAll(_text, "{language}", _language);
    replaceAll(_text, "{title}", title);
    replaceAll(_text, "{content}", content);
}

Page& Page::fill(std::string_view place, std::string_view text) {
    std::string plain;
    for (char c : text)
        if (c == '<') plain += "&lt;";
        else if (c == '&') plain += "&amp;";
        else if (c == '"') plain += "&quot;";
        else plain += c;
    replaceAll(_text, place, plain);
    return *this;
}

HttpReply Page::reply() && { return {200, std::move(_text), "text/html; charset=utf-8"}; }

std::string formField(const HttpCall& call, std::string_view name) {
    auto sent = call.body;
    // A plus stands for a space in a posted form; one that was typed arrives as %2B and isn't
    // touched here.
    std::ranges::replace(sent, '+', ' ');
    for (auto& [key, value] : net::queryOf("?" + sent))
        if (key == name) return value;
    return {};
}

}
