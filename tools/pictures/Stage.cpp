#include "tools/pictures/Picture.h"

#include "engine/scene/Library.h"

namespace tindlewick::pictures {

static const Picture far("stage-far", [] { Instantiate(library().get("Stage/Match")); });
static const Picture near("stage-near", [] {
    Instantiate(library().get("Stage/Shot"));
    while (Application::current().time() < 1.42) Application::current().step(1 / 60.);    // the arrow has just arrived
});
static const Picture hub("hub-empty", [] { Instantiate(library().get("Stage/Hub")); });

}
