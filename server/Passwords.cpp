/*
 * Lets a player who forgot his password set a new one through a mailed address. askForPassword
 * opens a secret for the identity's key and mails it; passwordPage finds the key again by that
 * secret and shows the page in the state that fits. The secret is closed only after the new
 * password is stored, so a refused try can be repeated at the same address.
 */
#include "server/Passwords.h"

#include "engine/base/Files.h"
#include "engine/base/Replace.h"
#include "server/Pages.h"
#include "server/SignIn.h"
#include "server/Tokens.h"

namespace tindlewick::server {

constexpr auto page = "password";
constexpr std::int64_t holdsFor = 30 * 60, betweenMails = 60;    // seconds

void askForPassword(World& world, const std::string& email) {
    if (!world.sendMail) throw Refusal(wire::ErrorCode::Generic, "This server sends no e-mails.");
    const auto key = emailKey(email);
    if (!world.identities.find(key)) return;
    // Nobody fills another's mailbox.
    if (auto last = world.secretPages.openedAt(page, key); last && world.seconds() - last < betweenMails) return;

    const auto secret = world.secretPages.open(page, key, world.seconds(), holdsFor);
    auto text = readFile(world.settings().content / "mails/password.txt");
    replaceAll(text, "{address}", fmt::format("{}/password/{}", world.address, secret));
    // The template's first line is the subject and the rest is the body. It needs that line break,
    // because substr throws beyond the end.
    const auto subject = text.substr(0, text.find('\n'));
    world.sendMail({email, subject, text.substr(subject.size() + 1)});
}

HttpReply passwordPage(World& world, const HttpCall& call) {
    const auto secret = call.path.substr(std::string_view("/password/").size());
    const auto key = world.secretPages.ownerOf(page, secret, world.seconds());
    auto* identity = key ? world.identities.find(*key) : nullptr;
    auto show = [&](std::string_view state) {
        Page shown(world, call, page, state);
        if (identity) shown.fill("{email}", world.account(identity->userId).profile.email);
        return std::move(shown).reply();
    };
    if (!identity) return show("over");
    if (call.method != "POST") return show("open");

    const auto password = formField(call, "password");
    if (password.size() < shortestPassword) return show("short");
    if (password != formField(call, "again")) return show("different");
    // The new hash and the end of the older sessions belong together, so one change holds both.
    world.change([&] {
        world.identities.change(*key).password = hashPassword(password);
        // Whoever knew the old one is out.
        world.accounts.change(identity->userId).sessionsFrom = world.seconds();
    });
    world.secretPages.close(secret);
    return show("done");
}

}
