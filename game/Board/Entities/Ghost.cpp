/*
 * Registers the component, which forwards to the Pawn and Ghostable beside it.
 */
#include "game/Board/Entities/Ghost.h"

namespace tindlewick::entities {

COMPONENT(Ghost, Component)

}
