#pragma once

#include "server/Listener.h"
#include "server/World.h"

namespace tindlewick::server {

/// Sends whoever forgot his password a secret address, where he sets a new one. What the asker sees is the same for
/// every address: nobody learns who plays.
void askForPassword(World& world, const std::string& email);

/// /password/SECRET. It holds for half an hour, and until the password is set.
HttpReply passwordPage(World& world, const HttpCall& call);

}
