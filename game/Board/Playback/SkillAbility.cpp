/*
 * Plays a skill from the match's answer and the asset's own settings. Exec gathers the targets
 * into a Run, turns the executor, tells the skill's name and plays the clips, whose named moments
 * set off cues, the strike and the movement. What the clips didn't start, Exec starts afterwards,
 * so a skill without clips has its full effect too. The Run is shared by all these coroutines, and
 * its lists of waiting blows and reached targets keep anything from landing or showing twice.
 */
#include "game/Board/Playback/SkillAbility.h"

#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Trail.h"
#include "engine/motion/TransformTweens.h"
#include "game/Board/Entities/Locations.h"
#include "game/Board/Entities/Obstacle.h"
#include "game/Board/Entities/Overhead/ActionText.h"
#include "game/Board/Entities/Overhead/PawnOverhead.h"
#include "game/Board/Entities/Overhead/SkillPlate.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Board/Entities/PlayerIndicator.h"
#include "game/Board/Weapons/HitPoint.h"
#include "game/Board/Weapons/Projectile.h"
#include "game/Core/Appearances/Appearances.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::abilities {

using tools::Blow;

DATA_ASSET(SkillAbility, DataAsset)

constexpr float longestClip = 4, growth = 0.25f, shrinking = 0.15f;

/// Whoever is elsewhere for a while leaves no bar and no ring behind, and has them again whatever happens.
class Away {
public:
    explicit Away(Ref<Pawn> pawn) : _pawn(pawn) { set(true); }
    // A copy that goes out of scope would bring bar and ring back too early.
    Away(const Away&) = delete;
    ~Away() { set(false); }

private:
    void set(bool isAway) const {
        // One who died meanwhile must not get his bar and ring back.
        if (!_pawn || _pawn->attributes().killed()) return;
        if (_pawn->ui()) _pawn->ui()->setAway(isAway);
        if (_pawn->indicator()) isAway ? _pawn->indicator()->Hide() : _pawn->indicator()->Show();
    }
    Ref<Pawn> _pawn;
};

// What one use of a skill knows. It is held by shared pointer, because the strike and the movement
// may still run when Exec has stopped waiting for them.
struct SkillAbility::Run {
    struct Glow {
        Ref<SceneObject> object;
        // The moment that puts it out. Whatever still glows at the end is put out by Exec.
        std::string until;
    };
    Ref<Pawn> executor;
    Ref<board::Board> board;
    wire::ExecSkillResponse answer;
    Ref<SceneObject> main;                  // on the square that it was aimed at
    std::vector<Blow> blows;                // that haven't landed yet
    std::vector<Ref<SceneObject>> meant;    // whom it touches in any way
    // Those whose impact was shown, and those who were missed. Neither gets an impact again.
    std::vector<Ref<SceneObject>> reached;
    std::vector<Glow> glows;
    std::optional<Away> away;
    // Empty until started. A moment of a clip or Exec may start each, and whoever comes second
    // finds it set.
    Task<> strike, move;

    bool isReached(const SceneObject* one) const {
        return std::ranges::any_of(reached, [one](auto& other) { return other.get() == one; });
    }
    bool isMeant(SceneObject* one, SkillShare who) const {
        auto* pawn = one ? one->find<Pawn>() : nullptr;
        // The executor is his own friend. An obstacle is nobody's friend and so counts among the
        // foes.
        const bool isFriend = pawn && executor && pawn->player() == executor->player();
        return who == SkillShare::All || (who == SkillShare::Main && main == one)
               || (who == SkillShare::Others && main != one) || (who == SkillShare::Friends && isFriend)
               || (who == SkillShare::Foes && !isFriend);
    }
};

