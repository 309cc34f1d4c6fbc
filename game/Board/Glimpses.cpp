/*
 * Puts signs on squares whose flame is hidden by a pawn standing before them. At intervals Update
 * has FindHidden list those squares, switches off the signs no longer needed and places the
 * others, reusing inactive ones. The method at leads from a place on the screen back to the
 * square. While the player cannot choose a walk the list stays empty, and so the signs go out.
 */
#include "game/Board/Glimpses.h"

#include "game/Board/Aiming.h"
#include "game/Board/Entities/CapturePoint.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Board/TileLook.h"

namespace tindlewick::board {

COMPONENT(Glimpse, entities::OverheadController)
COMPONENT(Glimpses, Component)

void Glimpse::Show(const Tile& tile) {
    const auto color = tile.look().shown().color;
    _plate->setColor(color.withAlpha(1));
    // The colour is renewed at each call, the place just when the sign was off or gets another
    // square.
    if (_tile == &tile && object().isActive()) return;
    _tile = &tile;
    transform().setPosition(tile.transform().position() + _place);
    object().setActive(true);
}

bool Glimpse::isAt(vec2 place) const {
    const auto area = _plate->find<Rect>()->onScreen();
    // With a reach of 0.5, a sign 40 wide answers to places less than 20 from its middle.
    return object().isActive() && glm::distance(area.middle(), place) < area.width * _reach;
}

Tile* Glimpses::at(vec2 place) const {
    auto found = std::ranges::find_if(_signs, [&](auto& sign) { return sign->isAt(place); });
    return found == _signs.end() || !(*found)->tile() ? nullptr
                                                      : find<Board>()->GetTile((*found)->tile()->coordinates());
}

void Glimpses::Update() {
    const auto now = Application::current().time();
    // Should the clock run backwards, the second test lets it look at once instead of waiting for
    // the old time.
    if (now - _lookedAt < _interval && now >= _lookedAt) return;
    _lookedAt = now;
    FindHidden();
    // This goes first, so that the signs set free can be taken below.
    for (auto& sign : _signs)
        if (sign->object().isActive() && !std::ranges::count(_hidden, sign->tile())) sign->object().setActive(false);
    for (auto* tile : _hidden) {
        // A sign already at the square is looked for before an idle one, or the square could get a
        // second.
        auto sign =
            std::ranges::find_if(_signs, [&](auto& one) { return one->object().isActive() && one->tile() == tile; });
        if (sign == _signs.end())
            sign = std::ranges::find_if(_signs, [](auto& one) { return !one->object().isActive(); });
        if (sign == _signs.end()) sign = _signs.insert(sign, Instantiate<Glimpse>(*_template, _parent.get()));
        (*sign)->Show(*tile);
    }
}

bool Glimpses::HasFlame(const Tile& tile) const {
    return std::ranges::any_of(find<Board>()->capturePoints(),
                               [&](auto& point) { return point && point->coordinates() == tile.coordinates(); });
}

// A plan for somebody's sake lights no squares; the one to which a walk is planned stays, for the press that confirms.
void Glimpses::FindHidden() {
    _hidden.clear();
    auto& board = *find<Board>();
    auto* match = _matchSubsystem->match();
    auto* chosen = board.selectedPawn.get();
    if (!match || !match->isInPlayingPhase() || !match->isPlayerTurn() || !chosen || !chosen->isPlayerOwned()
        || chosen->isMoving())
        return;
    const auto skill = chosen->selectedSkill();
    if (skill != wire::SkillType::None && !skills::IsDirectMove(skill)) return;    // whom it meets comes first
    for (auto& tile : board.tiles()) {
        if (!tile || !tile->look().isLit() || tile->pawn() || tile->obstacle()) continue;
        auto* before = board.GetBefore(*tile);
        if (before && before->pawn() && HasFlame(*tile)) _hidden.push_back(tile.get());
    }
}

}
