/*
 * Registers the GroundStore asset and the Ground component with the engine.
 */
#include "game/Gameplay/Entities/Ground.h"

namespace tindlewick::entities {

DATA_ASSET(GroundStore, DataAsset)
COMPONENT(Ground, Component)

}
