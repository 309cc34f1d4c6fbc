#pragma once

#include "protocol/BoardRecords.h"

namespace tindlewick::gameplay::ai {

/// How threatened or covered every square is: a layer for each pawn, strongest where it can strike and fading from
/// there. Its size is that of the whole grid, the rows of the commanders included.
class Heatmap {
public:
    Heatmap(int rows, int columns) : _rows(rows), _columns(columns), _sum(std::size_t(rows) * std::size_t(columns)) {}

    Heatmap& AddLayer(const Guid& id, std::span<const board::BoardCoordinates> coordinates, float value, float falloff);
    float Sample(board::BoardCoordinates square) const;
    /// Without what one pawn adds itself.
    float Sample(board::BoardCoordinates square, const Guid& ignoredLayer) const;

private:
    using Matrix = std::vector<float>;
    const float* at(const Matrix& matrix, board::BoardCoordinates square) const;

    int _rows, _columns;
    Map<Guid, Matrix> _layers;
    Matrix _sum;
};

}
