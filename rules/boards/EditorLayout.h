#pragma once

#include "engine/scene/Library.h"
#include "protocol/BoardRecords.h"
#include "protocol/Level.h"

namespace tindlewick::board {

/// A board as a designer draws it: a line of text for each row, the first next to side A's commander.
///
///     .     nothing                      *        a capture point
///     A B   where a side places          1 to 9   the squares of one capture point together
///
/// Every other character is an obstacle, explained under `obstacles`. Conversions give new ids each time.
class EditorLayout : public DataAsset {
public:
    std::vector<Zone> zones() const;
    std::vector<Obstacle> obstacles() const;
    std::vector<CapturePoint> capturePoints() const;
    Layout toLayout() const;
    bool isThatOf(const Layout& layout) const;    ///< by what stands where; ids are new in each match

private:
    void Loaded() override;
    template <class F> void forEachField(F visit) const;

    scenes::Level _arena = scenes::Level::Vedurev;
    std::vector<std::string> _rows;
    Map<std::string, ObstacleBehaviours> _obstacles;
    FIELDS(_arena, _rows, _obstacles)
};

}
