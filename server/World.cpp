/*
 * Holds the world's state in tables over one store, and moves it on with the clock. Changes run
 * through change(), which ends in commit() or rollBack(); what they tell waits in _untold until
 * the commit and in _told until tellNews(). A start loads the file first and then lets begin() set
 * up or update what was found. After that passTime() does what has fallen due, and sends the news
 * last.
 */
#include "server/World.h"

#include "engine/base/Guid.h"
#include "engine/base/Log.h"
#include "server/Catalogue.h"
#include "server/Market.h"
#include "server/Mending.h"
#include "server/NewPlayers.h"
#include "server/OlderWorlds.h"
#include "server/Purchases.h"
#include "server/Seasons.h"
#include "server/Tokens.h"
#include "server/Tower.h"
#include "server/Transactions.h"

namespace tindlewick::server {

World::World(WorldSettings settings)
    : _settings(std::move(settings)),
      _file(_settings.dataFile.empty() ? Database() : Database(_settings.dataFile)),
      _catalogue(std::make_unique<Catalogue>(_settings.content, _settings.assets)) {
    load();
    random.reseed(_settings.seed.value_or(std::uint64_t(milliseconds())));
    begin();
    // Without room for it the one before stays.
    guarded([&] { _file.keepCopy(); });
}

void World::load() {
    bool isEmpty = true;
    Documents unreadable;
    auto load = [&](std::string_view key, std::string_view json) {
        isEmpty = false;
        // One false from any table marks the document as unreadable, so a table has to answer true
        // for keys that belong to another.
        if (!(_settingsTable.load(key, json) && accounts.load(key, json) && belongings.load(key, json)
              && identities.load(key, json) && matches.load(key, json) && offers.load(key, json)))
            unreadable.emplace_back(key, "");
    };
    _file.each(load);
    if (!_file.fault().empty()) logError("{}", _file.fault());
    // An empty file may follow one in an older format. What that held is written here first and
    // then loaded the usual way.
    if (isEmpty && _file.isKept()) {
        _file.write(readOlderFile(_settings.dataFile));
        _file.each(load);
    }
    if (unreadable.empty()) return;
    // The copy comes first, while the file still has the unreadable documents: the write after it
    // touches just their keys.
    _file.keepAside();
    _file.write(unreadable);
}

void World::begin() {
    change([&] {
        auto* known = _settingsTable.find("server");
        // An entry without a secret counts as new too; reset() relies on this.
        const bool isNew = !known || known->tokenSecret.empty();
        if (isNew) {
            auto& server = _settingsTable.change("server");
            server.tokenSecret = randomSecret();
            server.version = worldVersion;
            server.day = day();
            server.season = season();
        }
        mend(*this);
        // The version is raised last and in the same change: if carryOver() throws, the old number
        // stays and the next start tries again.
        if (isNew || known->version == worldVersion) return;
        carryOver(*this, known->version);
        _settingsTable.change("server").version = worldVersion;
    });
}
void World::reset() {
    change([&] {
        accounts.clear();
        belongings.clear();
        identities.clear();
        matches.clear();
        offers.clear();
        auto& server = _settingsTable.change("server");
        server.marketTime = 0;
        // Without the secret begin() sets up version, day and season afresh. The item and offer
        // counts are not cleared here.
        server.tokenSecret.clear();
    });
    begin();
}
// Defined here because the header only declares Catalogue, and its unique_ptr needs the whole type
// to delete it.
World::~World() = default;

UtcTime World::now() const {
    return _settings.clock->utcNow() + std::chrono::milliseconds(std::int64_t(_ahead * 1000));
}

void World::commit() {
    // The store goes first: if it throws, change() rolls back and the news of this change is
    // dropped unsent.
    _store.commit();
    std::ranges::move(_untold, std::back_inserter(_told));
    _untold.clear();
}
void World::rollBack() {
    _store.rollBack();
    _untold.clear();
}

void World::tellNews() {
    // The list is emptied before the first delivery, so news that arises meanwhile waits for the
    // next round and can't disturb this loop.
    for (auto& news : std::exchange(_told, {}))
        if (deliver) deliver(news.userId, news.message);
}

void World::notify(const std::string& userId, wire::NotificationCode code, std::string content, bool stored) {
    net::ServerNotification notification{.id = Guid::random().text(),
                                         .subject = "notice",
                                         .content = std::move(content),
                                         .code = std::int32_t(code),
                                         .createTime = isoTime(now()),
                                         .persistent = stored};
    if (stored) {
        auto& kept = accounts.change(userId).notifications;
        kept.push_back(notification);
        constexpr std::size_t most = 100;
        // The 101st notification pushes out the oldest.
        if (kept.size() > most) kept.erase(kept.begin());
    }
    _untold.push_back({userId, {{}, net::NotificationList{{std::move(notification)}}}});
}

void World::tellAll(wire::StreamDataCode code, std::string payload) {
    net::StreamData data{
        {std::int32_t(wire::StreamMode::Data)}, {}, toJson(wire::StreamData{code, std::move(payload)})};
    _untold.push_back({{}, {{}, std::move(data)}});
}

// A world from before it knew the day ends no season.
void World::beginDay() {
    auto& server = _settingsTable.change("server");
    bool isFirst = server.day < 0;
    server.day = day();
    const bool isNewSeason = season() > server.season && !isFirst;    // a clock that was set back ends none
    // The season never falls, so a clock that goes back and forth again can't end the same one
    // twice. Day 89 is in season 2, day 90 in season 3.
    server.season = std::max(server.season, season());
    if (isNewSeason) endSeason(*this);
    // Runs once however many days have passed: from day 10 to day 13 there is one round of
    // attacks, not three.
    if (!isFirst) attackPlayers(*this);
    tellAll(wire::StreamDataCode::DayChange, "{}");
    if (isNewSeason) tellAll(wire::StreamDataCode::SeasonChange, "{}");
}

void World::passTime() {
    if (_settingsTable.find("server")->day != day()) change([&] { beginDay(); });
    auto hasDue = [&](auto&, auto& account) {
        return std::ranges::any_of(account.effects, [&](auto& effect) { return effect.due <= milliseconds(); });
    };
    // Each player gets a change of their own, so what is finished for one is written before the
    // next begins.
    for (auto& id : accounts.ids(hasDue)) change([&] { finishTransactions(*this, id); });
    change([&] { liveOnMarket(*this); });
    endOldPurchases(*this);
    tellNews();
}

const Account& World::account(const std::string& userId) const {
    if (auto* found = accounts.find(userId)) return *found;
    throw Refusal(wire::ErrorCode::UserNotFound, "There is no such player");
}

std::optional<std::string> World::findByName(const std::string& username) const {
    std::optional<std::string> found;
    // Looks through all accounts for the exact spelling; if two had the name, the last one visited
    // would be found.
    accounts.each([&](auto& id, auto& account) {
        if (account.profile.username == username) found = id;
    });
    return found;
}

std::string isoTime(UtcTime time) {
    // Rounding down, not towards zero, keeps the clock part positive before 1970 too. 90,061,500
    // ms give 1970-01-02T01:01:01Z.
    auto day = std::chrono::floor<std::chrono::days>(time);
    std::chrono::year_month_day date(day);
    std::chrono::hh_mm_ss clock(std::chrono::floor<std::chrono::seconds>(time - day));
    return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}Z", int(date.year()), unsigned(date.month()),
                       unsigned(date.day()), clock.hours().count(), clock.minutes().count(), clock.seconds().count());
}

}
