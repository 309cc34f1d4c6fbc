#pragma once

#include "game/Kit/Standing/Ranks.h"

namespace tindlewick::standing {

/// What the stars of a rank are for: the text beside it tells how many are missing to the next one.
class RankWay : public Component {
public:
    void Show(wire::Rank rank, const RankStarController& stars);

private:
    Asset<RanksConfig> _ranksConfig;
    LocalizedString _oneStarLeft, _starsLeft, _newRank;
    FIELDS(_ranksConfig, _oneStarLeft, _starsLeft, _newRank)
};

}
