/*
 * Puts the title's icon up alone, ready to be pictured.
 */
#include "tools/pictures/Picture.h"

namespace tindlewick::pictures {

PICTURE(icon) { Instantiate(library().get("Title/Icon")); }    // assets/Icon.png

}
