#include "tools/pictures/Picture.h"

namespace tindlewick::pictures {

PICTURE(title) { Instantiate(library().get("Title/Flame")); }
PICTURE(icon) { Instantiate(library().get("Title/Icon")); }    // assets/Icon.png

}
