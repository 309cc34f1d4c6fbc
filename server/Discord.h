#pragma once

#include "server/Listener.h"
#include "server/World.h"

namespace tindlewick::server {

/// The service where players chat can't be asked from here, so a page of ours stands in for it: it has a button to link
/// an account, and one to join the game's group.
std::string discordAddress(World& world, const std::string& userId);
HttpReply discordPage(World& world, const HttpCall& call);

/// Tells the game whether its player is linked, and has joined.
void verifyDiscord(World& world, const std::string& userId);

}
