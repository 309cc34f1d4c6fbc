#pragma once

#include "server/Listener.h"
#include "server/World.h"

namespace tindlewick::server {

/// A page that the server itself fills in, from server/data/forms, in the first of the browser's languages that we
/// have. Its first line is the title. A line that begins with "@open,paid " is only there in these states.
class Page {
public:
    Page(const World& world, const HttpCall& call, std::string_view name, std::string_view state);
    const std::string& language() const { return _language; }
    Page& fill(std::string_view place, std::string_view text);    ///< as text: nothing in it becomes markup
    HttpReply reply() &&;

private:
    std::string _language, _text;
};

/// What the buttons and fields of a page sent.
std::string formField(const HttpCall& call, std::string_view name);

}
