/*
 * Plays back a skill whose outcome is already known from the server's answer. Exec collects whom
 * it touches, turns the executor and plays the clips, whose moments show cues and start Strike and
 * Move. What no moment has started, Exec starts afterwards, so the outcome is applied even without
 * a clip. All steps share one Run, in which the blows still to land are kept; Land takes them out
 * one by one, whether the weapon or the end of Strike brings them.
 */
#include "game/Gameplay/Playback/SkillAbility.h"

#include "engine/motion/TransformTweens.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Gameplay/Effects/Feedbacks.h"
#include "game/Gameplay/Entities/Locations.h"
#include "game/Gameplay/Entities/Pawn.h"
#include "game/Gameplay/Tools/HitPoint.h"
#include "game/Gameplay/Tools/Projectile.h"

namespace tindlewick::abilities {

using tools::Blow;

DATA_ASSET(SkillAbility, DataAsset)

constexpr float longestClip = 4, growth = 0.25f, shrinking = 0.15f;

// Shared by pointer, because Strike and Move can be started in the middle of a clip and are
// awaited later in Exec. The scene objects are held as Refs and tested again after waits, since
// the board can be made anew meanwhile.
struct SkillAbility::Run {
    Ref<Pawn> executor;
    Ref<board::Board> board;
    wire::ExecSkillResponse answer;
    std::vector<Blow> blows;                // that haven't landed yet
    std::vector<Ref<SceneObject>> meant;    // whom it touches in any way
    std::vector<Ref<SceneObject>> glows;
    Task<> strike, move;
};

Task<> SkillAbility::Exec(wire::ExecSkillResponse answer, Ref<board::Board> board) {
    auto run = std::make_shared<Run>();
    run->executor = board->views().Pawns.Get(answer.executer);
    run->board = board;
    // Notes each object once, but returns it even if it is noted already, so that two hits on one
    // target still make two blows.
    auto mean = [&](const Guid& id) {
        auto* object = Target::From(id, *board).object();
        if (object && std::ranges::find(run->meant, object) == run->meant.end()) run->meant.emplace_back(object);
        return object;
    };
    if (answer.attack)
        for (auto& hit : answer.attack->hits)
            if (auto* object = mean(hit.target)) run->blows.push_back({object, hit});
    // The executor's own effects count as a target only if nobody else has any: executor and enemy
    // give the enemy alone, the executor alone gives the executor.
    for (auto& [id, effects] : answer.statusEffects)
        if (id != answer.executer || answer.statusEffects.size() == 1) mean(id);
    // Moved only after the loops above have read it; from here on run->answer is the one to use.
    run->answer = std::move(answer);
    if (!run->executor) co_return;

    if (_aims) {
        auto& place = run->executor->transform();
        auto* aim = board->GetTile(run->answer.target);
        // A skill aimed at the executor's own square, or at none, gives no direction, so the point
        // straight ahead keeps the pawn facing as it does.
        const bool isOwnSquare = !aim || aim == run->executor->tile();
        co_await TurnTo(run->executor, isOwnSquare ? place.position() + place.forward() : aim->transform().position(),
                        {});
    }
    if (!run->executor) co_return;    // the board is another one
    co_await PlayClips(run);
    // No moment of a clip has started the strike, so it starts here. The same goes for the move
    // below, which therefore comes after the strike unless a clip started it earlier.
    if (!run->strike) run->strike = Strike(run);
    co_await AtMost(longestClip, run->strike);
    if (!run->move) run->move = Move(run);
    co_await AtMost(longestClip, run->move);
    if (run->executor && !run->executor->attributes().killed()) co_await TurnBack(run->executor, {});
}

Task<> SkillAbility::PlayClips(Running run) {
    auto* controller = run->executor->find<animations::AnimationController>();
    std::vector<Pin<const AnimationClip>> clips;
    for (auto& name : _clips)
        if (auto* clip = controller ? run->executor->find<Animator>()->skeleton().clip(name) : nullptr)
            clips.emplace_back(clip);
    // Without a controller or a known clip there is nothing to wait for, and Exec goes straight on
    // to the strike.
    if (clips.empty()) co_return;

    auto playing = controller->Connect(int(clips.size()));
    auto token = playing.cancellationToken();
    auto mixer = playing.playable();
    for (int i = 0; i < int(clips.size()); ++i)
        mixer->Connect(i, AsPlayable(*clips[std::size_t(i)], playing.graph()), i == 0);
    playing.BlendIn(_blend).forget();
    for (int i = 0; i < int(clips.size()); ++i) {
        if (i > 0) Blend(mixer, i - 1, i, 0, token).forget();
        auto& clip = *clips[std::size_t(i)];
        Ref<Playable> shown = mixer ? mixer->inputs[std::size_t(i)].node : Ref<Playable>();
        // Somebody who is struck meanwhile loses the clip, but not the skill.
        const double latest = Application::current().time() + double(clip.length) + 0.5;
        // A moment counts as reached when its time has come, but also when the playback is
        // cancelled, its node is gone or the deadline has passed. A clip of 1.2 s gives up 1.7 s
        // after its start. The remaining moments then fire at once, so strike and move still
        // happen.
        auto reached = [&](float seconds) {
            return *token || !shown || shown->time >= double(seconds) || Application::current().time() >= latest;
        };
        for (auto& moment : clip.moments) {
            co_await Until([&] { return reached(moment.seconds); }, 0);
            HandleMoment(run, moment.receiver);
        }
        // The last clip is left early by the blend time, so that blending out covers its end: 1.2
        // s with a blend of 0.2 s is waited for until 1.0 s. A looping clip has no end to wait
        // for, so it lasts as long as the run, or else for _hold seconds.
        if (!clip.loop)
            co_await Until([&] { return reached(clip.length - (i + 1 == int(clips.size()) ? _blend : 0)); }, 0);
        else if (run->move && _motion == SkillMotion::Run) co_await AtMost(longestClip, run->move);
        else co_await Delay(int(_hold * 1000));
    }
    co_await playing.BlendOut(_blend);
}

void SkillAbility::HandleMoment(const Running& run, std::string_view moment) {
    for (auto& cue : _cues)
        if (cue.moment == moment) Show(run, cue);
    // The tests keep a moment that occurs twice from starting a second strike or move.
    if (moment == _strikes && !run->strike) run->strike = Strike(run);
    if (moment == _leaves && !run->move) run->move = Move(run);
}

// ---- what is seen ---------------------------------------------------------------------------------------------------
static SceneObject* placeOf(Pawn& pawn, SkillPlace place) {
    auto& locations = pawn.locations();
    switch (place) {
    case SkillPlace::Chest: return locations.Get(entities::RiggedLocation::Chest);
    case SkillPlace::RightHand: return locations.Get(entities::RiggedLocation::RightHand);
    case SkillPlace::LeftHand: return locations.Get(entities::RiggedLocation::LeftHand);
    // A weapon without a skin, or a skin without a point, falls back to the right hand.
    case SkillPlace::Weapon:
        if (auto* weapon = pawn.findBelow<tools::Weapon>(); weapon && weapon->skin() && weapon->skin()->point())
            return weapon->skin()->point();
        return locations.Get(entities::RiggedLocation::RightHand);
    default: return &pawn.object();
    }
}

void SkillAbility::Show(const Running& run, const SkillCue& cue) {
    std::vector<Ref<SceneObject>> places;
    // Both places mean everyone the skill touches, healed ones and those who only get an effect
    // included.
    if (cue.at == SkillPlace::Everyone || cue.at == SkillPlace::Struck) places = run->meant;
    else if (cue.at == SkillPlace::Square) {
        if (auto* tile = run->board ? run->board->GetTile(run->answer.target) : nullptr) places = {&tile->object()};
    } else if (run->executor) places = {placeOf(*run->executor, cue.at)};

    for (auto& place : places) {
        if (!place) continue;
        effects::VisualEffectDefinition effect;
        // A lasting effect starts at size 0, grows on its parent and is kept in run->glows until
        // Strike shrinks it. Any other gets its full size at once and no parent.
        effect.SetPrefab(cue.effect).SetScale(vec3(cue.lasts ? 0 : cue.scale));
        if (cue.lasts) {
            if (auto* glow = effect.SetParent(place).Instantiate()) {
                tweenLocalScale(glow->transform(), vec3(cue.scale), growth);
                run->glows.emplace_back(glow);
            }
            continue;
        }
        // On a struck target the effect sits at the hit point as seen from the executor's middle,
        // not at the target's origin.
        const bool isBlow = cue.at == SkillPlace::Struck && run->executor;
        effect.SetPosition(isBlow ? tools::hitPoint(*place, tools::middleOf(run->executor->object()))
                                  : place->transform().position());
        effect.SetRotation(lookRotation(vec3(0, 1, 0))).Instantiate();
    }
    // Played once, at the first place, however many places show the effect.
    if (cue.sound && !places.empty() && places[0]) cue.sound->Play(places[0]->transform().position());
}

// ---- what it does ---------------------------------------------------------------------------------------------------
Task<> SkillAbility::Strike(Running run) {
    for (auto& glow : run->glows)
        if (glow) {
            // Ends the growing first, or two tweens would pull at the same scale. The glow is
            // destroyed after just the time that shrinking takes.
            killTweens(glow.get());
            tweenLocalScale(glow->transform(), vec3(0), shrinking);
            Destroy(glow, shrinking);
        }
    auto* weapon = _usesWeapon && run->executor ? run->executor->findBelow<tools::Weapon>() : nullptr;
    if (weapon && !run->blows.empty()) {
        // Ends with this block and takes the handler off the weapon, so that its next use doesn't
        // land blows for this run.
        Scope using_;
        using_.atEnd(weapon->OnImpact.add(this, [this, run](const Blow& blow) { Land(run, blow); }));
        co_await AtMost(longestClip,
                        weapon->Use(run->blows, _heightModifier < 0 ? std::nullopt : std::optional(_heightModifier)));
    }
    // The missile flies to the first target only; the blows on the others land when it has
    // arrived.
    if (_missile && !run->meant.empty() && run->meant[0] && run->executor) {
        auto* from = placeOf(*run->executor, _missileFrom);
        Ref<tools::Projectile> missile =
            Instantiate(*_missile, from->transform().position(), quat(1, 0, 0, 0))->find<tools::Projectile>();
        co_await AtMost(longestClip, missile->Launch(tools::hitPoint(*run->meant[0], from->transform().position())));
        if (missile) missile->Land(run->meant[0]);
        for (auto& cue : _cues)
            if (cue.moment == "Impact") Show(run, cue);
    }
    if (!run->executor) co_return;    // the board was made anew, and has all this
    if (run->board) ApplyStatusEffects(run->answer.statusEffects, *run->board);
    // Lands what the weapon hasn't landed, or everything if there was none. It goes through a
    // copy, because Land erases from run->blows.
    for (auto& blow : std::vector(run->blows)) Land(run, blow);
    if (run->answer.attack) ShowCombinedHitEffects(*run->executor, run->answer.attack->hits);
}

void SkillAbility::Land(const Running& run, const Blow& blow) {
    // Looks for a waiting blow on the same target and removes it before anything is applied, so a
    // blow that is reported again finds nothing and does no harm twice.
    auto waiting = std::ranges::find(run->blows, blow.hit.target, [](auto& blow) { return blow.hit.target; });
    if (waiting == run->blows.end()) return;
    run->blows.erase(waiting);
    // The target is gone, so the blow is used up without being shown.
    if (!blow.target) return;
    if (auto feedbacks = _matchSubsystem->gameplay().Feedbacks; feedbacks && blow.hit.type != wire::HitType::Heal)
        feedbacks->Hit(blow.hit);
    ApplyHitEffects(blow.hit, run->board).forget();
}

// For the board it stands there at once, and whomever it pushed away too.
Task<> SkillAbility::Move(Running run) {
    std::vector<IPromise> moves;
    for (auto& [id, square] : run->answer.destinations) {
        Ref<Pawn> pawn = run->board ? run->board->views().Pawns.Get(id) : nullptr;
        auto* tile = pawn ? run->board->GetTile(square) : nullptr;
        if (!tile || tile == pawn->tile()) continue;
        // Measured before Place puts the pawn on the new tile. Three tiles at 0.2 s each make a
        // slide of 0.6 s.
        const int distance = pawn->coordinates().Distance(square);
        pawn->navigator().Place(tile);
        // Off while the pawn's position is moved by hand; the last loop turns it on again.
        pawn->SetNavigation(false);
        const auto place = tile->transform().position();
        if (_motion == SkillMotion::Blink) {
            // Half of _hold, as it is in seconds and the delay in milliseconds: 1 gives 500 ms. It
            // is awaited within the loop, so several pawns blink one after another, while slides
            // run together.
            co_await Delay(int(_hold * 500));
            if (pawn) pawn->transform().setPosition(place);
        } else
            moves.emplace_back(tweenPosition(pawn->transform(), place, _moveDurationPerTile * float(distance))
                                   .ease(Ease::InOutSine)
                                   .ToPromise());
    }
    co_await AtMost(longestClip, All(moves));
    // The pawns are looked up anew by id, since those from before the wait may no longer exist.
    for (auto& [id, square] : run->answer.destinations)
        if (auto* pawn = run->board ? run->board->views().Pawns.Get(id) : nullptr) pawn->SetNavigation(true);
}

}
