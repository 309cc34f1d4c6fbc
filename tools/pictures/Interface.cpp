// The kit of the interface with its states, and the compositions that screens are made of.
#include "tools/pictures/Picture.h"

#include "engine/scene/Library.h"

namespace tindlewick::pictures {

PICTURE(settings) { Instantiate(library().get("Settings/SettingsPanel")); }

}