/// What lasted goes: light shrinks, and what it left in the air fades as it would.
static void extinguish(SceneObject& glow) {
    // How long it takes to go: with a trail of 0.6 s the glow is taken off its parent and
    // destroyed after 0.6 s, while without a trail longer than 0.15 s it shrinks within 0.15 s.
    float fading = shrinking;
    for (auto* trail : glow.findAllBelow<Trail>()) trail->setEmitting(false), fading = std::max(fading, trail->seconds);
    // It may still be growing, and that tween would work against the shrinking.
    killTweens(&glow);
    if (fading > shrinking) {
        for (auto* particles : glow.findAllBelow<ParticleSystem>()) particles->Stop();
        glow.setParent(nullptr, true);
    } else tweenLocalScale(glow.transform(), vec3(0), shrinking);
    Destroy(&glow, fading);
}

Task<> SkillAbility::Exec(wire::ExecSkillResponse answer, Ref<board::Board> board) {
    auto run = std::make_shared<Run>();
    // Ids are turned into objects before the first wait, while the board still fits the answer.
    // After each wait the references have to be checked again.
    run->executor = board->views().Pawns.Get(answer.executer);
    run->board = board;
    // Gives the object back even if it is listed already: one who is hit twice gets two blows, but
    // stands in the list once.
    auto mean = [&](const Guid& id) {
        auto* object = Target::From(id, *board).object();
        if (object && std::ranges::find(run->meant, object) == run->meant.end()) run->meant.emplace_back(object);
        return object;
    };
    if (answer.attack)
        for (auto& hit : answer.attack->hits)
            if (auto* object = mean(hit.target)) run->blows.push_back({object, hit});
    // The executor is touched by his own status effects only if nobody else has any. With effects
    // on him and two others just the two are added; with effects on him alone, he is.
    for (auto& [id, effects] : answer.statusEffects)
        if (id != answer.executer || answer.statusEffects.size() == 1) mean(id);
    if (auto* pawn = board->views().Pawns.At(answer.target)) run->main = &pawn->object();
    else if (auto* obstacle = board->views().Obstacles.At(answer.target)) run->main = &obstacle->object();
    // The answer is moved away here, so all that follows has to read it from the run.
    run->answer = std::move(answer);
    if (!run->executor) co_return;

    if (_aims) {
        auto& place = run->executor->transform();
        auto* aim = board->GetTile(run->answer.target);
        // Aimed at his own square, or at none that exists, he has no direction to turn to. A point
        // straight ahead of him then keeps him facing as he does.
        const bool isOwnSquare = !aim || aim == run->executor->tile();
        co_await TurnTo(run->executor, isOwnSquare ? place.position() + place.forward() : aim->transform().position(),
                        {});
    }
    if (!run->executor) co_return;    // the board is another one
    if (auto* skill = library().single<appearances::SkillsConfig>().GetAppearance(run->answer.skill)) {
        // The plate names the first one struck, or else who stands on the square. If that is the
        // executor or no pawn, the first one touched takes his place, as long as it is a pawn.
        auto* first = !run->blows.empty() ? run->blows[0].target.get() : run->main ? run->main.get() : nullptr;
        auto* meant = first ? first->find<Pawn>() : nullptr;
        if ((!meant || meant == run->executor.get()) && !run->meant.empty() && run->meant[0])
            meant = run->meant[0]->find<Pawn>();
        Instantiate<entities::SkillPlate>(library().get("HUD/SkillPlate"))->Tell(*run->executor, *skill, meant);
    }
    // Bar and ring are gone from here until the strike begins. Should it never come to that, the
    // end of the run brings them back.
    if (_motion == SkillMotion::Blink) run->away.emplace(run->executor);
    HandleMoment(run, "Begin");
    co_await PlayClips(run);
    // No moment of a clip has started the strike: there were no clips, or none of them names it.
    // The same goes for the movement below. Each is waited for, but not longer than longestClip.
    if (!run->strike) run->strike = Strike(run);
    co_await AtMost(longestClip, run->strike);
    if (!run->move) run->move = Move(run);
    co_await AtMost(longestClip, run->move);
    for (auto& glow : run->glows)
        if (glow.object) extinguish(*glow.object);
    // Not waited for, so the skill counts as done while he still turns.
    if (run->executor && !run->executor->attributes().killed()) TurnBack(run->executor, {}).forget();
}

