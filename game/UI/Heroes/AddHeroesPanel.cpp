/*
 * Makes the panel known to the engine as a plain component.
 */
#include "game/UI/Heroes/AddHeroesPanel.h"

namespace tindlewick::cards {

COMPONENT(AddHeroesPanel, Component)

}
