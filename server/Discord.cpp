/*
 * Serves the page on which a player links his account and joins the group, reached through a
 * secret that stands for his user id. discordAddress makes the secret; discordPage resolves it,
 * carries out a posted wish and shows the state that results; verifyDiscord turns linked and
 * joined into the verified mark. Linking and verifying both send the game a notification.
 */
#include "server/Discord.h"

#include "server/Pages.h"

namespace tindlewick::server {

constexpr auto page = "discord";
constexpr std::int64_t holdsFor = 24 * 3600;

std::string discordAddress(World& world, const std::string& userId) {
    return fmt::format("{}/discord/{}", world.address, world.secretPages.open(page, userId, world.seconds(), holdsFor));
}

static void tell(World& world, const std::string& userId) {
    auto& profile = world.account(userId).profile;
    world.notify(
        userId, wire::NotificationCode::DiscordLinked,
        wire::DiscordNotification{.isLinked = !profile.discordId.empty(), .isVerified = profile.discordVerified});
}

// Who comes by the group's own address is known by what his browser kept from the other one.
HttpReply discordPage(World& world, const HttpCall& call) {
    constexpr std::string_view start = "/discord/";
    // /discord/abc gives the secret abc; a path without that prefix falls back on the cookie that
    // an earlier reply set below.
    const auto secret = call.path.starts_with(start) ? call.path.substr(start.size()) : call.cookie;
    const auto userId = world.secretPages.ownerOf(page, secret, world.seconds());
    if (!userId || !world.accounts.find(*userId)) return Page(world, call, page, "over").reply();

    const auto wish = call.method == "POST" ? formField(call, "do") : "";
    // Asked anew each time, for a link wish changes the answer between the checks and the choice
    // of the page.
    auto isLinked = [&] { return !world.account(*userId).profile.discordId.empty(); };
    if (wish == "link" && !isLinked())
        world.change([&] {
            auto& profile = world.accounts.change(*userId).profile;
            profile.discordId = profile.username;
            tell(world, *userId);
        });
    if (wish == "join" && isLinked()) world.change([&] { world.accounts.change(*userId).hasJoinedDiscord = true; });

    auto& account = world.account(*userId);
    Page shown(world, call, page, !isLinked() ? "unlinked" : account.hasJoinedDiscord ? "joined" : "linked");
    auto reply = std::move(shown.fill("{name}", account.profile.username)).reply();
    reply.cookie = secret;
    return reply;
}

void verifyDiscord(World& world, const std::string& userId) {
    auto& account = world.accounts.change(userId);
    account.profile.discordVerified = !account.profile.discordId.empty() && account.hasJoinedDiscord;
    tell(world, userId);
}

}
