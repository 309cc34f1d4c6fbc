/*
 * Answers what a game asks around its sign-in: whether its version still serves, what a device is
 * linked to, the sign-in token, a forgotten password, the time and the configurations. The
 * handlers reach the world and the catalogue through their Call, and turn a request down by
 * throwing a Refusal. addSession ties each one to its code and says which of them anybody may
 * call.
 */
#include "server/Functions.h"
#include "server/Passwords.h"
#include "server/Rewards.h"
#include "server/SignIn.h"

namespace tindlewick::server {
namespace {

wire::CheckVersionV2Response CheckVersionV2(Call& call, const wire::CheckVersionV2Request& request) {
    auto& newest = call.catalogue().server.version;
    if (request.version.major < newest.major)
        throw Refusal(wire::ErrorCode::OldVersionMajor, "This version of the game is too old");
    // Pairs compare the major number first. With 2.5 as the newest, 2.4 is told to update, 2.5 and
    // 3.0 proceed, and 1.9 was already refused above.
    bool isOld = std::pair(request.version.major, request.version.minor) < std::pair(newest.major, newest.minor);
    return {isOld ? wire::VersionOutcome::Update : wire::VersionOutcome::Proceed, ""};
}

wire::NowResponse Now(Call& call, const Nothing&) { return {call.world.milliseconds()}; }

wire::CheckDeviceResponse CheckDeviceId(Call& call, const wire::CheckDeviceIdRequest& request) {
    wire::CheckDeviceResponse answer;
    auto* device = call.world.identities.find(identityKey("device", request.deviceId));
    // For an unknown device neither flag is set below; both keep their defaults.
    if (!device) return answer;
    auto& successor = call.world.account(device->userId).successor;
    // Follows one step to the account that succeeded this one, if there is any, so that the links
    // reported are those of the successor.
    auto& account = call.world.account(successor.empty() ? device->userId : successor);
    // The device's own link doesn't count: an account with nothing else is reported as unlinked.
    for (auto& [type, linked] : account.profile.linkedAccounts)
        if (linked && type != wire::AccountType::Device) answer.accountTypes.push_back(type);
    answer.hasLinkedAccounts = !answer.accountTypes.empty();
    answer.hasUnlinkedAccount = !answer.hasLinkedAccounts;
    return answer;
}

// Who called Doz when nobody listened hasn't called in vain.
void InitSession(Call& call, const RawJson&) { bringDoz(call.world, call.userId); }

// Whoever knows the state has asked for the token; it is told once.
wire::GetAuthTokenResponse GetAuthToken(Call& call, const wire::GetAuthTokenRequest& request) {
    // extract takes the entry out of the map, so a second request with the same state is refused
    // just like one that comes too early.
    auto arrived = call.world.signInTokens.extract(request.state);
    if (arrived.empty()) throw Refusal(wire::ErrorCode::Generic, "The sign-in isn't finished yet");
    return {arrived.mapped()};
}

void ForgotPassword(Call& call, const wire::ForgotPasswordRequest& request) {
    askForPassword(call.world, request.email);
}

void SavePushNotificationToken(Call& call, const wire::SavePushNotificationTokenRequest& request) {
    // Compares through me() first, so that an unchanged token doesn't go through changeMe().
    if (call.me().pushToken != request.token) call.changeMe().pushToken = request.token;
}

// The configurations are the files that the game ships with.
const wire::GetServerConfigurationResponse& GetServerConfiguration(Call& call, const Nothing&) {
    return call.catalogue().server;
}
const wire::GetGameplayConfigurationResponse& GetGameplayConfiguration(Call& call, const Nothing&) {
    return call.catalogue().gameplay;
}
const wire::GetBattleTowerConfigResponse& GetBattleTowerConfiguration(Call& call, const Nothing&) {
    return call.catalogue().battleTower;
}

}

void Functions::addSession() {
    // The handlers for anybody use neither call.userId nor call.me(). One that needs the caller's
    // account belongs in the group below.
    add(Code::CheckVersionV2, CheckVersionV2, {}, Who::Anybody);
    add(Code::CheckDeviceId, CheckDeviceId, {}, Who::Anybody);
    add(Code::GetAuthToken, GetAuthToken, {}, Who::Anybody);
    add(Code::ForgotPassword, ForgotPassword, {}, Who::Anybody);
    add(Code::Now, Now, {}, Who::Anybody);
    add(Code::InitSession, InitSession);
    add(Code::SavePushNotificationToken, SavePushNotificationToken);
    add(Code::GetServerConfiguration, GetServerConfiguration);
    add(Code::GetGameplayConfiguration, GetGameplayConfiguration);
    add(Code::GetBattleTowerConfiguration, GetBattleTowerConfiguration);
}

}