Task<> SkillAbility::PlayClips(Running run) {
    auto* controller = run->executor->find<animations::AnimationController>();
    std::vector<Pin<const AnimationClip>> clips;
    for (auto& name : _clips)
        if (auto* clip = controller ? run->executor->find<Animator>()->skeleton().clip(name) : nullptr)
            clips.emplace_back(clip);
    // Without clips there are no moments, and Exec strikes and moves right away.
    if (clips.empty()) co_return;

    auto playing = controller->Connect(int(clips.size()));
    auto token = playing.cancellationToken();
    auto mixer = playing.playable();
    // The first clip has the full weight from the start, and the others are blended to in their
    // turn.
    for (int i = 0; i < int(clips.size()); ++i)
        mixer->Connect(i, AsPlayable(*clips[std::size_t(i)], playing.graph()), i == 0);
    playing.BlendIn(_blend).forget();
    for (int i = 0; i < int(clips.size()); ++i) {
        if (i > 0) Blend(mixer, i - 1, i, 0, token).forget();
        auto& clip = *clips[std::size_t(i)];
        Ref<Playable> shown = mixer ? mixer->inputs[std::size_t(i)].node : Ref<Playable>();
        // Somebody who is struck meanwhile loses the clip, but not the skill.
        const double speed = i < int(_speeds.size()) ? double(_speeds[std::size_t(i)]) : 1;
        if (shown) shown->speed = speed;
        // A limit by the clock, for a clip that doesn't get on: 1.2 s at double speed may take 0.6
        // s and half a second more, so 1.1 s in all.
        double latest = Application::current().time() + double(clip.length) / speed + 0.5;
        auto reached = [&](float seconds) {
            return *token || !shown || shown->time >= double(seconds) || Application::current().time() >= latest;
        };
        // Waited for in the order in which they are listed. If the clip is lost, each wait ends at
        // once and the rest of the moments follow immediately, so the strike still comes.
        for (auto& moment : clip.moments) {
            co_await Until([&] { return reached(moment.seconds); }, 0);
            HandleMoment(run, moment.receiver);
            // Some moments hold the clip still. The limit moves by the same time, or a long hold
            // would use it up and cut the clip short.
            auto* seconds = _holds.find(moment.receiver);
            if (!seconds || *token || !shown) continue;
            shown->playing = false;
            co_await Delay(int(*seconds * 1000));
            if (shown) shown->playing = true;
            latest += double(*seconds);
        }
        // The last clip ends early by the blend, so that it fades out while it still moves: with 1
        // s and a blend of 0.2 s that is at 0.8. A looping one has no end, so it lasts as long as
        // the run across the board, or else for the hold.
        if (!clip.loop)
            co_await Until([&] { return reached(clip.length - (i + 1 == int(clips.size()) ? _blend : 0)); }, 0);
        else if (run->move && _motion == SkillMotion::Run) co_await AtMost(longestClip, run->move);
        else co_await Delay(int(_hold * 1000));
    }
    co_await playing.BlendOut(_blend);
}

void SkillAbility::HandleMoment(const Running& run, std::string_view moment, SceneObject* reached) {
    // Old glows go before new cues are shown, or a cue that begins and ends with the same moment
    // name would be put out at once. The exchange leaves nothing for Exec to put out again.
    for (auto& glow : run->glows)
        if (glow.until == moment && glow.object) extinguish(*std::exchange(glow.object, nullptr));
    for (auto& cue : _cues)
        if (cue.moment == moment) Show(run, cue, reached);
    if (moment == _strikes && !run->strike) run->strike = Strike(run);
    if (moment == _leaves && !run->move) run->move = Move(run);
}

