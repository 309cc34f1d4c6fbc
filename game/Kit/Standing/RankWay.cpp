/*
 * Tells how many stars are missing to the next rank, and hides itself at Grandmaster or when the
 * next rank has no appearance.
 */
#include "game/Kit/Standing/RankWay.h"

namespace tindlewick::standing {

COMPONENT(RankWay, Component)

void RankWay::Show(wire::Rank rank, const RankStarController& stars) {
    const auto next =
        rank == wire::Rank::Grandmaster ? std::nullopt : _ranksConfig->GetAppearance(wire::Rank(int(rank) + 1));
    object().setActive(next.has_value());
    if (!next) return;
    // Counts visible stars that are off: five visible with three lit leave 2.
    const auto left = std::ranges::count_if(stars.object().findAllBelow<Toggle>(),
                                            [](auto* star) { return star->object().isActiveSelf() && !star->isOn(); });
    auto& text = *find<Text>();
    text.SetSubstitution("{amount}", std::to_string(left));
    text.SetSubstitution("{rank}", next->name);
    text.SetRef(left == 0 ? _newRank : left == 1 ? _oneStarLeft : _starsLeft);
}

}
