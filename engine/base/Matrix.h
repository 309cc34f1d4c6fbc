#pragma once

#include "engine/base/Values.h"

#include <stdexcept>

namespace tindlewick {

/// A grid of numbers that are reckoned cell by cell. Copies share their cells.
class Matrix {
public:
    Matrix() = default;
    Matrix(int rows, int columns)
        : Rows(rows),
          Columns(columns),
          _data(std::make_shared<std::vector<float>>(std::size_t(rows) * std::size_t(columns))) {}

    int Rows = 0, Columns = 0;
    float& operator()(int row, int column) { return (*_data)[index(row, column)]; }
    float operator()(int row, int column) const { return (*_data)[index(row, column)]; }

    float Max() const;    ///< of no cells: the lowest number
    float Min() const;

    // Of two sizes, what both have.
    friend Matrix operator+(const Matrix& left, const Matrix& right) { return each(left, right, std::plus<float>()); }
    friend Matrix operator-(const Matrix& left, const Matrix& right) { return each(left, right, std::minus<float>()); }
    friend Matrix operator*(const Matrix& left, const Matrix& right) {
        return each(left, right, std::multiplies<float>());
    }
    friend bool operator==(const Matrix& left, const Matrix& right);

    /// The cells as a picture, rows from left to right and columns from its lower edge up; all alike are black.
    std::vector<Color> colors(const Gradient& gradient, int width, int height) const;

private:
    template <class F> static Matrix each(const Matrix& left, const Matrix& right, F call) {
        Matrix result(std::min(left.Rows, right.Rows), std::min(left.Columns, right.Columns));
        for (int r = 0; r < result.Rows; ++r)
            for (int c = 0; c < result.Columns; ++c) result(r, c) = call(left(r, c), right(r, c));
        return result;
    }
    std::size_t index(int row, int column) const {
        if (row < 0 || row >= Rows || column < 0 || column >= Columns)
            throw std::out_of_range(fmt::format("cell {}, {} of {} x {}", row, column, Rows, Columns));
        return std::size_t(row) * std::size_t(Columns) + std::size_t(column);
    }
    std::shared_ptr<std::vector<float>> _data;
};

}
