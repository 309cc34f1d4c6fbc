/*
 * Declares a text overlay that gets its line from an event of the computer's turns.
 */
#pragma once

#include "engine/widgets/ImTextRenderer.h"
#include "game/Core/Match/LocalMatch.h"

namespace tindlewick::hud {

/// Tells developers how long the computer thought last.
class AIComputeTimeRenderer : public ImTextRenderer {
private:
    Task<> Start() override;
    // Nothing is drawn until the first time has been reported.
    bool ShouldDisplay() override { return !_text.empty(); }
    std::string GetText() override { return _text; }
    Color GetColor() override { return {1, 1, 1, 1}; }

    Asset<match::ComputerTurns> _ai;
    FIELDS(_ai)
    std::string _text;
};

}
