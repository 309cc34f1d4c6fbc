/*
 * Plays the animations of real figures frame by frame and checks when their promises settle and
 * which state they end in. take() makes a figure, and ready() brings it into the action stance,
 * where attacks and the like can play. Time passes only through run() or a direct step of 20 ms,
 * so waits in the tests are exact numbers of frames. Later tests look at joints between frames and
 * at the moments that clips raise for abilities.
 */
#include "game/Board/Entities/Animations/AnimationEvents.h"
#include "game/Board/Entities/Animations/ApplyRootMotion.h"

#include <gtest/gtest.h>

namespace tindlewick::animations {

struct AnimationControllerTest : testing::Test {
    Application application;
    Ref<AnimationController> controller;
    void SetUp() override {
        library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
        take("Knight");
    }
    // Replaces only the reference: a figure taken before stays in the scene and can still be used
    // by whoever kept hold of it.
    void take(std::string figure) {
        controller = Instantiate<AnimationController>(library().get("Figures/" + figure));
        run(0.1f);
    }
    void run(float seconds) {
        // Rounded to whole frames of 20 ms, so 0.42 s is 21 even if the product comes out slightly
        // lower.
        for (int i = 0; i < int(std::lround(seconds * 50)); ++i) application.step(0.02);
    }
    void ready() {
        controller->SetStance(Stance::Action);
        run(1);
        // A failure here ends only this helper; the test that called it goes on.
        ASSERT_TRUE(controller->IsActive(AnimationType::ActionIdle));
    }
    Pin<const AnimationClip> clip(const char* name) {
        return Pin<const AnimationClip>(controller->find<Animator>()->skeleton().clip(name));
    }
};

TEST_F(AnimationControllerTest, APromiseSettlesWhenThePawnIsBackInItsIdle) {
    EXPECT_TRUE(controller->TriggerAttack().IsFinished());    // not in this stance
    auto action = controller->SetStance(Stance::Action);
    run(0.2f);
    EXPECT_FALSE(action.IsFinished());
    run(0.6f);
    EXPECT_TRUE(action.IsFinished());

    // Two attacks asked for in the same frame share one swing: both promises are settled after 1.1
    // s, too soon for two attacks in a row.
    auto first = controller->TriggerAttack(), second = controller->TriggerAttack();
    run(0.5f);
    EXPECT_TRUE(controller->IsActive(AnimationType::Attack));
    EXPECT_FALSE(first.IsFinished());
    run(0.6f);
    EXPECT_TRUE(first.IsFinished() && second.IsFinished());
    EXPECT_TRUE(controller->IsActive(AnimationType::ActionIdle));

    auto idle = controller->SetStance(Stance::Idle, true);
    run(0.04f);
    EXPECT_TRUE(idle.IsFinished());
}

TEST_F(AnimationControllerTest, EveryMoveOfEveryFigureComesBack) {
    for (auto* figure : {"Knight", "Archer", "Mage", "Cleric", "Ruvor", "Rorevo", "Viraz", "Zevid"}) {
        take(figure);
        ready();
        // Bound anew for each figure, as take() has just replaced the controller that the moves
        // below call.
        auto& one = *controller;
        for (auto move :
             {std::function([&] { return one.TriggerAttack(); }), std::function([&] { return one.TriggerHeal(); }),
              std::function([&] { return one.TriggerDefend(); }), std::function([&] { return one.TriggerMiss(); }),
              std::function([&] { return one.TriggerEvade(EvadeDirection::Back); }),
              std::function([&] { return one.TriggerHit(); }), std::function([&] { return one.TriggerChangeWeapon(); }),
              std::function([&] { return one.TriggerChangeArmor(); })}) {
            auto promise = move();
            run(0.1f);
            // Still open after 0.1 s proves that the move really began; a refused one would be
            // settled at once, as an attack in the idle stance is. By 1.8 s it must be over and
            // the figure back in its idle.
            EXPECT_FALSE(promise.IsFinished()) << figure;
            run(1.7f);
            EXPECT_TRUE(promise.IsFinished()) << figure;
            EXPECT_TRUE(one.IsActive(AnimationType::ActionIdle)) << figure;
        }
    }
}

TEST_F(AnimationControllerTest, NobodyWaitsForEverForAHitOrAStance) {
    // The second hit settles the promise of the first at once, so whoever awaited the first isn't
    // left hanging.
    auto first = controller->TriggerHit(), second = controller->TriggerHit();
    EXPECT_TRUE(first.IsFinished());
    run(1);
    EXPECT_TRUE(second.IsFinished());
    EXPECT_TRUE(controller->IsActive(AnimationType::Idle));

    controller->find<ApplyRootMotion>()->setEnabled(false);
    // A pawn that moves doesn't settle into a stance: the promise is still open after a second and
    // closes within a second of standing still.
    controller->SetVelocity(vec3(0, 0, 1));
    auto stance = controller->SetStance(Stance::Action);
    run(1);
    EXPECT_FALSE(stance.IsFinished());
    controller->SetVelocity(vec3(0));
    run(1);
    EXPECT_TRUE(stance.IsFinished());
}

TEST_F(AnimationControllerTest, TheDeadStayDownUntilTheyAreCalled) {
    ready();
    controller->TriggerDeath();
    run(3);
    EXPECT_TRUE(controller->IsActive(AnimationType::Death));
    // A hit must not wake the dead; only Cancel() brings the figure back, within 0.1 s, and it has
    // to stay up afterwards.
    controller->TriggerHit();
    run(1);
    EXPECT_TRUE(controller->IsActive(AnimationType::Death));
    controller->Cancel();
    run(0.1f);
    EXPECT_TRUE(controller->IsActive(AnimationType::ActionIdle));
    run(2);
    EXPECT_TRUE(controller->IsActive(AnimationType::ActionIdle));
}

TEST_F(AnimationControllerTest, IdleVariantsAreTakenInTheirOrder) {
    controller->SetIdle(Idle::Sleeping);
    run(0.1f);
    EXPECT_EQ(controller->idle(), Idle::Sleeping);
    controller->SetIdle(Idle::Default);
    // Reads back at once, before a frame has passed.
    EXPECT_EQ(controller->idle(), Idle::Default);
    controller->SetIdle(Idle::Shielding);
    // Forces a named idle state while another variant is set. Whatever the animator does with
    // that, the figure must count as idle a second later.
    controller->ForceState("Base Layer.Idles.Defiance");
    run(1);
    EXPECT_TRUE(controller->IsActive(AnimationType::Idle));
}

TEST_F(AnimationControllerTest, AClipTakesTheSlotFromTheOneBefore) {
    ready();
    auto play = controller->Play(clip("Skill.MightySlash.1"), 1, 0.2f, 0.2f);
    run(0.5f);
    EXPECT_TRUE(controller->IsPlayableConnected());
    // There is one slot: connecting a second clip ends the first, and its promise settles. The
    // cleanup of the first must not clear the slot, which by then belongs to the second.
    auto other = controller->Connect(*clip("Victory"));
    run(0.3f);
    EXPECT_TRUE(play.IsFinished());
    EXPECT_TRUE(other.playable());    // the first one left it alone
    auto blend = other.BlendIn(0.1f);
    run(0.3f);
    EXPECT_TRUE(blend.IsFinished());
    other.Dispose();
    EXPECT_FALSE(controller->IsPlayableConnected());
    // The figure is in this stance already, so there is nothing to wait for.
    EXPECT_TRUE(controller->SetStance(Stance::Action).IsFinished());

    play = controller->Play(clip("Skill.MightySlash.1"), 1, 5, 0.2f);
    run(1.6f);
    EXPECT_TRUE(play.IsFinished());
    EXPECT_FALSE(controller->IsPlayableConnected());
}

// An eye sees a limb that snaps, whatever it snaps to.
TEST_F(AnimationControllerTest, NoJointJumpsFurtherInABlendThanInItsClips) {
    auto& animator = *controller->find<Animator>();
    auto& skeleton = animator.skeleton();
    std::vector<glm::mat4> before, now;
    // Gives the longest way that a joint went since the last call, then makes the present pose the
    // one to compare with next. Column 3 of a matrix is the joint's position. With no earlier pose
    // the loop doesn't run and the result is 0.
    auto jump = [&] {
        float most = 0;
        for (std::size_t i = 0; i < before.size(); ++i) most = std::max(most, glm::distance(before[i][3], now[i][3]));
        return before = now, most;
    };
    float fastest = 0;
    for (auto& clip : skeleton.clips) {
        if (clip->name.starts_with("Skill")) continue;
        Pose pose;
        // Otherwise the gap between the end of one clip and the start of the next would count as a
        // jump and raise the limit.
        before.clear();
        // The clips are sampled at the same 20 ms as the frames below, so the distances can be
        // compared.
        for (float at = 0; at < clip->length; at += 0.02f) {
            pose.sample(skeleton, *clip, at);
            pose.place(skeleton, glm::mat4(1), now);
            fastest = std::max(fastest, jump());
        }
    }

    // Most waits are shorter than the move they follow, so the next act cuts in midway: the hit
    // comes 0.4 s into the attack. That is where a bad blend would show.
    struct {
        float wait;
        std::function<void()> act;
    } acts[] = {{1, [&] { controller->SetStance(Stance::Action); }},
                {0.4f, [&] { controller->TriggerAttack(); }},
                {0.3f, [&] { controller->TriggerHit(); }},
                {0.8f, [&] { controller->TriggerEvade(EvadeDirection::Side); }},
                {0.2f, [&] { controller->TriggerDefend(); }},
                {0.5f, [&] { controller->TriggerHit(); }},
                {0.7f, [&] { controller->SetStance(Stance::Idle); }},
                {0.3f, [&] { controller->TriggerDeath(); }},
                {1, [&] { controller->Cancel(); }}};
    // Taken before the first act, so that its very first frame is measured too.
    before = animator.joints();
    for (auto& act : acts) {
        act.act();
        for (float at = 0; at < act.wait; at += 0.02f) {
            application.step(0.02);
            now = animator.joints();
            EXPECT_LE(jump(), fastest) << "act " << &act - acts << " after " << at;
        }
    }
}

// ---- moments --------------------------------------------------------------------------------------------------------
TEST_F(AnimationControllerTest, AbilitiesWaitForTheMomentsOfAClip) {
    ready();
    auto& pawn = *controller->find<PawnAnimationEventsHandler>();
    auto& tool = *controller->find<ToolAnimationEventsHandler>();
    auto& attack = library().asset<PawnAnimationEventParams>("Animators/Cues/Pawn/Attack");
    auto& heal = library().asset<PawnAnimationEventParams>("Animators/Cues/Pawn/Heal");
    auto isSword = [](ToolAnimationEventParams& raised) { return raised.For(ToolType::Sword, AnimationType::Attack); };

    controller->TriggerAttack();
    // The waits begin in the same frame as the attack, before any moment of it can pass. Each
    // gives up after a second.
    auto blow = pawn.Await(PawnAnimationEvent::Action, &attack, 1);
    auto wrong = pawn.Await(PawnAnimationEvent::Action, &heal, 1);
    auto sword = tool.Await(ToolAnimationEvent::ActionBegin, isSword, 1);
    // The sword's moment comes by 0.42 s, the blow between that and 0.52 s.
    run(0.42f);
    EXPECT_TRUE(sword.IsFinished());
    EXPECT_FALSE(blow.IsFinished());
    run(0.1f);
    EXPECT_TRUE(blow.IsFinished());
    EXPECT_TRUE(*blow.outcome()->value);
    EXPECT_FALSE(wrong.IsFinished());
    run(0.6f);
    // At 1.12 s the wait for a heal has run out. It settles all the same, with false where the
    // blow gave true, so a caller has to look at the value.
    EXPECT_FALSE(*wrong.outcome()->value);
    // Nobody listens any more: the wait that was met and the one that ran out have both taken
    // themselves off the list.
    EXPECT_EQ(pawn.OnPawnAction.size(), 0u);

    // Each handler gets parameters of the other's kind and has to put up with them; an exception
    // would fail the test.
    tool.ToolActionBegin(&attack);    // not a tool's
    pawn.PawnActionBegin(&library().asset<ToolAnimationEventParams>("Animators/Cues/Sword/Attack"));
}

TEST_F(AnimationControllerTest, ASkillsMomentTellsWhosePawnItIs) {
    auto& slash = library().asset<SkillAnimationEventParams>("Animators/Cues/MightySlash/Slash");
    std::vector<SceneObject*> by;
    // Both figures raise the moment on this one asset, so FiredBy() is read inside the callback,
    // while it still names the figure at hand.
    slash.OnFired.add(&slash, [&] { by.push_back(slash.FiredBy()); });
    auto first = controller;
    take("Knight");
    first->Play(clip("Skill.MightySlash.1")).forget();
    // The head start fixes the order in which the two moments come.
    run(0.3f);
    controller->Play(clip("Skill.MightySlash.1")).forget();
    run(1.5f);
    EXPECT_EQ(by, (std::vector{&first->object(), &controller->object()}));
    // Fired by hand, with no figure behind it, the moment names nobody.
    slash.Fire();
    EXPECT_EQ(by.back(), nullptr);
}

}
