#include "tools/pictures/Picture.h"

#include "engine/scene/Library.h"

namespace tindlewick::pictures {

static const Picture far("stage-far", [] { Instantiate(library().get("Stage/Match")); });
static const Picture near("stage-near", [] { Instantiate(library().get("Stage/Shot")); });
static const Picture hub("hub-empty", [] { Instantiate(library().get("Stage/Hub")); });

}
