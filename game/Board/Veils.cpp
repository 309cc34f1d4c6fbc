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
    for (auto& veil : hiding)
        if (!std::ranges::count(_veiled, veil)) Fade(*veil.figure, veil.strength);
    _veiled = std::move(hiding);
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

std::vector<Veils::Veil> Veils::Hiding() const {
    auto& board = *find<Board>();
    auto* match = _matchSubsystem->match();
    auto* chosen = board.selectedPawn.get();
    if (!match || !match->isPlayerTurn() || (chosen ? !chosen->isPlayerOwned() : !match->isInPlacingPhase())) return {};
    auto planned = chosen ? chosen->plannedAction() : nullptr;
    // Once a square is found, only whom the plan concerns matters.
    const bool isAim = planned && planned->target && planned->type != actions::ActionType::Move;
    auto* seen = isAim ? board.GetTile(*planned->target) : planned ? nullptr : find<Markers>()->pointed();
    std::vector<Veil> hiding;
    if (auto* place = chosen && !planned ? chosen->tile() : nullptr)
        if (auto* before = board.GetBefore(*place); before && before->pawn() && !before->look().shown().mark)
            hiding.push_back({&before->pawn()->object(), _chosenStrength});
    auto* before = seen && (isAim || isLit(*seen)) ? board.GetBefore(*seen) : nullptr;
    if (!before || before->look().shown().mark) return hiding;    // he can be struck or healed
    auto* pawn = before->pawn();
    if (pawn && !std::ranges::count(hiding, &pawn->object(), &Veil::figure))
        hiding.push_back({&pawn->object(), _strength});
    else if (!pawn && before->obstacle() && !isAim) hiding.push_back({&before->obstacle()->object(), _strength});
    return hiding;
}

}
