/*
 * Turns each reported computing time into a line with two decimals, which replaces the one before.
 */
#include "game/UI/HUD/ComputeTime.h"

namespace tindlewick::hud {

COMPONENT(AIComputeTimeRenderer, ImTextRenderer)

Task<> AIComputeTimeRenderer::Start() {
    _ai->OnComputed.add(this, [this](auto time) { _text = fmt::format("AI Compute: {:.2f} sec", time.count()); });
    return {};
}

}
