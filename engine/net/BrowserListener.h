#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

namespace tindlewick {
class Application;
}
namespace tindlewick::net {

std::string percentDecoded(std::string_view text);
/// What an address asks behind its "?", in order. A name may come more than once.
using Query = std::vector<std::pair<std::string, std::string>>;
Query queryOf(std::string_view address);

/// Waits for this machine's own browser, which a page elsewhere sends back with an answer. Whatever it asks for, it
/// gets the same page, and the application hears the query.
class BrowserListener {
public:
    using Heard = std::function<void(Query)>;
    /// On a free port if it is 0. Throws when the port is taken.
    BrowserListener(Application& application, int port, std::string page, Heard heard);
    ~BrowserListener();
    int port() const { return _port; }

private:
    void serve();
    void answer(int socket) const;

    Application& _application;
    const std::string _page;
    const Heard _heard;
    int _listening, _port = 0;
    std::mutex _mutex;
    int _open = -1;    // the connection that is answered now
    std::atomic<bool> _closing = false;
    std::thread _thread;
};

}
