/*
 * A picture into which nothing is put: its body is empty.
 */
#include "tools/pictures/Picture.h"

namespace tindlewick::pictures {

PICTURE(dark) {}

}
