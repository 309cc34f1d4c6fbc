/*
 * Turns lists of squares into a field of values that fade with distance. AddLayer counts the steps
 * from every square to the nearest source, looks up the faded value for that many, and swaps the
 * pawn's former layer for the new one within a running sum. Sample reads that sum, so its cost
 * doesn't grow with the number of layers; to ignore a pawn, his own layer is subtracted again.
 */
#include "rules/computer/Heatmap.h"

namespace tindlewick::gameplay::ai {
using board::BoardCoordinates;

Heatmap& Heatmap::AddLayer(const Guid& id, std::span<const BoardCoordinates> coordinates, float value, float falloff) {
    // More than the longest way across the grid, which is rows + columns - 2, so it can mean "not
    // reached yet".
    const int unreached = _rows + _columns;
    std::vector<int> steps(_sum.size(), unreached);
    auto at = [&](int row, int column) -> int& { return steps[std::size_t(row * _columns + column)]; };
    bool isSomewhere = false;
    for (auto c : coordinates) {
        if (c.row < 1 || c.row > _rows || c.column < 0 || c.column >= _columns) continue;
        isSomewhere = true;
        if (c.row < _rows) at(c.row, c.column) = 0;
        else at(_rows - 1, c.column) = std::min(at(_rows - 1, c.column), 1);    // just outside
    }
    if (!isSomewhere) return *this;    // a pawn that can strike nowhere threatens nobody

    // Once there and once back, every square learns from those beside it how far the nearest source is.
    auto learn = [&](int row, int column, int from) { at(row, column) = std::min(at(row, column), from + 1); };
    for (int row = 0; row < _rows; ++row)
        for (int column = 0; column < _columns; ++column) {
            if (row > 0) learn(row, column, at(row - 1, column));
            if (column > 0) learn(row, column, at(row, column - 1));
        }
    for (int row = _rows - 1; row >= 0; --row)
        for (int column = _columns - 1; column >= 0; --column) {
            if (row + 1 < _rows) learn(row, column, at(row + 1, column));
            if (column + 1 < _columns) learn(row, column, at(row, column + 1));
        }

    // Indexed by steps: a value of 1 with a falloff of 0.75 gives 1, 0.75, 0.5625 and so on.
    std::vector<float> fading{value};
    for (int i = 0; i < unreached; ++i) fading.push_back(fading.back() * falloff);
    auto& layer = _layers.slot(id);
    // What the layer held must leave the sum before it is overwritten, or it would count twice.
    for (std::size_t i = 0; i < layer.size(); ++i) _sum[i] -= layer[i];
    layer.assign(_sum.size(), 0);
    for (std::size_t i = 0; i < layer.size(); ++i) _sum[i] += layer[i] = fading[std::size_t(steps[i])];
    return *this;
}

const float* Heatmap::at(const Matrix& matrix, BoardCoordinates c) const {
    // Row 0 has cells, but counts as outside here, so sampling it gives 0.
    bool isInside = c.row >= 1 && c.row < _rows && c.column >= 0 && c.column < _columns;
    return isInside ? &matrix[std::size_t(c.row * _columns + c.column)] : nullptr;
}

float Heatmap::Sample(BoardCoordinates square) const {
    auto* cell = at(_sum, square);
    return cell ? *cell : 0;
}

float Heatmap::Sample(BoardCoordinates square, const Guid& ignoredLayer) const {
    auto* layer = _layers.find(ignoredLayer);
    auto* own = layer ? at(*layer, square) : nullptr;
    return Sample(square) - (own ? *own : 0);
}

}
