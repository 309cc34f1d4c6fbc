/*
 * Lets the player see a lit, empty square that a figure or obstacle hides, by raising the _Veil
 * value of the materials of whatever stands before it. On each Update, Hiding works out afresh who
 * is in the way, and the difference from _veiled goes to Fade. Fade only notes the wanted values
 * in _changing; the end of Update moves the materials towards them.
 */
#include "game/Board/Veils.h"

#include "game/Board/Entities/Obstacle.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Board/Markers.h"
#include "game/Board/TileLook.h"

namespace tindlewick::board {

COMPONENT(Veils, Component)

static bool isLit(const Tile& tile) { return !tile.pawn() && !tile.obstacle() && tile.look().isLit(); }

void Veils::Update() {
    auto hiding = Hiding();
    for (auto& [figure, strength] : _veiled)
        if (figure && !std::ranges::count(hiding, figure, &Veil::figure)) Fade(*figure, 0);
    // Whole veils are compared here, so a changed strength starts a new fade too; above, the
    // figure alone decides.
    for (auto& veil : hiding)
        if (!std::ranges::count(_veiled, veil)) Fade(*veil.figure, veil.strength);
    _veiled = std::move(hiding);
    // The full range from 0 to 1 takes _duration, so with 0.15 s a fade to 0.5 takes about 0.075
    // s.
    const float step = Application::current().deltaTime() / _duration;
    std::erase_if(_changing, [&](auto& change) {
        auto& [renderer, wanted] = change;
        if (!renderer) return true;
        auto& material = renderer->material();
        const float shown = material.getFloat("_Veil");
        const float next = shown + std::clamp(wanted - shown, -step, step);
        material.setFloat("_Veil", next);
        material.setKeyword("_VEILED", next > 0);
        return next == wanted;
    });
}

void Veils::Fade(SceneObject& figure, float wanted) {
    for (auto* renderer : figure.findAllBelow<Renderer>()) {
        // An older wish for the same renderer must go first, or two entries would pull its value
        // in opposite directions.
        std::erase_if(_changing, [&](auto& change) { return change.first.get() == renderer; });
        auto* material = renderer->sharedMaterial();
        if (!material || material->has("_Veil")) _changing.emplace_back(renderer, wanted);
    }
}

std::vector<Veils::Veil> Veils::Hiding() const {
    auto& board = *find<Board>();
    auto* match = _matchSubsystem->match();
    auto* chosen = board.selectedPawn.get();
    // With a pawn chosen it must be the player's own; with none chosen, only the placing phase
    // counts.
    if (!match || !match->isPlayerTurn() || (chosen ? !chosen->isPlayerOwned() : !match->isInPlacingPhase())) return {};
    // Once the chosen pawn has a planned action, pointing no longer veils anybody.
    auto* seen = chosen && chosen->plannedAction() ? nullptr : find<Markers>()->pointed();
    auto* before = seen && isLit(*seen) ? board.GetBefore(*seen) : nullptr;
    if (!before || before->look().shown().mark) return {};    // he can be struck or healed
    if (auto* pawn = before->pawn()) return {{&pawn->object(), _strength}};
    if (auto* obstacle = before->obstacle()) return {{&obstacle->object(), _strength}};
    return {};
}

}
