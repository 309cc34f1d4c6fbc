#include "tools/pictures/Picture.h"

#include "game/Gameplay/Entities/Pawn.h"

namespace tindlewick::pictures {

PICTURE(pawns) { Instantiate(library().get("Pawns/Stage")); }

}
