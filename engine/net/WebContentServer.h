#pragma once

#include "engine/scene/ContentCache.h"

namespace tindlewick::net {

/// New content of a folder on a web server, such as http://127.0.0.1:7350/content.
class WebContentServer : public ContentServer {
public:
    explicit WebContentServer(std::string address) : _address(std::move(address)) {}
    Promise<std::string> fetch(std::string name, std::function<void(std::int64_t)> arrived) override;

private:
    std::string _address;
};

}