// ---- what is seen ---------------------------------------------------------------------------------------------------
static SceneObject* placeOf(Pawn& pawn, SkillPlace place) {
    using entities::RiggedLocation;
    auto& locations = pawn.locations();
    auto* weapon = pawn.findBelow<tools::Weapon>();
    switch (place) {
    case SkillPlace::Chest: return locations.Get(RiggedLocation::Chest);
    case SkillPlace::RightHand: return locations.Get(RiggedLocation::RightHand);
    case SkillPlace::LeftHand: return locations.Get(RiggedLocation::LeftHand);
    case SkillPlace::RightFoot: return locations.Get(RiggedLocation::RightFoot);
    case SkillPlace::LeftFoot: return locations.Get(RiggedLocation::LeftFoot);
    case SkillPlace::Missile:
        // Without a missile, or below without a point on the weapon, the right hand serves
        // instead.
        if (auto* missile = weapon ? weapon->missile() : nullptr)
            return missile->child("Head") ? missile->child("Head") : missile;
        return locations.Get(RiggedLocation::RightHand);
    case SkillPlace::Weapon:
        if (weapon && weapon->skin() && weapon->skin()->point()) return weapon->skin()->point();
        return locations.Get(RiggedLocation::RightHand);
    default: return &pawn.object();
    }
}

void SkillAbility::Show(const Running& run, const SkillCue& cue, SceneObject* reached) {
    std::vector<Ref<SceneObject>> places;
    const bool isOnThem = cue.at == SkillPlace::Body;
    if (cue.at == SkillPlace::Everyone || cue.at == SkillPlace::Struck || isOnThem) {
        // At an impact just the one who was reached is meant, otherwise everyone the skill
        // touches. The cue's share then narrows them down.
        places = reached ? std::vector{Ref(reached)} : run->meant;
        std::erase_if(places, [&](auto& one) { return !run->isMeant(one.get(), cue.who); });
    } else if (cue.at == SkillPlace::Square) {
        if (auto* tile = run->board ? run->board->GetTile(run->answer.target) : nullptr) places = {&tile->object()};
    } else if (run->executor) places = {placeOf(*run->executor, cue.at)};
    // A place may be missing, such as a target that has vanished since. Without any place left,
    // the cue gives neither sound nor tremor.
    std::erase_if(places, [](auto& place) { return !place; });

    for (auto& place : places) {
        effects::VisualEffectDefinition effect;
        // What lasts starts at nothing and grows to its scale below. What ends by itself has its
        // full size from the start.
        effect.SetPrefab(cue.effect).SetScale(vec3(cue.until.empty() ? cue.scale : 0));
        if (!cue.until.empty()) {
            const bool flies = cue.at == SkillPlace::Missile;
            effect.SetPosition(vec3(0, cue.height, 0));
            // Undoes the turn of what carries it, so that it points upwards in the world however
            // the hand or body is turned. On a missile it keeps to the missile's own direction.
            if (!flies) effect.SetRotation(glm::inverse(place->transform().rotation()) * lookRotation(vec3(0, 1, 0)));
            if (auto* glow = effect.SetParent(place).Instantiate()) {
                tweenLocalScale(glow->transform(), vec3(cue.scale), growth).target(glow);
                run->glows.push_back({glow, cue.until});
            }
            continue;
        }
        // On a pawn it hangs from the chest and moves along. An obstacle has no chest, so for it
        // the effect is placed freely below.
        if (auto* pawn = isOnThem ? place->find<Pawn>() : nullptr) {
            effect.SetParent(placeOf(*pawn, SkillPlace::Chest)).SetRotation(lookRotation(vec3(0, 1, 0))).Instantiate();
            continue;
        }
        const bool isBlow = cue.at == SkillPlace::Struck && run->executor;
        // A blow shows where it meets the target as seen from the executor's middle, and anything
        // else at the place itself. The height is added in both cases.
        effect.SetPosition(
            (isBlow ? tools::hitPoint(*place, tools::middleOf(run->executor->object())) : place->transform().position())
            + vec3(0, cue.height, 0));
        effect.SetRotation(cue.ahead && run->executor ? run->executor->transform().rotation()
                                                      : lookRotation(vec3(0, 1, 0)));
        effect.Instantiate();
    }
    if (places.empty()) return;
    // Once for each cue, at the first place, however many it shows on. Otherwise a skill on five
    // pawns would sound and shake five times.
    if (cue.sound) cue.sound->Play(places[0]->transform().position());
    Ref<scenes::Feedbacks> feedbacks = _matchSubsystem->gameplay().Feedbacks;
    if (feedbacks && cue.tremor.strength != vec3(0)) feedbacks->Play(cue.tremor);
}

