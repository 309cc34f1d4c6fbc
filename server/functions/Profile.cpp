/*
 * Answers the calls about the player's account: profile, settings, commander, name, referrals,
 * Discord, export of the seed phrase, and retiring or deleting the account. Handlers read through
 * call.me() and write through call.changeMe(), while other accounts are reached through
 * call.world. GetProfile works on a copy, into which it puts the values that depend on the time of
 * the call. The referral calls share refPoints: SetReferrer adds to them, refChests converts them
 * to chests, and ClaimRefRewards takes off what it paid out.
 */
#include "server/Discord.h"
#include "server/Functions.h"
#include "server/Items.h"
#include "server/Market.h"
#include "server/MatchRewards.h"
#include "server/Matches.h"
#include "server/SeedPhrase.h"
#include "server/SignIn.h"
#include "server/Tower.h"
#include "server/Vip.h"

namespace tindlewick::server {
namespace {

// What others may not see stays empty.
wire::GetProfileResponse publicProfile(const wire::GetProfileResponse& whole) {
    wire::GetProfileResponse shown;
    // The assignment through the base class copies only the short profile. A field outside of it
    // stays hidden unless it is copied by hand, as matchesPlayed is.
    static_cast<wire::GetProfileShortResponse&>(shown) = whole;
    shown.matchesPlayed = whole.matchesPlayed;
    shown.egldBalance = "0";
    return shown;
}

wire::GetProfileResponse GetProfile(Call& call, const wire::GetProfileRequest& request) {
    auto id = request.userId.value_or("");
    // Another player's id ends here with the public part. The caller's own id or none goes on to
    // the whole profile.
    if (!id.empty() && id != call.userId) return publicProfile(call.world.account(id).profile);
    auto& account = call.me();
    // A copy, so that none of the values worked out below gets stored.
    auto profile = account.profile;
    constexpr auto seasonLength = World::seasonDays * 86400;
    // Both times are in seconds. If seasonDays were 30, season 2 would begin at 5,184,000 and end
    // at 7,776,000.
    profile.lastSeasonResetTime = call.world.season() * seasonLength;
    profile.seasonResetTime = profile.lastSeasonResetTime + seasonLength;
    // A cooldown that has run out is shown as none. This time is in milliseconds, unlike those of
    // the season.
    if (profile.surrenderCooldown <= call.world.milliseconds())
        profile.surrenderCooldown = 0, profile.surrenderCooldownType = {};
    profile.unlockedFeatures = unlockedFeatures(call.world, account);
    profile.claimableTokens = claimableZelt(call.world, account);
    // The conversion drops the fraction, so 2.9 is shown as 2 matches; only a whole one can be
    // played.
    profile.availableXPMatches = int(energyNow(call.world, account, assets::EnergyType::XpGames));
    profile.cashGamesRemaining = int(energyNow(call.world, account, assets::EnergyType::CashGames));
    if (profile.rankedMatchesPlayed > 0) profile.currentRankPosition = rankingPosition(call.world, call.userId);
    profile.energyRemaining = int(energyNow(call.world, account, assets::EnergyType::Stamina));
    if (auto* victor = victorOf(call.world, call.userId))
        profile.revenge = {victor->profile.username, victor->profile.commanderType, account.isRevengeFree};
    return profile;
}

void AcceptPolicies(Call& call, const Nothing&) {
    call.changeMe().profile.acceptedPoliciesVersion = call.catalogue().server.currentPolicyVersion;
}

void SetUserValues(Call& call, const wire::UserValues& values) {
    constexpr std::size_t most = 2000;
    // The limit holds for the four kinds of values together, not for each.
    if (values.ints.size() + values.bools.size() + values.strings.size() + values.floats.size() > most)
        throw Refusal(wire::ErrorCode::Generic, "Too many values");
    auto& kept = call.changeMe().profile.userValues;
    // The request replaces the whole set, so the old values are kept aside for the loop that
    // restores the claims.
    auto before = std::exchange(kept, values);
    // What was unlocked the game can't forget, and the improved starters it can't unlock.
    for (auto& [name, isSet] : values.bools)
        if (name.ends_with("Broken2Claimed")) kept.bools.erase(name);
    // This has to follow the loop above. Names ending in Broken2Claimed also end in Claimed, so
    // those that the server set earlier come back here, after the client's own were dropped.
    for (auto& [name, isSet] : before.bools)
        if (name.ends_with("Claimed")) kept.bools.set(name, isSet);
    bringDoz(call.world, call.userId);
}

void SetCommander(Call& call, const wire::SetCommanderRequest& request) {
    // The comparison relies on the commanders being numbered without gaps from just after None up
    // to Zevid.
    if (request.type <= wire::CommanderType::None || request.type > wire::CommanderType::Zevid)
        throw Refusal(wire::ErrorCode::Generic, "There is no such commander");
    // Without a companion there is nothing to check, and the assignment below then removes the
    // former one.
    if (auto pet = request.pet.value_or(""); !pet.empty()) {
        auto* owned = findItem(call.mine(), pet);
        // The companion must be owned, be of a pet type and not be on its way out of the account.
        if (!owned || !items::IsPet(owned->type) || isLeaving(call.me(), pet))
            throw Refusal(wire::ErrorCode::InvalidItem, "You have no such companion");
    }
    auto& profile = call.changeMe().profile;
    profile.commanderType = request.type;
    profile.commanderPet = request.pet;
}

void ChangeUsername(Call& call, const wire::ChangeUsernameRequest& request) {
    auto& name = request.username;
    if (!isUsername(name)) throw Refusal(wire::ErrorCode::Generic, "Invalid username");
    // The caller's own name passes this test, so only a name held by someone else is refused.
    if (auto owner = call.world.findByName(name); owner && *owner != call.userId)
        throw Refusal(wire::ErrorCode::Generic, "Username is already in use");
    rename(call.world, call.userId, name);
    count(call.world, call.userId, achievements::AchievementGroup::ChangeUsername);
}

// Its devices are asked to sign in as the other one from now on: its id alone opens no account.
void RetireAccount(Call& call, const wire::RetireAccountRequest& request) {
    call.world.account(request.newAccountId);    // refused if there is none
    if (request.newAccountId == call.userId) throw Refusal(wire::ErrorCode::SameUserNotAllowed, "That is you");
    // Records the successor and nothing else: belongings and profile stay where they are.
    call.changeMe().successor = request.newAccountId;
}

// Nothing of it stays but what others remember of their own matches and trades.
void DeleteAccount(Call& call, const Nothing&) {
    auto& world = call.world;
    if (!call.me().runningMatch.empty()) throw Refusal(wire::ErrorCode::Generic, "Finish your match first");
    // These two act for the account, so they come before its belongings and the account itself are
    // removed.
    takeBackAll(world, call.userId);
    leaveTower(world, call.userId);
    // The keys are gathered first and removed afterwards, so identities doesn't change while it is
    // being searched.
    for (auto& key : world.identities.ids([&](auto&, auto& identity) { return identity.userId == call.userId; }))
        world.identities.remove(key);
    // Needs the username, so it must run while the account still exists. SetReferrer accepts only
    // players without a referrer, so clearing the field lets them name another.
    for (auto& id : refereesOf(world, call.me().profile.username)) world.accounts.change(id).profile.referrer.clear();
    world.belongings.remove(call.userId);
    world.accounts.remove(call.userId);
}

wire::ExportSeedPhraseResponse ExportSeedPhrase(Call& call, const wire::ExportSeedPhraseRequest& request) {
    requireFeature(call.world, call.me(), wire::VipFeatureType::WalletExport);
    auto& linked = call.me().profile.linkedAccounts;
    // A link counts only if its flag is set and it isn't a device. Whoever has nothing but a
    // device is a guest.
    if (std::ranges::none_of(linked, [](auto& one) { return one.second && one.first != wire::AccountType::Device; }))
        throw Refusal(wire::ErrorCode::GuestNotAllowed, "Guests have no wallet of their own");
    // The phrase is worked out anew at each call from the word list, the wallet and the world's
    // secret; it isn't stored here.
    auto phrase = seedPhrase(call.catalogue().words, call.me().profile.wallet, call.world.tokenSecret());
    try {
        // encryptFor throws invalid_argument for a key it can't use, which becomes an ordinary
        // refusal.
        return {encryptFor(request.pubKey, phrase)};
    } catch (const std::invalid_argument&) { throw Refusal(wire::ErrorCode::Generic, "Invalid key"); }
}

void SetReferrer(Call& call, const wire::SetReferrerRequest& request) {
    auto referrer = call.world.findByName(request.userName);
    if (!referrer) throw Refusal(wire::ErrorCode::UserNotFound, "There is no such player");
    if (*referrer == call.userId) throw Refusal(wire::ErrorCode::SameUserNotAllowed, "That is you");
    if (!call.me().profile.referrer.empty()) throw Refusal(wire::ErrorCode::AlreadyRef, "You have a referrer already");
    call.changeMe().profile.referrer = request.userName;
    const std::string present = "referrer";    // once, though a referrer may leave and make room for another
    // Returns quietly instead of leaving it to claimOnce: the new referrer stands, but brings no
    // points a second time.
    if (isClaimed(call.me(), present)) return;
    claimOnce(call.world, call.userId, present);
    call.changeMe().refPoints += call.catalogue().server.refPointsForSettingReferrer;
}
std::vector<wire::RefWithRank> GetReferees(Call& call, const Nothing&) {
    std::vector<wire::RefWithRank> referees;
    for (auto& id : refereesOf(call.world, call.me().profile.username))
        referees.push_back({call.world.account(id).profile.maxRank, call.userId, id});
    return referees;
}

std::int32_t refChests(Call& call) {
    auto& server = call.catalogue().server;
    // Whole chests only, up to refMaxChests. With 250 points at 100 a chest, that is 2. clamped
    // brings the quotient into the range of 64 bits before it is compared.
    return std::int32_t(
        std::min<std::int64_t>((call.me().refPoints / server.refPointsPerChest).clamped(), server.refMaxChests));
}
wire::RefRewardResponse GetRefRewards(Call& call, const Nothing&) {
    // The remainder shows the way to the next chest: 250 points at 100 a chest give 50, beside the
    // 2 chests.
    return {call.me().refPoints % call.catalogue().server.refPointsPerChest, refChests(call)};
}
wire::GetPendingChestsResponse ClaimRefRewards(Call& call, const Nothing&) {
    auto chests = refChests(call);
    if (!chests) throw Refusal(wire::ErrorCode::Generic, "There is no chest to claim");
    // Takes only the points of the chests handed out now. Of 250 points, 50 remain, and points
    // beyond the limit of refMaxChests wait for another claim.
    call.changeMe().refPoints -= BigInteger(chests) * call.catalogue().server.refPointsPerChest;
    return {{openChests(call.world, call.userId, items::NftType::MiscChestSftBasic, chests)}, {}};
}

// The bare address, not a JSON text.
std::string GenerateDiscordLinkUrl(Call& call, const Nothing&) { return discordAddress(call.world, call.userId); }
void VerifyDiscordMember(Call& call, const Nothing&) { verifyDiscord(call.world, call.userId); }

}

void Functions::addProfile() {
    add(Code::GetProfile, GetProfile);
    add(Code::AcceptPolicies, AcceptPolicies);
    add(Code::SetUserValues, SetUserValues);
    add(Code::SetCommander, SetCommander);
    add(Code::ChangeUsername, ChangeUsername);
    add(Code::RetireAccount, RetireAccount);
    add(Code::DeleteAccount, DeleteAccount);
    add(Code::ExportSeedPhrase, ExportSeedPhrase);
    add(Code::GenerateDiscordLinkUrl, GenerateDiscordLinkUrl);
    add(Code::VerifyDiscordMember, VerifyDiscordMember);
    add(Code::SetReferrer, SetReferrer);
    add(Code::GetReferees, GetReferees);
    add(Code::GetRefRewards, GetRefRewards);
    add(Code::ClaimRefRewards, ClaimRefRewards);
}

}
