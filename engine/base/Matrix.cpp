#include "engine/base/Matrix.h"

#include <limits>

namespace tindlewick {

float Matrix::Max() const {
    float most = std::numeric_limits<float>::lowest();
    if (_data)
        for (float cell : *_data) most = most < cell ? cell : most;
    return most;
}
float Matrix::Min() const {
    float least = std::numeric_limits<float>::max();
    if (_data)
        for (float cell : *_data) least = cell < least ? cell : least;
    return least;
}

bool operator==(const Matrix& left, const Matrix& right) {
    if (left.Rows != right.Rows || left.Columns != right.Columns) return false;
    return left._data == right._data || (left._data && right._data && *left._data == *right._data);
}

std::vector<Color> Matrix::colors(const Gradient& gradient, int width, int height) const {
    std::vector<Color> pixels(std::size_t(width) * std::size_t(height), Color{0, 0, 0, 1});
    float least = Min(), range = Max() - least;
    if (range == 0 || Rows == 0 || Columns == 0) return pixels;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            int row = int(std::floor(float(Rows) / float(width) * float(x)));
            int column = int(std::floor(float(Columns) / float(height) * float(y)));
            // Rounding may reach the edge itself.
            float cell = (*this)(std::min(row, Rows - 1), std::min(column, Columns - 1));
            pixels[std::size_t(y) * std::size_t(width) + std::size_t(x)] = gradient.at((cell - least) / range);
        }
    return pixels;
}

}