// ---- what it does ---------------------------------------------------------------------------------------------------
Task<> SkillAbility::Strike(Running run) {
    run->away.reset();    // whoever went elsewhere is there
    // Without a movement of its own the body at least leans towards the first one struck.
    if (run->executor && _motion == SkillMotion::None && !run->blows.empty() && run->blows[0].target)
        Sway::Give(run->executor->object(),
                   run->blows[0].target->transform().position() - run->executor->transform().position(), _lunge);
    auto* weapon = _usesWeapon && run->executor ? run->executor->findBelow<tools::Weapon>() : nullptr;
    if (weapon && !run->blows.empty()) {
        if (auto* held = weapon->missile() ? weapon->missile()->find<tools::Projectile>() : nullptr)
            held->Hurry(_haste);
        Scope using_;
        // Each impact lands its blow when the weapon touches. The scope takes the listener off
        // again at the end of this block, or the next use of the weapon would still land blows for
        // this run.
        using_.atEnd(weapon->OnImpact.add(this, [this, run](const Blow& blow) { Land(run, blow); }));
        // A negative height modifier stands for none given.
        co_await AtMost(longestClip,
                        weapon->Use(run->blows, _heightModifier < 0 ? std::nullopt : std::optional(_heightModifier)));
    }
    if (_missile) co_await Throw(run);
    if (_trail) co_await SendTrails(run);
    HandleMoment(run, "Over");
    if (!run->executor) co_return;    // the board was made anew, and has all this
    if (run->board) ApplyStatusEffects(run->answer.statusEffects, *run->board);
    // Blows that the weapon didn't land come now: if it reported two of three, just the third is
    // left here, and without a weapon it is all of them. The loop needs a copy, as Land erases
    // from the list.
    for (auto& blow : std::vector(run->blows)) Land(run, blow);
    // Those who get nothing but a status effect had no blow, and have their impact here. Reach
    // passes over the others.
    for (auto& one : std::vector(run->meant)) Reach(run, one.get());
    if (run->answer.attack) ShowCombinedHitEffects(*run->executor, run->answer.attack->hits);
}

Task<> SkillAbility::Throw(Running run) {
    // One missile flies, to the first one touched. The others are reached when the strike goes on.
    if (run->meant.empty() || !run->meant[0] || !run->executor) co_return;
    auto* from = placeOf(*run->executor, _missileFrom);
    Ref<tools::Projectile> missile =
        Instantiate(*_missile, from->transform().position(), quat(1, 0, 0, 0))->find<tools::Projectile>();
    co_await AtMost(longestClip, missile->Launch(tools::hitPoint(*run->meant[0], from->transform().position())));
    // It may have vanished on its way, or still be flying when the wait runs out. In the second
    // case it lands all the same.
    if (missile) missile->Land(run->meant[0]);
}

Task<> SkillAbility::SendTrails(Running run) {
    constexpr float height = 0.12f;
    if (!run->executor) co_return;
    const auto from = run->executor->transform().position() + vec3(0, height, 0);
    std::vector<IPromise> ways;
    std::vector<Ref<SceneObject>> trails;
    for (auto& one : run->meant) {
        // The way from the executor to himself has no length, and so no direction to look in.
        if (!one || one == &run->executor->object()) continue;
        const auto to = one->transform().position() + vec3(0, height, 0);
        auto* trail = Instantiate(*_trail, from, lookRotation(to - from));
        trails.emplace_back(trail);
        // All fly at once and for the same time, so the farther one is the faster and they arrive
        // together.
        ways.emplace_back(tweenPosition(trail->transform(), to, _trailDuration).ease(Ease::Linear).ToPromise());
    }
    co_await AtMost(longestClip, All(ways));
    for (auto& trail : trails)
        if (trail) extinguish(*trail);
}

