#pragma once

#include "protocol/BoardRecords.h"

// Shapes of squares around the one where a pawn stands. Reach.h says who has which.
namespace tindlewick::board {

using Squares = std::span<const BoardCoordinates>;    ///< those that block

/// The one that every shape replaces in part: it reaches nothing and refuses no target.
class CoordinateSpace {
public:
    virtual ~CoordinateSpace() = default;
    /// All squares of the shape, also those outside the board. The order is a rule: effects come in it.
    virtual std::vector<BoardCoordinates> GetCoordinates(BoardCoordinates origin, Squares obstacles = {}) const;
    virtual bool IsValid(BoardCoordinates origin, BoardCoordinates target, Squares obstacles = {}) const;
    /// What an aim at the target covers.
    virtual std::vector<BoardCoordinates> GetTargetCoordinates(BoardCoordinates origin, BoardCoordinates target,
                                                               Squares obstacles = {}) const;
};

/// A filled square around the origin.
class AreaCoordinateSpace : public CoordinateSpace {
public:
    explicit AreaCoordinateSpace(int offset = 1) : _offset(offset) {}
    std::vector<BoardCoordinates> GetCoordinates(BoardCoordinates origin, Squares obstacles = {}) const override;
    bool IsValid(BoardCoordinates origin, BoardCoordinates target, Squares obstacles = {}) const override;

protected:
    int _offset;
};

/// Its outline alone.
class RingCoordinateSpace : public AreaCoordinateSpace {
public:
    explicit RingCoordinateSpace(int offset = 1, bool blockedByObstacles = true)
        : AreaCoordinateSpace(offset), _blockedByObstacles(blockedByObstacles) {}
    bool IsValid(BoardCoordinates origin, BoardCoordinates target, Squares obstacles = {}) const override;

private:
    bool _blockedByObstacles;
};

/// Lines along the row and the column, as far as nothing blocks them. An aim covers the whole way.
class CrossCoordinateSpace : public CoordinateSpace {
public:
    explicit CrossCoordinateSpace(int distance = 3, int originOffset = 0)
        : _distance(distance), _originOffset(originOffset) {}
    std::vector<BoardCoordinates> GetCoordinates(BoardCoordinates origin, Squares obstacles = {}) const override;
    bool IsValid(BoardCoordinates origin, BoardCoordinates target, Squares obstacles = {}) const override;
    std::vector<BoardCoordinates> GetTargetCoordinates(BoardCoordinates origin, BoardCoordinates target,
                                                       Squares obstacles = {}) const override;

private:
    int _distance, _originOffset;    // beyond the squares that the line skips
};

// ---- knight ------------------------------------------------------------------------------------------------------
class ChargeSkillCoordinateSpace : public CrossCoordinateSpace {
public:
    explicit ChargeSkillCoordinateSpace(int originOffset = 1, int distance = 3)
        : CrossCoordinateSpace(distance, originOffset) {}
    std::vector<BoardCoordinates> GetTargetCoordinates(BoardCoordinates origin, BoardCoordinates target,
                                                       Squares obstacles = {}) const override;
    /// Where the charge ends: before the target, on the side it came from.
    BoardCoordinates GetDestination(BoardCoordinates origin, BoardCoordinates target) const;
};

/// The sweep takes the squares on both sides of the target along.
class MightySlashCoordinateSpace : public AreaCoordinateSpace {
public:
    using AreaCoordinateSpace::AreaCoordinateSpace;
    std::vector<BoardCoordinates> GetTargetCoordinates(BoardCoordinates origin, BoardCoordinates target,
                                                       Squares obstacles = {}) const override;
};

// ---- archer ------------------------------------------------------------------------------------------------------
class StunShotSkillCoordinateSpace : public RingCoordinateSpace {
public:
    explicit StunShotSkillCoordinateSpace(int offset = 1) : RingCoordinateSpace(offset) {}
};
class HighShotSkillCoordinateSpace : public RingCoordinateSpace {
public:
    explicit HighShotSkillCoordinateSpace(int offset = 1, bool blockedByObstacles = false)
        : RingCoordinateSpace(offset, blockedByObstacles) {}
};
class ShootThroughSkillCoordinateSpace : public CrossCoordinateSpace {
public:
    explicit ShootThroughSkillCoordinateSpace(int originOffset = 1, int distance = 3)
        : CrossCoordinateSpace(distance, originOffset) {}
};

// ---- mage and cleric ---------------------------------------------------------------------------------------------
class FireballSkillCoordinateSpace : public HighShotSkillCoordinateSpace {
public:
    using HighShotSkillCoordinateSpace::HighShotSkillCoordinateSpace;
};
/// Covers its whole area, wherever the aim goes.
class FrostnovaSkillCoordinateSpace : public AreaCoordinateSpace {
public:
    using AreaCoordinateSpace::AreaCoordinateSpace;
    std::vector<BoardCoordinates> GetTargetCoordinates(BoardCoordinates origin, BoardCoordinates target,
                                                       Squares obstacles = {}) const override;
};
class HealingnovaSkillCoordinateSpace : public FrostnovaSkillCoordinateSpace {
public:
    using FrostnovaSkillCoordinateSpace::FrostnovaSkillCoordinateSpace;
};
class CurseSkillCoordinateSpace : public AreaCoordinateSpace {
public:
    using AreaCoordinateSpace::AreaCoordinateSpace;
};

}
