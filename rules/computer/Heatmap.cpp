#include "rules/computer/Heatmap.h"

namespace tindlewick::gameplay::ai {
using board::BoardCoordinates;

Heatmap& Heatmap::AddLayer(const Guid& id, std::span<const BoardCoordinates> coordinates, float value, float falloff) {
    std::vector<BoardCoordinates> sources;
    for (auto c : coordinates)
        if (c.row >= 1 && c.row <= _rows && c.column >= 0 && c.column < _columns) sources.push_back(c);
    if (sources.empty()) return *this;    // a pawn that can strike nowhere threatens nobody

    std::vector<float> fading{value};
    for (int i = 0; i < _rows + _columns; ++i) fading.push_back(fading.back() * falloff);
    auto& layer = _layers.slot(id);
    for (std::size_t i = 0; i < layer.size(); ++i) _sum[i] -= layer[i];
    layer.assign(_sum.size(), 0);
    for (std::size_t i = 0; i < layer.size(); ++i) {
        BoardCoordinates cell{int(i) / _columns, int(i) % _columns};
        int distance = INT32_MAX;
        for (auto source : sources) distance = std::min(distance, cell.Distance(source));
        _sum[i] += layer[i] = fading[std::size_t(distance)];
    }
    return *this;
}

const float* Heatmap::at(const Matrix& matrix, BoardCoordinates c) const {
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
