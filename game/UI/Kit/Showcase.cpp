#include "game/UI/Kit/Showcase.h"

namespace tindlewick::kit {

COMPONENT(shared::TabController<ShowcaseTab>, Component)
COMPONENT(ShowcaseTabs, shared::TabController<ShowcaseTab>)

}
