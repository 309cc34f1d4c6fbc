/*
 * Checks tweens by stepping the application by hand and reading a plain number, a moved object or
 * the words written by callbacks. Making a tween changes nothing by itself; it starts with a later
 * step. Most of the cases use linear easing, so expected values can be worked out from the time
 * passed.
 */
#include "engine/motion/TransformTweens.h"

#include <gtest/gtest.h>

namespace tindlewick {

struct TweenTest : testing::Test {
    Application application;
    float value = 0;
    std::string told;

    void step(float seconds = 0.1f) { application.step(seconds); }
    // Linear, so the value after a given time is plain proportion. The start is not passed in: the
    // tween reads it through the getter.
    Tween to(float end, float seconds) {
        return tweenTo([this] { return value; }, [this](float v) { value = v; }, end, seconds).ease(Ease::Linear);
    }
    std::function<void()> say(const char* what) {
        return [this, what] { told += what; };
    }
};

TEST_F(TweenTest, StartsFromWhatIsThereAtItsFirstStep) {
    auto tween = to(10, 1).delay(0.2f);
    value = 4;
    step();
    EXPECT_EQ(value, 4);
    value = 5;
    // 0.7 s have passed, 0.2 s of them delay, so half the way from 5 to 10 is done. The start is
    // therefore read when the delay ends, not at creation or at the first step.
    step(0.6f);
    EXPECT_FLOAT_EQ(value, 7.5f);
    step(0.5f);
    EXPECT_EQ(value, 10);
    EXPECT_FALSE(tween.isActive());
}

TEST_F(TweenTest, WithoutALengthItEndsAtItsFirstStepAndNeverInsideTheCall) {
    to(3, 0).onComplete(say("done"));
    // The callback is attached after the tween was made, so ending inside the call would come too
    // early for it.
    EXPECT_EQ(told, "");
    step(0.001f);
    EXPECT_EQ(told, "done");
    EXPECT_EQ(value, 3);
}

TEST_F(TweenTest, TenTenthsAreOneSecond) {
    to(1, 1).onComplete(say("done"));
    // Added tenths need not come to exactly 1 in floating point, and the tween must still end on
    // the tenth step.
    for (int i = 0; i < 10; ++i) step();
    EXPECT_EQ(told, "done");
}

TEST_F(TweenTest, LoopsStartAgainGoBackOrGoOn) {
    struct {
        LoopType type;
        float inSecondRound, end;
    } cases[] = {{LoopType::Restart, 0.25f, 1}, {LoopType::Yoyo, 0.75f, 0}, {LoopType::Incremental, 1.25f, 2}};
    for (auto& one : cases) {
        value = 0;
        to(1, 1).loops(2, one.type);
        // A quarter into the second round: Restart is at 0.25 again, Yoyo comes down from 1 to
        // 0.75, and Incremental goes on from 1 to 1.25.
        step(1.25f);
        EXPECT_FLOAT_EQ(value, one.inSecondRound) << int(one.type);
        step(1);
        EXPECT_FLOAT_EQ(value, one.end) << int(one.type);
    }
}

TEST_F(TweenTest, KillLeavesItAndCompleteGoesToTheEnd) {
    auto tween = to(1, 1).onComplete(say("complete ")).onKill(say("kill "));
    step(0.5f);
    tween.Kill();
    EXPECT_EQ(value, 0.5f);
    EXPECT_EQ(told, "kill ");

    tween = to(1, 1).onComplete(say("complete ")).onKill(say("end "));
    // Killing with completion works before the first step too: the end value is set, then
    // completion is told, then the kill.
    tween.Kill(true);
    EXPECT_EQ(value, 1);
    EXPECT_EQ(told, "kill complete end ");

    value = 0;
    auto endless = to(1, 1).loops(-1);
    to(1, 5);
    // An endless tween has no end to go to, so it is left running while the other one is
    // completed.
    completeAllTweens();
    EXPECT_EQ(value, 1);
    EXPECT_TRUE(endless.isActive());
    value = 0;
    step(0.5f);
    EXPECT_EQ(value, 0.5f);
}

TEST_F(TweenTest, IsFoundByItsTargetAndKilledWithIt) {
    Ref<SceneObject> object = newObject("Flag");
    auto promise = tweenLocalPosition(object->transform(), {2, 0, 0}, 1).ease(Ease::Linear).ToPromise();
    EXPECT_TRUE(isTweening(object.get()));
    // An inactive object does not hold up its tween; destroying the object ends it, and the
    // promise then gives false.
    object->setActive(false);
    step(0.5f);
    EXPECT_EQ(object->transform().localPosition().x, 1);
    Destroy(object);
    step();
    step();
    ASSERT_TRUE(promise.IsFinished());
    EXPECT_FALSE(promise.Result());
}

TEST_F(TweenTest, NothingIsCompletedForWhoIsGone) {
    Ref<SceneObject> object = newObject("Flag");
    to(1, 5).target(object.get());
    Destroy(object);
    step();
    const float before = value;
    // The tween's target is gone, so completing must not write the end value.
    completeAllTweens();
    EXPECT_EQ(value, before);
}

TEST_F(TweenTest, OneThatFailsIsHeardOfAndGone) {
    application.log().setSink([this](const LogLine&) { told += "logged "; });
    auto promise = tweenTo([] { return 0.f; }, [](float) { throw std::runtime_error("broken"); }, 1, 1).ToPromise();
    step();
    step();
    // Two steps but one line: after its first failure the tween is not run again.
    EXPECT_EQ(told, "logged ");
    EXPECT_FALSE(promise.Result());
}

TEST_F(TweenTest, APromiseTellsCompletionFromDeath) {
    auto completed = to(1, 0.1f).ToPromise();
    auto dead = to(1, 1);
    auto killed = dead.ToPromise();
    dead.Kill();
    auto never = dead.ToPromise();
    step();
    EXPECT_TRUE(completed.Result());
    EXPECT_FALSE(killed.Result());
    // A promise asked of a tween that is already dead stays open, so do not wait for one.
    EXPECT_FALSE(never.IsFinished());

    auto sequence = Sequence().Append(to(2, 0.1f)).ToPromise();
    step();
    EXPECT_EQ(value, 2);
    // The value arrives one step before the promise is fulfilled.
    EXPECT_FALSE(sequence.IsFinished());
    step();
    EXPECT_TRUE(sequence.Result());
}

TEST_F(TweenTest, ASequencePlaysItsPartsInTheirOrder) {
    float other = 0;
    auto aside = tweenTo([&] { return other; }, [&](float v) { other = v; }, 1, 0.5f).ease(Ease::Linear);
    // One round lasts 2.5 s: value goes to 1 in the first second with aside beside it for half of
    // that, then "one", a pause until 1.5 s, and a second on the way to 5. "early" is placed at
    // 0.2 s without moving the rest.
    Sequence()
        .Append(to(1, 1))
        .Join(aside)
        .AppendCallback(say("one "))
        .AppendInterval(0.5f)
        .Append(to(5, 1))
        .InsertCallback(0.2f, say("early "))
        .loops(2);
    step(0.25f);
    EXPECT_EQ(other, 0.5f);
    EXPECT_EQ(told, "early ");
    step(1);
    EXPECT_EQ(told, "early one ");
    EXPECT_EQ(value, 1);
    step(0.75f);
    // At 2 s the last part is half done, between 1 and 5.
    EXPECT_FLOAT_EQ(value, 3);
    step(1);    // half a second into the second round
    EXPECT_EQ(told, "early one early ");
    // The second round starts from 0 again, not from the 5 that the first one reached.
    EXPECT_FLOAT_EQ(value, 0.5f);
    EXPECT_EQ(other, 1);
    step(2);
    EXPECT_EQ(told, "early one early one ");
    EXPECT_EQ(value, 5);
}

TEST_F(TweenTest, AShakeComesBackToWhereItBegan) {
    auto* object = newObject("Barrel");
    object->transform().setLocalPosition({3, 0, 1});
    shakePosition(object->transform(), 1, {.strength = vec3(0.2f, 0, 0.2f)});
    float furthest = 0;
    for (int i = 0; i < 29; ++i) {
        step(1 / 30.f);
        furthest = std::max(furthest, glm::distance(object->transform().position(), {3, 0, 1}));
    }
    EXPECT_GT(furthest, 0.05f);
    // The strength of 0.2 on two axes allows a distance of about 0.283.
    EXPECT_LE(furthest, 0.3f);
    // The loop stopped one thirtieth short of the full second; this step passes the end, where the
    // place must be exact.
    step();
    EXPECT_EQ(object->transform().position(), vec3(3, 0, 1));
}

}
