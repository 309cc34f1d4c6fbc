#pragma once

#include "game/Board/Board.h"
#include "game/Board/TileLook.h"
#include "game/Board/TileRendererContext.h"

namespace tindlewick::board {

/// Shows a highlight on all squares at once. It ranks what the highlight says of a square, and stacks the layers that
/// this names. The newest highlight wins at once.
class TileRenderer : public Component {
public:
    Promise<> Draw(TileRendererContext context);    ///< ends when every square shows it
    Promise<> Clear();

    using Layers = Map<ProceduralTileMaterialLayer, ProceduralTileMaterialPropertiesLayer>;
    struct Look {
        ProceduralTileMaterialProperties primary;
        std::optional<ProceduralTileMaterialProperties> secondary;    ///< it swings between both
    };
    Look Compute(BoardCoordinates square, const TileRendererContext& context) const;

private:
    void AddIndicators(ProceduralTileMaterialPropertiesBuilder& to, BoardCoordinates square,
                       const TileRendererContext& context) const;
    const ProceduralTileMaterialPropertiesLayer* layer(ProceduralTileMaterialLayer layer, wire::PawnType type) const;
    template <class F> Promise<> ShowAll(F lookOf);

    float _actionIndicatorTileDesaturation = 0.65f;
    float _aimGrowth = 1.18f;    // of the ring round somebody, and back
    Layers _proceduralTilLayers;
    Map<wire::PawnType, Layers> _pawnProceduralTilLayers;    // in place of single layers
    Transition _transition, _pulsing;
    FIELDS(_actionIndicatorTileDesaturation, _aimGrowth, _proceduralTilLayers, _pawnProceduralTilLayers, _transition,
           _pulsing)
};

}
