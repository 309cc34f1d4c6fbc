#pragma once

#include "engine/graphics/Renderer.h"
#include "game/Board/Board.h"

namespace tindlewick::board {

/// Whoever stands before the lit square that the player points at lets it be seen, unless he is a target himself.
class Veils : public Component {
private:
    void Update() override;
    void look();
    bool hides(const Tile& tile) const;

    Asset<match::MatchSubsystem> _matchSubsystem;
    float _strength = 0.5f, _duration = 0.15f;
    FIELDS(_matchSubsystem, _strength, _duration)

    std::vector<std::pair<Ref<Renderer>, float>> _changing;    // and how veiled it shall be
    double _lookedAt = 0;
};

}
