/*
 * Answers the game's HTTP requests and sockets from one World, and moves that world on with a
 * timer. request() picks a handler by path, and both HTTP and sockets reach the server functions
 * through callFunction(), which also applies the faults that tests ask for. _clients ties each
 * open socket to its player, and chat, matches and the world's deliver callback work with these
 * clients. Sessions are signed tokens that sessionOf() checks, with later end times for some of
 * them in _renewable.
 */
#include "server/GameServer.h"

#include "engine/base/Files.h"
#include "engine/base/Guid.h"
#include "engine/base/Hash.h"
#include "engine/base/Log.h"
#include "engine/scene/ContentCache.h"
#include "server/Checkout.h"
#include "server/Discord.h"
#include "server/MatchRewards.h"
#include "server/Pages.h"
#include "server/Passwords.h"
#include "server/Purchases.h"
#include "server/WebPages.h"

namespace tindlewick::server {
namespace {

using net::ApiFailure;

constexpr std::int64_t sessionLength = 60;    // seconds
constexpr double tickLength = 0.1;
constexpr std::string_view pages = "/content/pages/";

// Codes without a case become 500, as 13 does for internal errors. The body keeps the code itself:
// a 16 travels as HTTP status 401 with code 16 inside.
int statusOf(int code) {
    switch (code) {
    case 3: return 400;
    case 5: return 404;
    case 6: return 409;
    case 7: return 403;
    case 14: return 503;
    case 16: return 401;
    default: return 500;
    }
}
HttpReply replyOf(const ApiFailure& failure) {
    // toJson supplies the quotes and escapes around the message; the doubled braces are fmt's way
    // to print single ones.
    return {statusOf(failure.statusCode),
            fmt::format(R"({{"code":{},"message":{}}})", failure.statusCode, toJson(std::string(failure.what())))};
}
template <class T> HttpReply replyWith(const T& record) {
    return {200, net::writeRecord(record, net::Defaults::LeftOut)};
}

struct AccountCall {
    TextMap vars;
    std::string token;
    FIELDS(vars, token)
};
// The credential's own fields: all that are texts.
TextMap textsOf(const std::string& body) {
    TextMap texts;
    // The values stay raw until their first character shows a text: of {"token":"x","vars":{}}
    // only token is kept, and the object doesn't make the parse fail.
    for (auto& [name, value] : fromJson<Map<std::string, RawJson>>(body))
        if (value.text.starts_with('"')) texts.set(name, fromJson<std::string>(value.text));
    return texts;
}

struct ControlledCall {    // as a player, without a session
    std::string user, name, payload;
    FIELDS(user, name, payload)
};
struct SessionTokens {
    bool created = false;
    std::string token, refreshToken;
    FIELDS(created, token, refreshToken)
};
struct FunctionAnswer {
    std::string payload;
    FIELDS(payload)
};

}

// Chat takes the world, and Matches takes both. Without a configured control key a random one is
// made, so that an empty setting doesn't mean an empty key.
GameServer::GameServer(GameServerSettings settings)
    : _settings(std::move(settings)),
      _controlKey(_settings.controlKey.empty() ? randomSecret() : _settings.controlKey),
      _world(std::make_unique<World>(_settings.world)),
      _chat(std::make_unique<Chat>(*_world)),
      _matches(std::make_unique<Matches>(*_world, *_chat, _settings.makeRoom)),
      _listener(_settings.port, *this) {
    _world->address = _settings.address.empty() ? fmt::format("http://127.0.0.1:{}", port()) : _settings.address;
    if (!_settings.mail.server.empty()) {
        _mailer = std::make_unique<Mailer>(_settings.mail);
        _world->sendMail = [this](Mail mail) { _mailer->send(std::move(mail)); };
    }
    _world->deliver = [this](auto& userId, auto& message) { deliver(userId, message); };
}
// Sockets must not outlive the listener that serves them.
GameServer::~GameServer() {
    // The matches refer to the chat, so they go first. Delayed answers can hold clients in their
    // captures and must go too, or sockets would live on past _clients.clear().
    _matches = nullptr;
    _chat = nullptr;
    _delayed.clear();
    _clients.clear();
}

void GameServer::run() {
    // Set right before the first tick, so that this one counts almost no time as gone.
    _lastTick = std::chrono::steady_clock::now();
    tick();
    _listener.run();
}

void GameServer::tick() {
    auto now = std::chrono::steady_clock::now();
    // The time since the last tick is measured, not taken as tickLength, so a late tick loses
    // nothing: after 0.25 seconds the matches get 0.25.
    auto gone = std::chrono::duration<double>(now - std::exchange(_lastTick, now)).count();
    if (_settings.timePasses) guarded([&] { pass(gone); });
    // int(1 / 0.1) is 10, so the need for the server is looked at on every tenth tick. Stopping
    // returns before the next tick is scheduled.
    constexpr int ticksASecond = int(1 / tickLength);
    // Whoever pays may have closed the game.
    if (++_ticks % ticksASecond == 0 && _isNeeded && !_isNeeded() && !hasOpenCheckout(*_world)) return stop();
    _listener.later(tickLength, [this] { tick(); });
}

void GameServer::pass(double seconds) {
    _world->passTime();
    _matches->tick(seconds);
    _world->tellNews();
    // The list is emptied before the answers run, so one that leads to another delayed call
    // appends to the new list and not to the one being walked. What isn't due yet moves over.
    auto due = std::exchange(_delayed, {});
    for (auto& delayed : due)
        if (delayed.due <= _world->milliseconds()) delayed.answer();
        else _delayed.push_back(std::move(delayed));
}

std::string GameServer::date() {
    // gmtime_r counts weekdays from Sunday and months from January, both from 0, which is the
    // order of these arrays; tm_year counts from 1900. Fixed English names keep the text
    // independent of the locale.
    constexpr const char* days[] = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
    constexpr const char* months[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                      "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    auto time = std::time_t(_world->seconds());
    std::tm parts{};
    gmtime_r(&time, &parts);
    return fmt::format("{}, {:02} {} {} {:02}:{:02}:{:02} GMT", days[parts.tm_wday], parts.tm_mday,
                       months[parts.tm_mon], parts.tm_year + 1900, parts.tm_hour, parts.tm_min, parts.tm_sec);
}

// ---- sessions ------------------------------------------------------------------------------------------------------
std::string GameServer::session(const std::string& userId, bool created, const TextMap& variables) const {
    auto& name = _world->account(userId).profile.username;
    auto now = _world->seconds();
    // Both tokens carry the same claims and differ in their end and in the last flag, which marks
    // the one for renewal. With now at 1000 the first ends at 1060.
    SessionTokens tokens{
        created, signToken({userId, name, variables, now, now + sessionLength}, _world->tokenSecret()),
        signToken({userId, name, variables, now, now + _settings.refreshLength, true}, _world->tokenSecret())};
    return net::writeRecord(tokens, net::Defaults::LeftOut);
}
// Gives the claims of a token that can be read with this secret, hasn't ended and wasn't issued
// before the account's sessionsFrom. Both kinds of token pass, so the callers must check refreshes
// themselves.
std::optional<Claims> GameServer::sessionOf(const std::string& token) const {
    auto claims = readToken(token, _world->tokenSecret());
    if (!claims) return {};
    auto kept = claims->refreshes ? _renewable.find(claims->userId) : _renewable.end();
    // An extension counts for refresh tokens alone and can't shorten one: a token that ended at
    // 1000 with an extension to 5000 still works at 2000. One that ends exactly now is over.
    if (std::max(claims->expires, kept == _renewable.end() ? 0 : kept->second) <= _world->seconds()) return {};
    auto* account = _world->accounts.find(claims->userId);
    if (!account || claims->issued < account->sessionsFrom) return {};
    return claims;
}
// A game that is open would have renewed its session while the clock jumped.
void GameServer::keepSessions() {
    // Access tokens aren't prolonged; an open game gets a new one with its refresh token, which
    // sessionOf() accepts until this time.
    for (auto& [socket, client] : _clients) _renewable[client->userId()] = _world->seconds() + _settings.refreshLength;
}
std::string GameServer::player(const HttpCall& call) const {
    constexpr std::string_view bearer = "Bearer ";
    // A refresh token fails here like a wrong one; account() takes it for renewal.
    if (call.authorization.starts_with(bearer))
        if (auto claims = sessionOf(call.authorization.substr(bearer.size())); claims && !claims->refreshes)
            return claims->userId;
    throw ApiFailure(16, "Auth token invalid");
}

// ---- HTTP ----------------------------------------------------------------------------------------------------------
void GameServer::request(const HttpCall& call, std::function<void(HttpReply)> answer) {
    // Calls under /control/ skip the faults for paths, so tests still reach the server while other
    // calls are told to fail. When fails() returns true, it has taken over the answer.
    if (!call.path.starts_with("/control/") && fails(call, answer)) return;
    try {
        // This tests a prefix, so the order of the branches counts: /content/pages/discord stands
        // before the other pages, and these before /content, which would otherwise take them all.
        auto is = [&](std::string_view start) { return call.path.starts_with(start); };
        if (is("/v2/rpc/")) {
            auto name = call.path.substr(8);
            auto key = call.parameter("http_key");
            // With the HTTP key no session is read and the user id stays empty. A wrong key is
            // refused even if a valid session comes with it.
            if (!key.empty() && !sameSecret(key, _settings.httpKey)) throw ApiFailure(16, "HTTP key invalid");
            auto userId = key.empty() ? player(call) : std::string();
            // A posted body is a JSON text that itself holds JSON, so "{\"a\":1}" becomes {"a":1}
            // before it is handed on. A GET carries the payload in its query as it is.
            auto payload = call.method == "GET" ? call.parameter("payload")
                           : call.body.empty()  ? std::string()
                                                : fromJson<std::string>(call.body);
            // The callback copies answer, because a delayed call answers after request() has
            // returned.
            return callFunction(name, userId, payload, [answer](std::string reply, auto failure, Mishap mishap) {
                auto whole = failure ? replyOf(*failure) : replyWith(FunctionAnswer{std::move(reply)});
                whole.mishap = mishap;
                answer(std::move(whole));
            });
        }
        if (is("/control/")) {
            if (!sameSecret(call.authorization, "Bearer " + _controlKey)) throw ApiFailure(16, "Control key invalid");
            if (call.path == "/control/call") {
                auto wanted = fromJson<ControlledCall>(call.body);
                // The user may be given by name or by id: what isn't found as a name is taken as
                // an id.
                auto id = _world->findByName(wanted.user).value_or(wanted.user);
                // Here the function's JSON is the whole body, not wrapped in a payload field, and
                // the mishap isn't passed on.
                return callFunction(wanted.name, id, wanted.payload, [answer](std::string reply, auto failure, Mishap) {
                    answer(failure ? replyOf(*failure) : HttpReply{200, std::move(reply)});
                });
            }
            answer({200, control(call.path.substr(9), call.body.empty() ? "{}" : call.body)});
        } else if (is("/v2/account")) answer(account(call));
        else if (is("/v2/notification")) answer(notifications(call));
        else if (is("/v2/leaderboard/")) answer(leaderboard(call));
        else if (is("/discord") || is("/content/pages/discord")) answer(discordPage(*_world, call));
        else if (is(pages) && call.method == "GET") answer(page(call));
        else if (is("/content") && call.method == "GET") answer(content(call));
        else if (is("/checkout/")) answer(checkout(*_world, call));
        else if (is("/password/")) answer(passwordPage(*_world, call));
        else if (call.path == "/ref") answer(invitation(call));
        else if (call.path == "/sign-in") answer(signedInElsewhere(call));
        else answer(replyOf({5, "Not Found"}));
    } catch (const ApiFailure& failure) { answer(replyOf(failure)); } catch (const JsonError& error) {
        answer(replyOf({3, error.what()}));
    } catch (const Refusal& refusal) { answer(replyOf({3, refusal.what()})); } catch (const std::exception& error) {
        // The rest of some addresses is a secret.
        auto path = call.path;
        for (std::string_view page : {"/checkout", "/password", "/discord"})
            if (path.starts_with(page)) path = page;
        logError("{} {} failed: {}", call.method, path, error.what());
        answer(replyOf({13, "Internal error"}));
    }
    // News goes out after the answer, also when the call failed. The function calls above return
    // early, for callFunction() does this itself.
    _world->tellNews();
}

// Signing in and renewing ask for the server key, since there is no valid access token yet; the
// rest needs a player's session. An address or method that no branch knows ends as Not Found, but
// only after the session was checked.
HttpReply GameServer::account(const HttpCall& call) {
    constexpr std::string_view authenticate = "/v2/account/authenticate/", linking = "/v2/account/link/",
                               unlinking = "/v2/account/unlink/";
    auto after = [&](std::string_view start) { return call.path.substr(start.size()); };
    auto checkServerKey = [&] {
        // These are HTTP Basic credentials with the server key as user name and an empty password,
        // hence the colon at its end.
        std::string expected = "Basic ";
        net::Bytes{_settings.serverKey + ":"}.print(expected);
        if (!sameSecret(call.authorization, expected)) throw ApiFailure(16, "Server key invalid");
    };
    if (call.method == "POST" && call.path.starts_with(authenticate)) {
        checkServerKey();
        auto variables = fromJson<AccountCall>(call.body).vars;
        // One body gives both the credential's texts and vars. An account may be created unless
        // create is exactly false, so leaving it out allows it.
        auto [userId, created] = signIn(*_world, after(authenticate), textsOf(call.body),
                                        call.parameter("create") != "false", call.parameter("username"));
        return {200, session(userId, created, variables)};
    }
    if (call.method == "POST" && call.path == "/v2/account/session/refresh") {
        checkServerKey();
        auto asked = fromJson<AccountCall>(call.body);
        auto claims = sessionOf(asked.token);
        if (!claims || !claims->refreshes) throw ApiFailure(16, "Refresh token invalid or expired.");
        // New variables replace the old ones as a whole; without new ones, those of the refresh
        // token live on. Both tokens are made anew.
        return {200, session(claims->userId, false, asked.vars.empty() ? claims->variables : asked.vars)};
    }
    auto userId = player(call);
    if (call.method == "POST" && call.path.starts_with(linking))
        link(*_world, userId, after(linking), textsOf(call.body));
    else if (call.method == "POST" && call.path.starts_with(unlinking))
        unlink(*_world, userId, after(unlinking), textsOf(call.body));
    else if (call.method == "PUT" && call.path == "/v2/account") {
        auto fields = textsOf(call.body);
        // A missing field leaves the profile as it is, while an empty text clears it. The limit
        // counts bytes, not letters: 255 pass, 256 don't.
        auto set = [&](const char* name, std::string& to) {
            auto* value = fields.find(name);
            if (value && value->size() > 255) throw ApiFailure(3, fmt::format("{} is too long", name));
            // The unsigned char matters: where char is signed, the bytes of UTF-8 letters from
            // 0x80 up would be negative, fall below 0x20 and be refused.
            auto isControl = [](unsigned char c) { return c < 0x20 || c == 0x7F; };
            if (value && std::ranges::any_of(*value, isControl))
                throw ApiFailure(3, fmt::format("{} is invalid", name));
            if (value) to = *value;
        };
        auto* name = fields.find("username");
        if (name && !isUsername(*name)) throw ApiFailure(3, "Username invalid.");
        if (auto owner = _world->findByName(name ? *name : ""); owner && *owner != userId)
            throw ApiFailure(3, "Username is already in use.");
        _world->change([&] {
            if (name) rename(*_world, userId, *name);
            auto& profile = _world->accounts.change(userId).profile;
            set("display_name", profile.displayName);
            set("avatar_url", profile.avatarUrl);
            set("location", profile.location);
            set("timezone", profile.timezone);
        });
    } else throw ApiFailure(5, "Not Found");
    return {};
}

HttpReply GameServer::notifications(const HttpCall& call) {
    auto userId = player(call);
    auto& kept = _world->account(userId).notifications;
    if (call.method == "DELETE") {
        _world->change([&] {
            for (auto& [name, id] : call.query)
                if (name == "ids")
                    std::erase_if(_world->accounts.change(userId).notifications,
                                  [&](auto& one) { return one.id == id; });
        });
        return {};
    }
    auto limit = std::strtol(call.parameter("limit").c_str(), nullptr, 10);
    // strtol gives 0 for an empty or unreadable limit, which is refused here and not replaced by a
    // default.
    if (limit < 1 || limit > 100) throw ApiFailure(3, "Invalid limit - limit must be between 1 and 100.");
    net::NotificationPage page;
    auto cursor = call.parameter("cacheable_cursor");
    auto next = std::ranges::find(kept, cursor, &net::ServerNotification::id);
    // The cursor is the id of the last one already seen, so reading starts after it: with a, b, c
    // kept, cursor a and limit 1 give b. An unknown cursor, such as one deleted since, starts from
    // the beginning.
    for (next = next == kept.end() ? kept.begin() : next + 1;
         next != kept.end() && long(page.notifications.size()) < limit; ++next)
        page.notifications.push_back(*next);
    // An empty page hands the caller's cursor back, so that asking again goes on from the same
    // place.
    page.cacheableCursor = page.notifications.empty() ? cursor : page.notifications.back().id;
    return replyWith(page);
}

HttpReply GameServer::leaderboard(const HttpCall& call) {
    player(call);
    auto rest = call.path.substr(std::string_view("/v2/leaderboard/").size());
    // Without a slash find gives npos, and min turns it into the length, or substr below would
    // throw. For ranking/owner/abc it is 7, which leaves /owner/abc.
    auto slash = std::min(rest.find('/'), rest.size());
    if (rest.substr(0, slash) != "ranking") throw ApiFailure(5, "Leaderboard not found.");
    std::vector<net::LeaderboardRecord> all;
    _world->accounts.each([&](auto& id, auto& account) {
        auto time = isoTime(UtcTime{std::chrono::seconds(account.profile.created)});
        all.push_back({.leaderboardId = "ranking",
                       .ownerId = id,
                       .username = account.profile.username,
                       .score = account.profile.rankingStars,
                       .numScore = 1,
                       .metadata = "{}",
                       .createTime = time,
                       .updateTime = time});
    });
    // The negated score puts the most stars first, and equal scores go by name. Ranks aren't
    // shared: two leading players with 5 stars each become 1 and 2.
    std::ranges::sort(all, {}, [](auto& record) { return std::pair(-record.score, record.username); });
    for (std::size_t i = 0; i < all.size(); ++i) all[i].rank = std::int64_t(i + 1);

    // atoi gives 0 for an empty text, which becomes 1; 500 becomes 100.
    auto limit = std::size_t(std::clamp(std::atoi(call.parameter("limit").c_str()), 1, 100));
    std::size_t start = 0;
    constexpr std::string_view around = "/owner/";
    if (auto owner = rest.substr(slash); owner.starts_with(around)) {
        auto place = std::ranges::find(all, owner.substr(around.size()), &net::LeaderboardRecord::ownerId);
        if (place == all.end()) return replyWith(net::LeaderboardPage());
        auto index = std::size_t(place - all.begin());
        // Puts the owner in the middle, but moves the start back near the end so that the page
        // stays full. With 50 records, limit 10 and index 48 it is min(43, 40) = 40, the last ten;
        // index 2 gives 0. The inner min calls keep the unsigned differences from wrapping below
        // zero.
        start = std::min(index - std::min(index, limit / 2), all.size() - std::min(all.size(), limit));
    }
    net::LeaderboardPage page;
    for (auto i = start; i < all.size() && i < start + limit; ++i) page.records.push_back(all[i]);
    // These come on top of the page, with their rank in the whole list; ids that nobody has are
    // left out.
    for (auto& [name, id] : call.query)
        if (name == "owner_ids")
            if (auto own = std::ranges::find(all, id, &net::LeaderboardRecord::ownerId); own != all.end())
                page.ownerRecords.push_back(*own);
    return replyWith(page);
}

// Where a link leads that somebody has sent to his friends.
HttpReply GameServer::invitation(const HttpCall& call) {
    const auto id = call.parameter("referrer");
    std::string name;
    _world->accounts.each([&](auto&, auto& account) {
        // An empty id is left out, or a link without a referrer would match an account whose refId
        // is empty.
        if (account.profile.refId == id && !id.empty()) name = account.profile.username;
    });
    return std::move(Page(*_world, call, "invitation", name.empty() ? "unknown" : "known").fill("{name}", name))
        .reply();
}

// A provider's page leads here, with the game's own state in front of its environment's name.
HttpReply GameServer::signedInElsewhere(const HttpCall& call) {
    constexpr std::size_t most = 100;
    auto field = [&](std::string_view name) {
        return call.method == "POST" ? formField(call, name) : call.parameter(name);
    };
    auto state = field("state");
    // abc:live becomes abc; without a colon find gives npos and the whole state stays.
    state = state.substr(0, state.find(':'));
    auto token = field("id_token");
    if (state.empty() || token.empty()) throw ApiFailure(3, "There is no token");
    // This bounds the map: at 100 waiting tokens all of them are dropped before the new one is
    // stored.
    if (_world->signInTokens.size() >= most) _world->signInTokens.clear();
    _world->signInTokens[state] = token;
    return {200, "<!doctype html><title>Tindlewick</title><p>✓", "text/html; charset=utf-8"};
}

// Whoever changes an asset sees it in the game's next start, also while a server runs.
static bool isOlder(const std::filesystem::path& index, const std::filesystem::path& assets) {
    if (!std::filesystem::exists(index)) return true;
    const auto baked = std::filesystem::last_write_time(index);
    auto isNewer = [&](auto& entry) { return entry.is_regular_file() && entry.last_write_time() > baked; };
    return std::ranges::any_of(std::filesystem::recursive_directory_iterator(assets), isNewer);
}
static bool isWhole(const std::filesystem::path& index) {
    // A missing or unreadable index throws while it is read, and that counts as not whole. Bundles
    // are compared by size alone here; content() checks the bytes of one by its hash when it is
    // asked for.
    try {
        auto bundles = readRecord<ContentIndex>(index).bundles;
        return !bundles.empty() && std::ranges::all_of(bundles, [&](auto& bundle) {
            std::error_code missing;
            // For a missing file this overload gives the largest uintmax_t and doesn't throw, so
            // one lost bundle fails the comparison and not the whole request.
            return std::filesystem::file_size(index.parent_path() / bundle.hash, missing)
                   == std::uintmax_t(bundle.size);
        });
    } catch (const std::exception&) { return false; }
}

// Terms and privacy policy, in the languages of the game.
HttpReply GameServer::page(const HttpCall& call) {
    auto name = call.path.substr(pages.size());
    auto file = _settings.world.content / "pages" / (name + ".html");
    // The letters are checked first, so a name with a dot or a slash is refused before exists()
    // looks at the disk.
    if (name.find_first_not_of("abcdefghijklmnopqrstuvwxyz-") != name.npos || !std::filesystem::exists(file))
        throw ApiFailure(5, "Not Found");
    return {200, pageText(file, _settings.world.assets), "text/html; charset=utf-8"};
}

// The probe is the folder itself. Names of files hold no path. What is damaged is baked anew, or no game on this
// machine would ever start again.
HttpReply GameServer::content(const HttpCall& call) {
    if (call.path == "/content" || call.path == "/content/") return {200, "{}"};
    auto name = call.path.substr(std::string_view("/content/").size());
    auto file = _settings.publishedContent / name;
    if (_settings.publishedContent.empty() || name.find('/') != name.npos || name.starts_with('.'))
        throw ApiFailure(5, "Not Found");
    auto bake = [&] { bakeContent(FolderSource(_settings.world.assets), _settings.publishedContent); };
    const bool isIndex = name == "index.json";
    // The assets are compared when the index is fetched, not for each bundle, so a change in them
    // shows with the next index.
    if (isIndex && (isOlder(file, _settings.world.assets) || !isWhole(file))) bake();
    if (!std::filesystem::is_regular_file(file)) throw ApiFailure(5, "Not Found");
    auto content = readFile(file);
    // A bundle's name is the SHA-256 of its bytes, so damage shows as a mismatch. It is read again
    // after baking, since content still holds the damaged bytes.
    if (!isIndex && sha256(content) != name) bake(), content = readFile(file);
    return {200, std::move(content), isIndex ? "application/json" : "application/octet-stream"};
}

// ---- what tests wish to go wrong -----------------------------------------------------------------------------------
GameServer::Fault GameServer::faultOf(std::string_view name) {
    auto isMeant = [&](const Fault& fault) {
        // A fault for a path also covers what lies below it: /v2/account meets /v2/account/link/x.
        // A function's name must be equal, letter case included.
        return fault.function == name || (fault.function.starts_with('/') && name.starts_with(fault.function));
    };
    auto wish = std::ranges::find_if(_faults, isMeant);
    if (wish == _faults.end()) return {};
    // Copied because erase would leave wish dangling. Each match uses up one time, so a fault with
    // times 2 is gone for the third call.
    auto fault = *wish;
    if (--wish->times == 0) _faults.erase(wish);
    return fault;
}

bool GameServer::fails(const HttpCall& call, const std::function<void(HttpReply)>& answer) {
    // An empty kind means no fault. A kind without a branch of its own ends in the last one, as
    // Dropped.
    const auto fault = faultOf(call.path);
    if (fault.kind.empty()) return false;
    if (fault.kind == "fail") answer(replyOf({fault.code, "This call was told to fail"}));
    else if (fault.kind == "nonsense") answer({200, "<html>Welcome</html>", "text/html"});
    else if (fault.kind == "silence") keepSilent([answer] { answer({.mishap = Mishap::Dropped}); });
    else answer({.mishap = fault.kind == "cut" ? Mishap::Cut : Mishap::Dropped});
    return true;
}

// ---- server functions ----------------------------------------------------------------------------------------------
void GameServer::callFunction(std::string name, std::string userId, std::string payload, Answer answer) {
    // A name that the protocol doesn't know fails here, before it is recorded or uses up a fault.
    if (!Functions::exists(name)) return answer({}, ApiFailure(5, "RPC function not found"), Mishap::None);
    if (payload.empty()) payload = "{}";
    constexpr std::size_t remembered = 1000;
    // Recorded before the faults, so calls that a fault stops count too. Beyond 1000 the oldest
    // goes.
    _calls.push_back(name);
    if (_calls.size() > remembered) _calls.pop_front();

    const auto fault = faultOf(name);
    if (fault.kind == "silence") return keepSilent([answer] { answer({}, {}, Mishap::Dropped); });
    if (fault.kind == "nonsense") return answer("<html>Welcome</html>", {}, Mishap::None);
    if (fault.kind == "fail") return answer({}, ApiFailure(fault.code, "This call was told to fail"), Mishap::None);
    // The function hasn't run yet, so the world stays as it was. With drop-after below it has run
    // and its changes stay, though the caller hears nothing in either case: that is how a repeated
    // call can be tried.
    if (fault.kind == "drop-before") return answer({}, {}, Mishap::Dropped);
    std::string reply;
    std::optional<ApiFailure> failure;
    try {
        reply = _functions.call(*_world, name, userId, payload);
    } catch (const std::exception& error) {
        // Refusals don't arrive here, for Functions::call() has already made replies of them.
        logError("{} failed: {}", name, error.what());
        failure = ApiFailure(13, "Internal error");
    }
    if (_settings.spoil) _settings.spoil(reply);
    if (fault.kind == "drop-after") answer({}, {}, Mishap::Dropped);
    else if (fault.kind == "cut") answer(std::move(reply), failure, Mishap::Cut);
    else if (fault.kind == "delay")
        _delayed.push_back({_world->milliseconds() + std::int64_t(fault.seconds * 1000),
                            [answer, reply, failure] { answer(reply, failure, Mishap::None); }});
    else answer(std::move(reply), failure, Mishap::None);
    _world->tellNews();
}

// ---- sockets -------------------------------------------------------------------------------------------------------
bool GameServer::admits(const HttpCall& call) {
    // faultOf() counts down as it looks, so a connection turned away here uses up one time of the
    // fault.
    if (!faultOf(call.path).kind.empty()) return false;
    auto claims = sessionOf(call.parameter("token"));
    return call.path == "/ws" && claims && !claims->refreshes;
}

void GameServer::opened(const HttpCall& call, std::shared_ptr<ClientSocket> socket) {
    auto claims = sessionOf(call.parameter("token"));
    // The token is read anew, since it may have ended after admits() accepted it.
    if (!claims) return socket->drop();
    // Walks a copy, since closed() takes entries out of _clients. The old socket is told and
    // closed, and its player leaves chat and matches, before the new one is entered.
    for (auto& [other, client] : std::map(_clients))    // one place at a time
        if (client->userId() == claims->userId) {
            net::ServerNotification notice{.id = Guid::random().text(),
                                           .subject = "single_socket",
                                           .content = "{}",
                                           .code = std::int32_t(wire::NotificationCode::MultiDeviceLogout),
                                           .createTime = isoTime(_world->now())};
            client->tell(net::NotificationList{{std::move(notice)}});
            other->close();
            closed(*other);
        }
    auto client = std::make_shared<Client>();
    client->socket = std::move(socket);
    client->presence = {claims->userId, Guid::random().text(), _world->account(claims->userId).profile.username};
    client->appearsOnline = call.parameter("status") == "true";
    _clients[client->socket.get()] = client;
    if (client->appearsOnline) tellStatus(*client, true);
}

void GameServer::closed(ClientSocket& socket) {
    // Taken out first, so that tellStatus() no longer finds it. A second call for the same socket,
    // possible after opened() has closed it, finds nothing and ends.
    auto node = _clients.extract(&socket);
    if (!node) return;
    auto client = node.mapped();
    _chat->leaveAll(*client);
    _matches->disconnect(*client);
    if (client->appearsOnline) tellStatus(*client, false);
}

void GameServer::received(ClientSocket& socket, std::string text) {
    auto found = _clients.find(&socket);
    if (found == _clients.end()) return;
    // This copy of the shared pointer keeps the client alive if handling the message removes it
    // from _clients.
    auto client = found->second;
    net::ClientMessage message;
    try {
        net::readMessage(text, message);
    } catch (const net::FormatError& error) {
        // As the online service does; it wouldn't even tell why.
        logWarning("A socket was dropped because of what it sent: {}", error.what());
        return socket.drop();
    }
    try {
        handle(client, message);
    } catch (const SocketFailure& failure) {
        client->send({message.cid, net::SocketError{failure.code, failure.message}});
    } catch (const std::exception& error) {
        logError("A message of a socket failed: {}", error.what());
        client->send({message.cid, net::SocketError{0, "Internal error"}});
    }
    _world->tellNews();
}

void GameServer::handle(const ClientRef& client, net::ClientMessage& message) {
    auto answer = [&, cid = message.cid](auto body) { client->send({cid, std::move(body)}); };
    std::visit(
        [&]<class T>(T& it) {
            // The branch is chosen by the type of the body. Requests without a result are answered
            // with an empty body, so that the client sees its cid come back; match data gets no
            // answer here.
            if constexpr (std::is_same_v<T, std::monostate>) throw SocketFailure{2, "Missing message."};
            else if constexpr (std::is_same_v<T, net::FunctionResult>) {
                // The callback holds the client by value, as a delayed answer may come after it
                // has left _clients.
                callFunction(it.id, client->userId(), std::move(it.payload),
                             [client, cid = message.cid, name = it.id](std::string reply, auto failure, Mishap mishap) {
                                 net::ServerMessage whole{cid, net::FunctionResult{name, std::move(reply)}};
                                 // Sockets have codes of their own: a 5, as for an unknown
                                 // function, becomes 6, and any other failure 7.
                                 if (failure)
                                     whole.body = net::SocketError{failure->statusCode == 5 ? 6 : 7, failure->what()};
                                 client->socket->send(net::writeMessage(whole), mishap);
                             });
            } else if constexpr (std::is_same_v<T, net::MatchmakerAdd>) {
                // The kind fail stops the search before it starts. Any other kind lets it start
                // and then drops the socket, so the ticket isn't sent.
                const auto fault = faultOf("MatchmakerAdd");
                if (fault.kind == "fail") throw SocketFailure{3, "This call was told to fail"};
                auto ticket = _matches->search(client, it);
                if (!fault.kind.empty()) return client->socket->drop();    // who searches never hears of it
                answer(net::MatchmakerTicket{std::move(ticket)});
            } else if constexpr (std::is_same_v<T, net::MatchmakerRemove>) {
                _matches->cancel(*client, it.ticket);
                answer(std::monostate());
            } else if constexpr (std::is_same_v<T, net::MatchCreate>) answer(_matches->create(client));
            else if constexpr (std::is_same_v<T, net::MatchJoin>) {
                auto joined = _matches->join(client, it);
                auto id = joined.matchId;
                // The answer goes out before joined() is called, so that whatever this sends comes
                // after it. The id is copied first, because the answer moves joined away.
                answer(std::move(joined));
                _matches->joined(*client, id);
            } else if constexpr (std::is_same_v<T, net::MatchLeave>) {
                _matches->leave(*client, it.matchId);
                answer(std::monostate());
            } else if constexpr (std::is_same_v<T, net::MatchDataSend>) _matches->receive(*client, it);
            else if constexpr (std::is_same_v<T, net::ChannelJoin>) answer(_chat->join(client, it));
            else if constexpr (std::is_same_v<T, net::ChannelLeave>) {
                _chat->leave(*client, it.channelId);
                answer(std::monostate());
            } else if constexpr (std::is_same_v<T, net::ChannelMessageSend>) answer(_chat->send(*client, it));
            else if constexpr (std::is_same_v<T, net::ChannelMessageUpdate>) answer(_chat->update(*client, it));
            else if constexpr (std::is_same_v<T, net::ChannelMessageRemove>) answer(_chat->remove(*client, it));
            else if constexpr (std::is_same_v<T, net::StatusUpdate>) {
                // Followers see a new status as leaving with the old presence and joining with the
                // new one. A message without a status ends with the leaving, while an empty text
                // still counts as online.
                if (client->appearsOnline) tellStatus(*client, false);
                client->appearsOnline = it.status.has_value();
                client->presence.status = it.status.value_or("");
                if (client->appearsOnline) tellStatus(*client, true);
                answer(std::monostate());
            } else if constexpr (std::is_same_v<T, net::StatusFollow>) {
                // Names are turned into ids first, so that the rest deals with ids alone; names
                // that nobody has are left out.
                for (auto& name : it.usernames)
                    if (auto id = _world->findByName(name)) it.userIds.push_back(*id);
                net::UserStatus status;
                for (auto& id : it.userIds) client->followed.insert(id);
                // The answer lists who appears online at this moment; later changes come through
                // tellStatus().
                for (auto& [socket, other] : _clients)
                    if (other->appearsOnline && std::ranges::find(it.userIds, other->userId()) != it.userIds.end())
                        status.presences.push_back(other->presence);
                answer(std::move(status));
            } else if constexpr (std::is_same_v<T, net::StatusUnfollow>) {
                for (auto& id : it.userIds) client->followed.erase(id);
                answer(std::monostate());
            } else answer(net::Pong());
        },
        message.body);
}

void GameServer::tellStatus(const Client& client, bool joins) {
    net::StatusPresenceEvent event;
    (joins ? event.joins : event.leaves).push_back(client.presence);
    for (auto& [socket, other] : _clients)
        if (other->followed.contains(client.userId())) other->tell(event);
}

void GameServer::deliver(const std::string& userId, const net::ServerMessage& message) {
    // An empty user id means everybody who is connected; for a player without a socket nothing is
    // sent. With _tellsTwice the loop runs for 2 and 1, so each message goes out twice in a row.
    for (auto& [socket, client] : _clients)
        if (userId.empty() || client->userId() == userId)
            for (int times = _tellsTwice ? 2 : 1; times--;) client->send(message);
}

}
