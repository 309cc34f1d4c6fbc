#pragma once

#include "engine/base/Application.h"
#include "engine/net/Transport.h"

#include <queue>
#include <unordered_map>

namespace tindlewick::net {

/// Calls that wait for their answer, each with a limit by the application's clock.
template <class Answer> class WaitingCalls {
public:
    std::int64_t add(Promise<Answer> call, double deadline) {
        _calls.emplace(++_last, std::move(call));
        _deadlines.emplace(deadline, _last);
        return _last;
    }
    std::optional<Promise<Answer>> take(std::int64_t number) {
        auto found = _calls.extract(number);
        if (!found) return {};
        return std::move(found.mapped());
    }
    std::vector<Promise<Answer>> takeAll() {
        std::vector<Promise<Answer>> all;
        for (auto& [number, call] : std::exchange(_calls, {})) all.push_back(call);
        _deadlines = {};
        return all;
    }
    void expire(double now) {
        while (!_deadlines.empty() && (_deadlines.top().first <= now || !_calls.contains(_deadlines.top().second))) {
            auto late = take(_deadlines.top().second);
            _deadlines.pop();
            if (late) late->Reject(ConnectionFailure("the answer took too long"));
        }
    }
    bool empty() const { return _calls.empty(); }
    std::size_t size() const { return _calls.size(); }

private:
    std::int64_t _last = 0;
    std::unordered_map<std::int64_t, Promise<Answer>> _calls;
    using Deadline = std::pair<double, std::int64_t>;
    std::priority_queue<Deadline, std::vector<Deadline>, std::greater<>> _deadlines;
};

/// What an application's requests and sockets share. app.get<Network>()
class Network {
public:
    explicit Network(Application& application);
    ~Network();

    Promise<HttpAnswer> request(HttpRequest request);
    /// One more authority (PEM text) beside those of the system.
    void trust(std::string certificate) { _transport.trust(std::move(certificate)); }

    /// Something was asked, and has neither its answer nor its failure yet.
    bool isWaiting() const;

    /// Of a lasting connection: what it does in every frame, and before the network ends.
    struct Lasting {
        virtual ~Lasting() = default;
        virtual bool isWaiting() const = 0;
        virtual void expire(double now) = 0;
        virtual void drop() = 0;
    };
    void keep(std::weak_ptr<Lasting> connection) { _lasting.push_back(std::move(connection)); }

    Transport& transport() { return _transport; }
    double now() const { return _application.clock().steadySeconds(); }

private:
    void expire();

    Application& _application;
    double _nextCheck = 0;
    WaitingCalls<HttpAnswer> _requests;
    std::vector<std::weak_ptr<Lasting>> _lasting;
    Transport _transport;    // last: its thread posts to the application as long as it lives
};

}
