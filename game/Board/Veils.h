#pragma once

#include "engine/graphics/Renderer.h"
#include "game/Board/Board.h"

namespace tindlewick::board {

/// Whoever stands before the lit square that the player points at lets it be seen, unless he is a target himself.
class Veils : public Component {
private:
    void Update() override;
    struct Veil {
        Ref<SceneObject> figure;
        float strength;
        friend bool operator==(const Veil&, const Veil&) = default;
    };
    std::vector<Veil> Hiding() const;    ///< who stands in the way now
    void Fade(SceneObject& figure, float wanted);

    Asset<match::MatchSubsystem> _matchSubsystem;
    float _strength = 0.5f, _duration = 0.15f;
    FIELDS(_matchSubsystem, _strength, _duration)

    std::vector<Veil> _veiled;
    std::vector<std::pair<Ref<Renderer>, float>> _changing;    // and how veiled it shall be
};

}
