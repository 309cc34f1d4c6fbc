#pragma once

#include "server/World.h"

namespace tindlewick::server {

/// Makes up for documents that are missing since the file was damaged: nobody is kept from playing for it. Belongs into
/// a change.
void mend(World& world);

}
