#pragma once

#include "engine/motion/Tween.h"
#include "game/Board/TileMaterial.h"

namespace tindlewick::board {

/// How long a change takes, and how it runs.
struct Transition {
    float duration = 0.25f;
    Ease easing = Ease::Linear;
    FIELDS(duration, easing)
};

/// What a square shows of the match: a mark in its colour, or a painted rectangle, and a dot. The newest call wins,
/// also over a change that still runs.
class TileLook : public Component {
public:
    using Properties = ProceduralTileMaterialProperties;
    Task<> Static(Properties properties, std::optional<Transition> transition = {});    ///< ends when it shows that
    /// Swings between two looks until the next call; ends when it has begun to.
    Task<> Pulsing(Properties from, Properties to, Transition pulse, std::optional<Transition> transition = {});
    const Properties& shown() const { return _shown; }
    bool isLit() const { return _shown.mark && _shown.color.a > 0.1f; }
    void Lift(float height);    ///< onto what covers the ground

private:
    void Created() override;
    Tween change(Properties to, Transition transition);
    void show(const Properties& properties);

    Ref<Renderer> _mark, _square;
    Ref<Renderer> _through;    // the mark again, over whoever stands before it
    float _throughFigures = 0.55f;
    std::vector<Asset<Model>> _behindFigures;    // the marks that don't: they lie round somebody
    FIELDS(_mark, _square, _through, _throughFigures, _behindFigures)

    Properties _shown, _wanted, _pulsingTo;
    bool _pulsing = false;
    Latest _newest;
    std::optional<ProceduralTileMaterial> _material;    // of the square, once it is painted
};

}
