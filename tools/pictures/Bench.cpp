#include "tools/pictures/Picture.h"

#include "engine/scene/Library.h"
#include "game/Board/Bench/AbilityDebugger.h"

// tools/shot ability "Charge close mirrored" a.png --seconds 1.5,1.8,2.1: a case of assets/Bench, from the moment at
// which its answer comes. As players see it, or closer; mirrored: the opponent acts; window: with all that
// ./play --bench shows.
namespace tindlewick::pictures {

static const Picture ability("ability",
                             [](const std::string& words) {
                                 auto has = [&](std::string_view word) { return words.find(word) != words.npos; };
                                 auto& debugger =
                                     *Instantiate(library().get(has("window") ? "Stage/Bench" : "Stage/BenchDebugger"))
                                          ->find<bench::AbilityDebugger>();
                                 auto& ability =
                                     library().asset<bench::AbilityCase>("Bench/" + words.substr(0, words.find(' ')));
                                 if (has("close")) debugger.LookCloser();
                                 debugger.Debug(Ref(&ability), has("mirrored")).forget();
                             },
                             {2400, 1080});

}
