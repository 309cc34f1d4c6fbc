/*
 * Runs ability cases on a bench: it lists them as buttons, builds a match and an arena for the
 * chosen one and plays its answer. Debug is the way through: Setup takes down the old arena,
 * validates the case and prepares the new match, and Play follows after a pause. The case, its
 * mirroring and the close view are remembered between runs, so Mirror can repeat a case from the
 * other end and Setup can restore the view.
 */
#include "game/Board/Bench/AbilityDebugger.h"

#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/VirtualCamera.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Text.h"
#include "game/Board/Arena/CameraController.h"
#include "game/Board/Entities/Obstacle.h"
#include "game/Board/Entities/Overhead/PawnOverhead.h"
#include "game/Board/Spawners.h"
#include "game/Core/Communication/ConfigSubsystem.h"
#include "game/Core/Match/MatchFactory.h"

namespace tindlewick::bench {

COMPONENT(AbilityDebugger, Component)

Task<> AbilityDebugger::Start() {
    if (_list) List();
    return {};
}

void AbilityDebugger::List() {
    _input->SetGameplayInputActive(true);
    for (auto& path : library().paths("Bench")) {
        auto* ability = &library().asset<AbilityCase>(path);
        auto* entry = Instantiate(*_entry, _list.get());
        // Bench/Foo becomes Foo. Without a slash rfind gives npos, and adding 1 wraps to 0, which
        // keeps the whole path.
        entry->findBelow<Text>()->setText(path.substr(path.rfind('/') + 1));
        // Mirroring is read at the click, not when the list is made.
        entry->find<Button>()->onClick.add(this, [this, ability] { Debug(Ref(ability), _isMirrored).forget(); });
    }
}

Task<> AbilityDebugger::Debug(Ref<AbilityCase> ability, bool isMirrored) {
    co_await scope.join();
    co_await _running.newest();
    co_await Setup(ability, isMirrored);
    // Setup clears the old arena first, so nothing is shown if the case had faults, and there is
    // no new match to play it in.
    if (!_shown) co_return;
    co_await Delay(1000);
    ability->Play(*_matchSubsystem->match());
}

Task<> AbilityDebugger::Setup(Ref<AbilityCase> ability, bool isMirrored) {
    co_await scope.join();
    _case = ability, _isMirrored = isMirrored;
    Reset();
    std::string messages;
    for (auto& message : ability->Validate()) {
        logError("{}: {}", ability->path(), message);
        messages += message + "\n";
    }
    if (_messages) _messages->setText(messages);
    if (!messages.empty()) co_return;
    co_await WaitFor::Frames(1);

    library().single<config::ConfigSubsystem>().Setup();
    auto& items = library().single<items::ItemSubsystem>();
    if (items.GetItemTypes().empty()) {    // no project is around the bench, but what somebody wears has its numbers
        library().single<communication::CommunicationSubsystem>().Setup();
        items.Setup();
    }
    auto match =
        Create<match::Match>(match::MatchType::AI, "bench", match::Profiles(), library().single<match::MatchFactory>());
    _matchSubsystem->Run(match);
    // Also tells the case whether it is mirrored, which reach() needs when LookCloser runs below.
    match->Initialize(ability->ToContext(isMirrored));
    _shown = Instantiate(*_arena);
    // Read after the arena is made, since its components register themselves with the subsystem,
    // as CameraController does in Created.
    Ref<board::Board> board = _matchSubsystem->gameplay().Board;
    board->Generate(match->layout());
    for (auto& pawn : match->state().Pawns())
        if (pawn->type != wire::PawnType::Commander) board->spawners().Pawns.Spawn(*pawn->ref);
        else board->spawners().Commanders.Spawn(*pawn->ref, match->GetPlayerInfo(pawn->player)->commander);
    Ref<scenes::CameraController> cameras = _matchSubsystem->gameplay().CameraController;
    cameras->CutTo(cameras->MovableCam()).forget();
    // LookCloser toggles, so the flag is cleared first and the call sets it again for the new
    // arena.
    if (std::exchange(_isClose, false)) LookCloser();    // as before
    co_await WaitFor::Frames(2);                         // everybody has heard of the match
    match->Start();
}

void AbilityDebugger::Reset() {
    // The member is emptied before the arena is destroyed, so it doesn't point at something on its
    // way out.
    if (_shown) Destroy(std::exchange(_shown, nullptr));
}

void AbilityDebugger::Mirror() {
    if (_case) Debug(_case, !_isMirrored).forget();
}

void AbilityDebugger::LookCloser() {
    // Toggled even when nothing is shown; the next Setup that gets through then applies it.
    _isClose = !_isClose;
    Ref<Camera> camera = _matchSubsystem->gameplay().Cameras.Camera;
    if (!_shown || !camera) return;
    // An enabled brain would go on placing the camera that is set by hand below.
    camera->find<CameraBrain>()->setEnabled(!_isClose);
    Ref<board::Board> board = _matchSubsystem->gameplay().Board;
    const auto [from, to] = _case->reach();
    const auto a = board->GetTile(from)->transform().position(), b = board->GetTile(to)->transform().position();
    // When somebody acts on himself the way is zero. The lower bound avoids dividing by zero,
    // ahead stays zero and side falls to the x axis.
    const vec3 way = b - a, ahead = way / std::max(1e-3f, glm::length(way));
    const vec3 side = std::abs(ahead.x) > 0.5f ? vec3(0, 0, 1) : vec3(1, 0, 0);
    // Nothing stands before the lens, and nothing floats over them but what the blow does.
    for (auto* obstacle : board->views().Obstacles.All())
        if (glm::dot(obstacle->transform().position() - a, side) > 0.5f) obstacle->object().setActive(!_isClose);
    for (auto* fire : _shown->findAllBelow<ParticleSystem>(true))
        if (glm::dot(fire->transform().position() - a, side) > 3) fire->object().setActive(!_isClose);
    for (auto* pawn : board->views().Pawns.All()) {
        if (pawn->commander() && pawn->coordinates() != from && pawn->coordinates() != to)
            pawn->object().setActive(!_isClose);
        // The bool becomes the scale: 0 in the close view, 1 outside it.
        if (auto* overhead = pawn->findBelow<entities::PawnOverheadController>())
            overhead->object().child("Bars")->transform().setLocalScale(vec3(!_isClose));
        // True for an opponent's pawn in a plain run and for one of ours in a mirrored one. The
        // shift is relative, so the minus on the way out undoes the plus on the way in.
        if (auto* number = pawn->object().child("FeedbackPlace");
            number && pawn->coordinates() == to && from != to
            && pawn->isOpponentOwned() != _isMirrored)    // he will fly
            number->transform().setPosition(number->transform().position()
                                            + (ahead + vec3(0, -0.12f, 0)) * (_isClose ? 1.f : -1.f));
    }
    if (!_isClose) return camera->setAngle(13.1f);

    // From the side, and turned to the face of whoever acts; from above, where others stand around him.
    const bool isCrowded = std::ranges::any_of(board->views().Pawns.All(), [&](auto* pawn) {
        return !pawn->commander() && glm::dot(pawn->transform().position() - a, side) > 0.5f;
    });
    // For a at the origin, b one unit along x and nobody in the way, middle is (0.92, 1.2, 0) and
    // eye (7.12, 2.5, 8).
    const vec3 middle = (a + b) * 0.5f + ahead * 0.42f + vec3(0, isCrowded ? 0.5f : 1.2f, 0),
               eye = middle + side * 8.f + ahead * 6.2f + vec3(0, isCrowded ? 8 : 1.3f, 0);
    camera->transform().setPosition(eye);
    camera->transform().setRotation(lookRotation(middle - eye));
    if (_closeMood) {    // soft from so far behind them
        // Copied afresh from the mood, so the distance added to the blur doesn't pile up over
        // several calls. In the example above it is about 10.2.
        camera->blended = _closeMood->values;
        camera->blended->blur += vec3(vec2(glm::distance(eye, middle)), 0);
    }
    // Widens by 2.2 for each unit beyond the first: 3 apart gives 18 + 4.4 = 22.4. Up to 1 apart
    // nothing is added.
    camera->setAngle((isCrowded ? 18 : from == to ? 20 : 18) + 2.2f * std::max(0.f, glm::distance(a, b) - 1));
}

}
