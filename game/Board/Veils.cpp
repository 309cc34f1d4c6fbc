#include "game/Board/Veils.h"

#include "game/Board/Entities/Obstacle.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Board/Markers.h"
#include "game/Board/TileLook.h"

namespace tindlewick::board {

COMPONENT(Veils, Component)

static bool isLit(const Tile& tile) {
    return !tile.pawn() && !tile.obstacle() && tile.look().shown().mark && tile.look().shown().color.a > 0.1f;
}

void Veils::Update() {
    if (auto* hiding = Hiding(); hiding != _veiled.get()) {
        if (_veiled) Fade(*_veiled, 0);
        if (hiding) Fade(*hiding, _strength);
        _veiled = hiding;
    }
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
        std::erase_if(_changing, [&](auto& change) { return change.first.get() == renderer; });
        auto* material = renderer->sharedMaterial();
        if (!material || material->has("_Veil")) _changing.emplace_back(renderer, wanted);
    }
}

SceneObject* Veils::Hiding() const {
    auto* pointed = find<Markers>()->pointed();
    if (!pointed || !isLit(*pointed)) return nullptr;
    auto& board = *find<Board>();
    auto* match = _matchSubsystem->match();
    auto* chosen = board.selectedPawn.get();
    if (!match || !match->isPlayerTurn() || (chosen ? !chosen->isPlayerOwned() : !match->isInPlacingPhase()))
        return nullptr;
    if (chosen && chosen->plannedAction()) return nullptr;    // the square is found, and whom it concerns matters now
    auto* before = board.GetBefore(*pointed);
    if (!before || before->look().shown().mark) return nullptr;    // he can be struck or healed
    if (auto* pawn = before->pawn()) return &pawn->object();
    return before->obstacle() ? &before->obstacle()->object() : nullptr;
}

}
