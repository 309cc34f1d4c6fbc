/*
 * Has the library unload at once, then returns the wait for the next frame.
 */
#include "engine/scene/Catalog.h"

namespace tindlewick {

Promise<> UnloadUnusedAssets() {
    library().unloadUnused();
    return NextFrame();
}

}
