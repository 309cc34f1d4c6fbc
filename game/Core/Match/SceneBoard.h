#pragma once

#include "protocol/MatchResponses.h"

namespace tindlewick::match {

/// What a match asks of the board that shows it.
class SceneBoard {
public:
    virtual ~SceneBoard() = default;
    virtual void ShowStatusEffects(const wire::StatusEffects& effects) = 0;    ///< pawns that aren't there are skipped
    virtual void ShowSkillStates(const wire::SkillStates& skills) = 0;
};

}
