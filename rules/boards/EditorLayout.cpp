/*
 * Turns a board drawn as rows of characters into a Layout. Loaded checks the drawing first, so
 * that the rest can read the fields without checks of their own. Zones, obstacles and capture
 * points are each gathered in a separate pass over the fields, row by row.
 */
#include "rules/boards/EditorLayout.h"

#include "engine/base/Application.h"

namespace tindlewick::board {

DATA_ASSET(EditorLayout, DataAsset)

namespace {
// Characters with a fixed meaning. Any other must be a key of the asset's obstacles, or loading
// fails.
constexpr std::string_view known = ".AB*123456789";
Guid newId() { return Guid::random(Application::current().random()); }
}

void EditorLayout::Loaded() {
    auto size = Layout::Empty().boardSize;
    if (std::ssize(_rows) != size.row) throw AuthoringError(fmt::format("{}: a board has {} rows", path(), size.row));
    for (auto& row : _rows) {
        if (std::ssize(row) != size.column)
            throw AuthoringError(fmt::format("{}: '{}' should have {} squares", path(), row, size.column));
        for (char field : row)
            if (known.find(field) == known.npos && !_obstacles.contains(std::string(1, field)))
                throw AuthoringError(fmt::format("{}: '{}' is not among the obstacles", path(), field));
    }
}

// The first drawn row is row 1 of the board, not 0, while columns count from 0: the fourth
// character of the first line is {1, 3}.
template <class F> void EditorLayout::forEachField(F visit) const {
    for (int row = 0; row < std::ssize(_rows); ++row)
        for (int column = 0; column < std::ssize(_rows[std::size_t(row)]); ++column)
            visit(_rows[std::size_t(row)][std::size_t(column)], BoardCoordinates{row + 1, column});
}

std::vector<Zone> EditorLayout::zones() const {
    std::vector<Zone> zones;
    forEachField([&](char field, BoardCoordinates square) {
        if (field == 'A' || field == 'B') zones.push_back({square, field == 'A' ? Player::A : Player::B});
    });
    return zones;
}

std::vector<Obstacle> EditorLayout::obstacles() const {
    std::vector<Obstacle> obstacles;
    forEachField([&](char field, BoardCoordinates square) {
        if (auto* behaviours = _obstacles.find(std::string(1, field)))
            obstacles.push_back({newId(), square, *behaviours});
    });
    return obstacles;
}

std::vector<CapturePoint> EditorLayout::capturePoints() const {
    std::vector<CapturePoint> points;
    // Squares with the same digit make up one capture point: two fields with 3 give one point with
    // a zone of two squares. Each * is a point of its own.
    Map<char, CapturePoint> together;
    forEachField([&](char field, BoardCoordinates square) {
        if (field == '*') points.push_back({newId(), {square}, Player::None});
        if (field >= '1' && field <= '9') together.slot(field).zone.push_back(square);
    });
    // The ids are given once the squares are gathered, one for a whole group. These points follow
    // those of the * fields.
    for (auto& [field, point] : together) {
        point.id = newId();
        points.push_back(std::move(point));
    }
    return points;
}

// Initialisers in braces run in order, so obstacles draw their ids before capture points. Swapping
// them would hand out the ids differently.
Layout EditorLayout::toLayout() const {
    return {.arena = std::string(enumeratorsOf<scenes::Level>().name(std::int64_t(_arena))),
            .boardSize = Layout::Empty().boardSize,
            .zones = zones(),
            .obstacles = obstacles(),
            .capturePoints = capturePoints()};
}

// Ids are drawn anew at each toLayout and can't be compared, so a board is known by its arena and
// the squares of its obstacles. Zones, capture points and behaviours are not looked at.
bool EditorLayout::isThatOf(const Layout& layout) const {
    auto squares = [](auto& obstacles) {
        std::vector<int> squares;
        for (auto& obstacle : obstacles)
            squares.push_back(GetIndexFromCoordinates(obstacle.coordinates, Layout::Empty().boardSize.column));
        // Sorted, so that the order in which obstacles are listed makes no difference.
        std::ranges::sort(squares);
        return squares;
    };
    const auto drawn = toLayout();
    return drawn.arena == layout.arena && squares(drawn.obstacles) == squares(layout.obstacles);
}

}
