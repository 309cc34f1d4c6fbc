#pragma once

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/net/GameServerMessages.h"
#include "server/Accounts.h"
#include "server/Mailer.h"
#include "server/SecretPages.h"
#include "server/Store.h"

namespace tindlewick::server {

struct WorldSettings {
    std::filesystem::path dataFile;                   ///< none: the world ends with the server
    std::filesystem::path content = "server/data";    ///< the authored tables: catalogue, players, rewards, shop
    std::filesystem::path assets = "assets";          ///< what the client ships with; its configuration is ours
    std::shared_ptr<Clock> clock = std::make_shared<SystemClock>();
    std::optional<std::uint64_t> seed;    ///< of all that chance decides; none: another one at each start
    bool newcomersAreTaught = false;      ///< new accounts have chosen a commander and taken the lessons: for tests
};

/// A request that the rules of the world refuse; the caller is told why.
struct Refusal : std::runtime_error {
    Refusal(wire::ErrorCode code, const std::string& reason) : runtime_error(reason), code(code) {}
    wire::ErrorCode code;
};

class Catalogue;
std::string isoTime(UtcTime time);

/// All players with what they own, the matches, and the time. One consistent state: a change is kept whole, in memory
/// and in the file, before anybody hears of it.
class World {
public:
    explicit World(WorldSettings settings);
    ~World();

    /// Runs a change: what it did is written before this returns, or undone when it throws. What it has to tell is sent
    /// by tellNews(), so that an answer can go first.
    template <class F> auto change(F&& work) {
        try {
            if constexpr (std::is_void_v<std::invoke_result_t<F&>>) {
                work();
                commit();
            } else {
                auto result = work();
                commit();
                return result;
            }
        } catch (...) {
            rollBack();
            throw;
        }
    }
    void tellNews();
    std::function<void(const std::string& userId, const net::ServerMessage& message)> deliver;

    UtcTime now() const;
    std::int64_t milliseconds() const { return now().time_since_epoch().count(); }
    std::int64_t seconds() const { return milliseconds() / 1000; }
    std::int64_t day() const { return seconds() / 86400; }
    static constexpr std::int64_t seasonDays = 30;
    std::int64_t season() const { return day() / seasonDays; }
    void moveClock(double seconds) { _ahead += seconds; }

    void reset();    ///< to the first day

    /// Finishes the transactions that are due, and what else only needs time.
    void passTime();

    // What a change tells the players. The client keeps the stored ones until it deletes them.
    void notify(const std::string& userId, wire::NotificationCode code, std::string content, bool stored = false);
    template <class T> void notify(const std::string& userId, wire::NotificationCode code, const T& content) {
        notify(userId, code, toJson(content));
    }
    void tellAll(wire::StreamDataCode code, std::string payload);

    const Account& account(const std::string& userId) const;    ///< refuses for who doesn't exist
    std::optional<std::string> findByName(const std::string& username) const;

    /// Tokens that a provider's page has sent, by the state with which a game asked for them. They wait in memory
    /// alone.
    std::map<std::string, std::string> signInTokens;
    SecretPages secretPages;
    std::string address = "http://127.0.0.1";    ///< of the server that shows this world's pages
    std::function<void(Mail)> sendMail;          ///< none: this server sends no mails
    const Catalogue& catalogue() const { return *_catalogue; }
    const WorldSettings& settings() const { return _settings; }
    std::int64_t itemNumber() const { return _settingsTable.find("server")->itemCount; }    ///< the latest
    std::int64_t nextItemNumber() { return ++_settingsTable.change("server").itemCount; }
    std::int64_t nextOfferNumber() { return ++_settingsTable.change("server").offerCount; }
    /// Numbers from here on are new, whatever was counted before.
    void countFrom(std::int64_t item, std::int64_t offer) {
        auto& server = _settingsTable.change("server");
        server.itemCount = item, server.offerCount = offer;
    }
    std::int64_t offerNumber() const { return _settingsTable.find("server")->offerCount; }
    std::int64_t marketTime() const { return _settingsTable.find("server")->marketTime; }
    void setMarketTime(std::int64_t seconds) { _settingsTable.change("server").marketTime = seconds; }
    const std::string& tokenSecret() const { return _settingsTable.find("server")->tokenSecret; }
    Random random;
    int transactionsToFail = 0;    ///< of those that end next, for tests; -1: all

private:
    void load();
    void begin();
    void beginDay();
    void commit();
    void rollBack();

    WorldSettings _settings;
    Database _file;
    Store _store{_file};
    Table<ServerSettings> _settingsTable{_store, "settings"};

public:
    Table<Account> accounts{_store, "accounts"};
    Table<Belongings> belongings{_store, "belongings"};
    Table<Identity> identities{_store, "identities"};
    Table<MatchRecord> matches{_store, "matches"};
    Table<MarketOffer> offers{_store, "offers"};

private:
    struct News {
        std::string userId;    // none: everybody
        net::ServerMessage message;
    };
    std::vector<News> _untold, _told;    // of the running change, and of those that are written
    double _ahead = 0;
    std::unique_ptr<Catalogue> _catalogue;
};

}
