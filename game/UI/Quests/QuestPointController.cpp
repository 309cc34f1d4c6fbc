/*
 * Shows the points of a claimed quest as tokens that burst out from one spot and fly into the
 * season panel. Claim runs the steps in order: get the panel, spawn the tokens, let them rest,
 * launch them one by one. Clearing up goes on by itself after Claim has returned. The steps share
 * one token list, so what was spawned is also removed when a step fails halfway.
 */
#include "game/UI/Quests/QuestPointController.h"

#include "engine/motion/TransformTweens.h"
#include "engine/widgets/RectTweens.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Presses.h"

namespace tindlewick::quests {

COMPONENT(QuestPointController, Component)

namespace {

void clear(const std::vector<Ref<Rect>>& tokens) {
    for (auto& token : tokens)
        if (token) Destroy(&token->object());
}

// Nobody waits for this, so it takes its own copies. A flight of 0.5 s is waited for as 500 ms,
// then the tokens go; the panel stays one more second before it hides.
Task<> land(std::vector<Ref<Rect>> tokens, Ref<mainmenu::SeasonPassMini> panel, float flight) {
    co_await Delay(int(flight * 1000));
    clear(tokens);
    co_await Delay(1000);
    if (panel) co_await panel->Hide();
}

}

// Whoever leaves the screen meanwhile has pressed all the same: the flight goes on without the row.
Task<> QuestPointController::Claim(Quest quest) {
    auto* spawner = ui::UIInstancer::Instance();
    auto panel = spawner ? spawner->SpawnSeasonPassMini() : nullptr;
    if (!panel) co_return;
    auto tokens = std::make_shared<std::vector<Ref<Rect>>>();
    try {
        co_await Spawn(tokens);
        co_await Delay(_moveAnimationDelay);
        // The divisor is at least 1, so an amount of 0 doesn't divide by zero. With 250 points and
        // an amount of 10, each token that counts brings 25.
        co_await Launch(tokens, panel, quest.points / std::max(_pointAmount, 1));
    } catch (const std::exception& error) {
        logError("The points of a quest don't fly: {}", error.what());
        completeAllTweens();
    }
    land(*tokens, panel, _moveDuration).forget();
}

Task<> QuestPointController::Spawn(Tokens tokens) {
    auto& overlay = *ui::UIInstancer::Instance()->PermanentOverlay();
    auto& random = Application::current().random();
    const auto from = overlay.fromScreen(_pointSpawnCenter->onScreen().middle());
    auto* burst = Instantiate<Rect>(library().get("Rewards/Landing"), &overlay.object());
    burst->setAt(from);
    Destroy(&burst->object(), 1.5f);
    // One token more than _pointAmount is made, 11 for 10, because the last one lands without
    // adding points.
    for (int i = 0; i <= _pointAmount; ++i) {
        // The root spreads the tokens evenly over the disc; without it they would crowd in the
        // middle. A draw of 0.25 gives 0.5, thus 37.5 of a radius of 75.
        const float angle = random.range(0.f, 6.2831853f), far = std::sqrt(random.range(0.f, 1.f));
        Ref<Rect> token = Instantiate<Rect>(*_pointPrefab, &overlay.object());
        // Listed before it is animated, so the clearing up finds it whatever happens next.
        tokens->push_back(token);
        token->setAt(from);
        token->transform().setLocalScale(vec3(0));
        moveTo(*token, from + vec2(std::cos(angle), std::sin(angle)) * far * float(_pointSpawnRadius),
               _spawnAnimationDuration)
            .ease(_spawnAnimationEaseCurve);
        tweenLocalScale(token->transform(), vec3(1), _spawnAnimationDuration).ease(_spawnAnimationEaseCurve);
        co_await Delay(_pointSeparateDelay);
    }
}

Task<> QuestPointController::Launch(Tokens tokens, Ref<mainmenu::SeasonPassMini> panel, int pointUnit) {
    for (auto& token : *tokens) {
        if (!token || !panel) co_return;                  // with their scene
        const bool isLast = &token == &tokens->back();    // it only ends the flight
        // What is left of the spawn tweens has to end first, or it would pull against the flight.
        // The move hangs on the Rect and the scale on its object, so both are killed.
        killTweens(token.get(), true);
        killTweens(&token->object(), true);
        moveTo(*token, token->above()->fromScreen(panel->find<Rect>()->onScreen().middle()), _moveDuration)
            .ease(_moveEase)
            .onComplete([panel, pointUnit, isLast] {
                if (!panel || isLast) return;
                panel->AddXP(float(pointUnit));
                if (auto* clickable = panel->find<kit::Clickable>()) clickable->AnimateClick();
            });
        // Delay and duration add up to the flight: 0.3 s of waiting and 0.2 s of shrinking end
        // together with the 0.5 s of the move.
        tweenLocalScale(token->transform(), vec3(0), _moveDuration - _moveFadeDelay)
            .ease(_moveEase)
            .delay(_moveFadeDelay);
        co_await Delay(_pointSeparateDelay);
    }
}

}
