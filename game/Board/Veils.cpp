#include "game/Board/Veils.h"

#include "game/Board/Entities/Obstacle.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Board/Markers.h"
#include "game/Board/TileLook.h"

namespace tindlewick::board {

COMPONENT(Veils, Component)

static bool isLit(const Tile* tile) {
    return tile && !tile->pawn() && !tile->obstacle() && tile->look().shown().mark
           && tile->look().shown().color.a > 0.1f;
}

void Veils::Update() {
    const double now = Application::current().time();
    if (now - _lookedAt >= 0.1 || now < _lookedAt) _lookedAt = now, look();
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

void Veils::look() {
    _changing.clear();
    for (auto& tile : find<Board>()->tiles()) {
        if (!tile || (!tile->pawn() && !tile->obstacle())) continue;
        const float wanted = hides(*tile) ? _strength : 0;
        auto& figure = tile->pawn() ? tile->pawn()->object() : tile->obstacle()->object();
        for (auto* renderer : figure.findAllBelow<Renderer>()) {
            auto* material = renderer->sharedMaterial();
            const float shown = material ? material->getFloat("_Veil") : 0;
            if (shown != wanted && (!material || material->has("_Veil"))) _changing.emplace_back(renderer, wanted);
        }
    }
}

bool Veils::hides(const Tile& tile) const {
    auto& board = *find<Board>();
    auto* match = _matchSubsystem->match();
    auto* chosen = board.selectedPawn.get();
    if (!match || !match->isPlayerTurn() || (chosen ? !chosen->isPlayerOwned() : !match->isInPlacingPhase()))
        return false;
    if (chosen && chosen->plannedAction()) return false;    // the square is found, and whom it concerns matters now
    if (tile.look().shown().mark) return false;             // he can be struck or healed
    auto* behind = board.GetTile(board.GetBehind(tile.coordinates()));
    return isLit(behind) && behind == find<Markers>()->pointed();
}

}
