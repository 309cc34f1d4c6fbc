/*
 * Registers the abstract panel, whose Init each concrete panel supplies.
 */
#include "game/Kit/Heroes/AddHeroesPanel.h"

namespace tindlewick::cards {

COMPONENT(AddHeroesPanel, Component)

}
