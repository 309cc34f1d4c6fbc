/*
 * Registers the ground tag for colliders and its store asset.
 */
#include "game/Board/Entities/Ground.h"

namespace tindlewick::entities {

DATA_ASSET(GroundStore, DataAsset)
COMPONENT(Ground, Component)

}
