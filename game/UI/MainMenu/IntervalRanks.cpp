/*
 * Shows the ranks that a match search covers as a row of badges, ordered from low to high. A
 * search start clears the row and places the player's own rank; each broadening then adds the next
 * rank at both ends. The first and last badges tell which ranks come next, so _spawnedRanks has to
 * stay in order.
 */
#include "game/UI/MainMenu/IntervalRanks.h"

#include "engine/motion/Tween.h"

namespace tindlewick::mainmenu {

COMPONENT(SearchIntervalRank, Component)
COMPONENT(IntervalRankController, Component)

using wire::Rank;

void SearchIntervalRank::Init(Rank rank) {
    // Set before the appearance is looked up, because AddAdjacentRanks reads it from the outer
    // badges even if there is nothing to draw.
    _rank = rank;
    auto appearance = _ranksConfig->GetAppearance(rank);
    if (!appearance) return;
    _image->setSprite(appearance->image);
    auto name = appearance->name.GetValue();
    // Only the part after the last space is written: "Knight III" gives "III", and a name without
    // a space gives an empty text.
    auto space = name.rfind(' ');
    _step->setText(space == std::string::npos ? "" : name.substr(space + 1));
}

void IntervalRankController::Created() {
    _matchSubsystem->OnSearchStarted.add(this, &IntervalRankController::Enabled);
    _matchSubsystem->OnSearchBroadening.add(this, &IntervalRankController::HandleSearchBroadening);
}

void IntervalRankController::Enabled() {
    ClearRanks();
    if (!_matchSubsystem->isSearching()) return;
    AddRanks(_profileSubsystem->profile().currentRank, Rank::None);
    // Makes up for the steps taken before the row was built: after two broadenings it has up to
    // five badges.
    for (int i = 0; i < _matchSubsystem->matchmakingBroadening(); ++i) AddAdjacentRanks();
}

void IntervalRankController::HandleSearchBroadening() {
    // An inactive row can skip this, since Enabled rebuilds it from the broadening count.
    if (object().isActive()) AddAdjacentRanks();
}

void IntervalRankController::ClearRanks() {
    for (auto& rank : std::exchange(_spawnedRanks, {}))
        if (rank) Destroy(&rank->object());
}

void IntervalRankController::AddAdjacentRanks() {
    if (_spawnedRanks.empty()) return;    // without a rank of one's own there are no neighbours
    auto left = _spawnedRanks.front()->rank(), right = _spawnedRanks.back()->rank();
    // At either end of the ladder that side gets None, and the row grows on the other side only.
    AddRanks(left > Rank::PeasantI ? Rank(int(left) - 1) : Rank::None,
             right < Rank::Grandmaster ? Rank(int(right) + 1) : Rank::None);
}

// Each comes out from behind its neighbour, and the row stays in the middle.
void IntervalRankController::AddRanks(Rank leftRank, Rank rightRank) {
    auto add = [this](Rank rank, bool isLeft) {
        if (rank == Rank::None) return;
        auto* badge = Instantiate<SearchIntervalRank>(*_intervalRankPrefab, &object());
        badge->Init(rank);
        auto& neighbours = _spawnedRanks;
        if (!neighbours.empty())
            badge->find<Rect>()->setAt((isLeft ? neighbours.front() : neighbours.back())->find<Rect>()->at());
        neighbours.insert(isLeft ? neighbours.begin() : neighbours.end(), badge);
    };
    add(leftRank, true);
    add(rightRank, false);
    // Places are counted from the middle: three badges get -1, 0 and 1, two get -0.5 and 0.5. With
    // a width of 100 and a _rankSpacing of 20, neighbours end up 80 apart, so a larger spacing
    // value moves them closer together.
    float place = -float(_spawnedRanks.size() - 1) / 2;
    for (auto& badge : _spawnedRanks) {
        auto& rect = *badge->find<Rect>();
        killTweens(&rect);
        tweenTo([&rect] { return rect.at().x; }, [&rect](float x) { rect.setAtX(x); },
                place++ * (rect.width() - _rankSpacing), _moveDuration)
            .target(&rect);
    }
}

}
