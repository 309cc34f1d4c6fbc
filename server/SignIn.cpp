/*
 * Leads from a credential to an account: signs in, makes new accounts, and links or unlinks
 * further identities. signIn, link and unlink all begin with read, which checks the credential's
 * form and builds the key under which world.identities knows the user. Refusals about the identity
 * come before world.change is entered; there the identity and the profile's linkedAccounts are
 * changed together, and the two have to stay in step.
 */
#include "server/SignIn.h"

#include "engine/base/Guid.h"
#include "engine/base/Hash.h"
#include "engine/net/HttpClient.h"
#include "server/NewPlayers.h"
#include "server/Rewards.h"
#include "server/Tokens.h"

namespace tindlewick::server {
namespace {

using net::ApiFailure;

struct Kind {
    std::string_view name, field;    // the field that says who it is
    wire::AccountType type;
};
constexpr Kind kinds[] = {
    {"device", "id", wire::AccountType::Device},    {"email", "email", wire::AccountType::Email},
    {"google", "token", wire::AccountType::Google}, {"facebook", "token", wire::AccountType::Facebook},
    {"apple", "token", wire::AccountType::Apple},   {"gamecenter", "player_id", wire::AccountType::GameCenter}};

// The reference points into kinds, which lasts as long as the program. The password is empty for
// every kind but email.
struct Asked {
    const Kind& kind;
    std::string key, password;
};
Asked read(const std::string& kindName, const TextMap& credential) {
    auto kind = std::ranges::find(kinds, kindName, &Kind::name);
    if (kind == std::end(kinds)) throw ApiFailure(5, "Not Found");
    auto* identity = credential.find(std::string(kind->field));
    if (!identity || identity->empty()) throw ApiFailure(3, fmt::format("{} is required", kind->field));
    // Counted in bytes, with 10 and 128 both allowed. The other kinds only have to be not empty,
    // apart from the email checks below.
    if (kindName == "device" && (identity->size() < 10 || identity->size() > 128))
        throw ApiFailure(3, "Device ID invalid, must be 10-128 bytes.");
    if (kindName != "email") return {*kind, identityKey(kindName, *identity), ""};

    auto* password = credential.find("password");
    if (identity->find('@') == identity->npos || identity->size() > 255)
        throw ApiFailure(3, "Invalid email address format.");
    if (!password || password->size() < shortestPassword)
        throw ApiFailure(3, "Password must be at least 8 characters long.");
    return {*kind, emailKey(*identity), *password};
}

std::string newName(World& world) {
    static constexpr std::string_view first[] = {"Amber", "Bold",  "Brave",  "Bright", "Calm",  "Clever",  "Copper",
                                                 "Dusky", "Early", "Gentle", "Golden", "Happy", "Honest",  "Little",
                                                 "Lucky", "Merry", "Misty",  "Nimble", "Noble", "Patient", "Quick",
                                                 "Quiet", "Red",   "Silver", "Sly",    "Swift", "Tall",    "Wild"};
    static constexpr std::string_view second[] = {"Acorn", "Badger", "Beacon", "Bell",  "Birch",  "Candle", "Drum",
                                                  "Ember", "Falcon", "Flint",  "Fox",   "Hazel",  "Heron",  "Kettle",
                                                  "Lark",  "Marten", "Moth",   "Otter", "Owl",    "Pike",   "Raven",
                                                  "Robin", "Spark",  "Thorn",  "Wick",  "Willow", "Wolf",   "Wren"};
    // Used as an index, so the upper bound of range must be exclusive.
    auto one = [&](auto& words) { return words[std::size_t(world.random.range(0, int(std::size(words))))]; };
    for (int tries = 0;; ++tries) {
        auto name = fmt::format("{}{}", one(first), one(second));
        // The first five tries are bare pairs of words, the next 45 add a small number, and later
        // ones draw from a far wider range.
        if (tries >= 5)
            name += std::to_string(world.random.range(2, tries < 50 ? 100 : 1'000'000));    // many are taken
        // The longest pairs have 13 letters and leave room for two digits. A longer number fits
        // shorter pairs only; what doesn't fit is thrown away and drawn again.
        if (name.size() <= 15 && !world.findByName(name)) return name;
    }
}

// Whoever can't lose his army any more with his device gets a present, once.
void welcome(World& world, const std::string& userId) {
    const std::string present = "linking";
    // Asked beforehand, because claimOnce refuses the second time and would spoil a later link.
    if (isClaimed(world.account(userId), present)) return;
    claimOnce(world, userId, present);
    auto item = randomItem(world, userId, items::Rarity::Rare);
    item.nonNft = true;
    addItems(world, userId, {item});
    world.notify(userId, wire::NotificationCode::AccountLinkReward,
                 wire::AccountLinkRewardNotification{wire::NotificationCode::AccountLinkReward, item});
}

void addIdentity(World& world, const std::string& userId, const Asked& asked) {
    // No password is stored as an empty text and not as its hash: signIn takes an empty one to
    // mean that there is nothing to compare.
    world.identities.change(asked.key) = {userId, asked.password.empty() ? "" : hashPassword(asked.password),
                                          asked.kind.type};
    world.accounts.change(userId).profile.linkedAccounts.set(asked.kind.type, true);
}

}

std::string identityKey(const std::string& kind, const std::string& identity) { return kind + "-" + sha256(identity); }
// Upper and lower case lead to the same key, so one address can't have two accounts by its
// spelling. The profile keeps the address as it was typed.
std::string emailKey(std::string address) {
    std::ranges::transform(address, address.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    return identityKey("email", address);
}

bool isUsername(std::string_view name, std::size_t fewest) {
    constexpr std::size_t most = 20;
    // Bytes and not letters are counted. Spaces, control characters and DEL are refused, while the
    // bytes of UTF-8 letters beyond ASCII pass; as a signed char they would be negative and fail.
    return name.size() >= fewest && name.size() <= most
           && std::ranges::all_of(name, [](unsigned char c) { return c > 0x20 && c != 0x7F; });
}

std::vector<std::string> refereesOf(const World& world, const std::string& username) {
    return world.accounts.ids([&](auto&, auto& account) { return account.profile.referrer == username; });
}
// Whom a player has brought knows him by his name.
void rename(World& world, const std::string& userId, const std::string& name) {
    auto& profile = world.accounts.change(userId).profile;
    // This has to come before the new name is set, because refereesOf looks for the old one. The
    // ids are collected once, before the first referrer changes.
    for (auto& id : refereesOf(world, profile.username)) world.accounts.change(id).profile.referrer = name;
    profile.username = profile.displayName = name;
    profile.modified = world.seconds();
}

// A known identity signs in at once, and create and username then play no part. The second value
// of the answer tells whether the account was made just now.
SignedIn signIn(World& world, const std::string& kind, const TextMap& credential, bool create, std::string username) {
    auto asked = read(kind, credential);
    if (auto* known = world.identities.find(asked.key)) {
        if (!known->password.empty() && !isPassword(asked.password, known->password))
            throw ApiFailure(16, "Invalid credentials.");
        return {known->userId, false};
    }
    if (!create) throw ApiFailure(5, "User account not found.");
    return world.change([&] {
        // A name asked for may be a single byte long; an empty one means that one is drawn. Both
        // are settled before createAccount, so a refused name leaves no account behind.
        if (username.empty()) username = newName(world);
        else if (!isUsername(username, 1)) throw ApiFailure(3, "Username invalid.");
        else if (world.findByName(username)) throw ApiFailure(6, "Username is already in use.");
        auto id = createAccount(world, username, world.catalogue().players.fresh);
        if (world.settings().newcomersAreTaught) {
            auto& profile = world.accounts.change(id).profile;
            profile.claimedTutorialCompletion = true;
            for (auto* done : {"INITIAL_USERNAME_SET", "FINISHED_COMMANDER_SELECTION", "TUTORIAL_FINISHED"})
                profile.userValues.bools.set(done, true);
        }
        addIdentity(world, id, asked);
        // The field is surely there: read has thrown already if it was missing or empty.
        if (kind == "email") world.accounts.change(id).profile.email = *credential.find("email");
        return SignedIn{id, true};
    });
}

void link(World& world, const std::string& userId, const std::string& kind, const TextMap& credential) {
    auto asked = read(kind, credential);
    if (auto* known = world.identities.find(asked.key)) {
        // Linking one's own identity again succeeds quietly and changes nothing, not even its
        // password.
        if (known->userId == userId) return;
        throw ApiFailure(6, "This identity belongs to another account.");
    }
    world.change([&] {
        addIdentity(world, userId, asked);
        if (kind == "email") world.accounts.change(userId).profile.email = *credential.find("email");
        // A device is no reason for the present. Any other kind is, and welcome itself sees to it
        // that it comes once.
        if (asked.kind.type != wire::AccountType::Device) welcome(world, userId);
    });
}

void unlink(World& world, const std::string& userId, const std::string& kind, const TextMap& credential) {
    auto asked = read(kind, credential);
    // Two counts for two questions: owned tells whether another way into the account remains,
    // ofKind whether the profile's mark for this kind may go.
    int owned = 0, ofKind = 0;
    world.identities.each([&](auto&, auto& identity) {
        owned += identity.userId == userId;
        ofKind += identity.userId == userId && identity.type == asked.kind.type;
    });
    auto* known = world.identities.find(asked.key);
    if (!known || known->userId != userId) throw ApiFailure(3, "This identity is not linked.");
    if (owned < 2)
        throw ApiFailure(7, "Cannot unlink last account identifier. Check profile exists and is not last link.");
    world.change([&] {
        world.identities.remove(asked.key);
        // ofKind was counted before the removal, so 1 means that this was the last of its kind.
        // With two email identities and a device, removing one email leaves the mark set.
        if (ofKind == 1) world.accounts.change(userId).profile.linkedAccounts.set(asked.kind.type, false);
    });
}

}