void SkillAbility::Reach(const Running& run, SceneObject* target) {
    if (!target || run->isReached(target)) return;
    // Noted before the moment is handled, so that the same target can't come through here a second
    // time.
    run->reached.emplace_back(target);
    HandleMoment(run, "Impact", target);
}

void SkillAbility::Land(const Running& run, const Blow& blow) {
    // Goes by the target's id and takes the first blow that waits for it. An impact that no blow
    // waits for is ignored, so its damage isn't applied twice; two blows on one target are taken
    // one by one.
    auto waiting = std::ranges::find(run->blows, blow.hit.target, [](auto& blow) { return blow.hit.target; });
    if (waiting == run->blows.end()) return;
    run->blows.erase(waiting);
    if (!blow.target) return;
    if (Ref<scenes::Feedbacks> feedbacks = _matchSubsystem->gameplay().Feedbacks;
        feedbacks && blow.hit.type != wire::HitType::Heal)
        feedbacks->Hit(blow.hit);
    // One who was missed is noted as reached without an impact. Otherwise the last pass in Strike
    // would show one on him.
    if (!blow.misses()) Reach(run, blow.target.get());
    else run->reached.push_back(blow.target);
    // Has to come before the status effects and the hit points change, since the struck one
    // answers the blow as he was when it fell.
    if (run->board) React(run->executor.get(), blow.hit, *run->board);
    // Both get their new status effects with the blow itself, not just when the whole strike is
    // over.
    for (auto& id : {run->answer.executer, blow.hit.target})
        if (auto* changed = run->answer.statusEffects.find(id); changed && run->board)
            ApplyStatusEffects({{id, *changed}}, *run->board);
    // Not waited for, so several blows can land close together. It counts as heavy and throws back
    // whom it hurts.
    ApplyHitEffects(blow.hit, run->board, true).forget();
}

// For the board it stands there at once, and whomever it pushed away too.
Task<> SkillAbility::Move(Running run) {
    std::vector<IPromise> moves;
    for (auto& [id, square] : run->answer.destinations) {
        Ref<Pawn> pawn = run->board ? run->board->views().Pawns.Get(id) : nullptr;
        auto* tile = pawn ? run->board->GetTile(square) : nullptr;
        // Whoever is there already stays as he is, and a square that isn't on the board is passed
        // over.
        if (!tile || tile == pawn->tile()) continue;
        // Measured while he still belongs to his old square. Three squares at 0.1 s each make a
        // slide of 0.3 s.
        const int distance = pawn->coordinates().Distance(square);
        pawn->navigator().Place(tile);
        pawn->SetNavigation(false);
        const auto place = tile->transform().position();
        if (_motion == SkillMotion::Blink) {
            // Half of the hold, in milliseconds: a hold of 0.4 s gives 200. He is then set down
            // without a slide, and may be gone after the wait.
            co_await Delay(int(_hold * 500));
            if (pawn) pawn->transform().setPosition(place);
        } else
            moves.emplace_back(tweenPosition(pawn->transform(), place, _moveDurationPerTile * float(distance))
                                   .ease(Ease::InOutSine)
                                   .ToPromise());
    }
    co_await AtMost(longestClip, All(moves));
    // Looked up anew by id, since a pawn may have left the board during the movement.
    for (auto& [id, square] : run->answer.destinations)
        if (auto* pawn = run->board ? run->board->views().Pawns.Get(id) : nullptr) pawn->SetNavigation(true);
}

}
