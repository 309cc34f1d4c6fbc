#include "engine/net/GameServerClient.h"
