#pragma once

#include "server/Listener.h"
#include "server/World.h"

namespace tindlewick::server {

/// The page on which a purchase is paid or given up: /checkout/PURCHASE/SECRET. Only a POST changes anything.
HttpReply checkout(World& world, const HttpCall& call);

}
