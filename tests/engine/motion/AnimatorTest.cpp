/*
 * Plays clips on a made-up figure with one joint and checks its height, its movement and its
 * reports while a state machine, blends and a playable graph advance. SetUp replaces the model
 * import and supplies the other assets as text, in an order that has both ready before the figure
 * is made. The clips hold the joint at heights 0, 1 and 2, so a height in between shows how far a
 * blend has gone. Moments in clips and changes of state end up as words in the Hearer's string.
 */
#include "engine/motion/Playing.h"
#include "engine/motion/Sway.h"

#include <gtest/gtest.h>

namespace tindlewick {

class Hearer : public Component {
public:
    std::string heard;
    // Writes the path of the asset that a cue hands over, or a plain word when there is none, so a
    // test can tell whether the cue sheet was applied.
    void Step(Asset<DataAsset> with) { heard += with ? with->path() + " " : "step "; }
    void Hit() { heard += "hit "; }
    OPERATIONS(Step, Hit)
};
COMPONENT(Hearer, Component)

class Reporter : public StateBehaviour {
    // Only states that list this behaviour leave a mark. Rest and Blow do; Walk and Down come and
    // go unheard.
    void OnStateEnter(Animator& animator, const StateInfo& state) override { tell(animator, "+" + state.tag); }
    void OnStateExit(Animator& animator, const StateInfo& state) override { tell(animator, "-" + state.tag); }
    // The animator's object must carry a Hearer, because the result of find is used as it is.
    static void tell(Animator& animator, const std::string& what) { animator.find<Hearer>()->heard += what + " "; }
};
DATA_ASSET(Reporter, StateBehaviour)

/// One joint that lifts itself by a number for each clip, so that a height tells what is shown.
struct AnimatorTest : testing::Test {
    Application application;
    Animator* animator = nullptr;

    // Makes one track for joint 0 with a key at each end. The height is the same in both keys,
    // while z runs from 0 to way, which gives the clip a speed of its own: Walk covers 0.8 in 0.5
    // s, or 1.6 a second.
    static Pin<AnimationClip> clip(std::string name, float length, bool loop, float height, float way = 0) {
        auto clip = Create<AnimationClip>();
        clip->name = std::move(name), clip->length = length, clip->loop = loop;
        clip->tracks.push_back({0, {{0, length}, {{0, height, 0}, {0, height, way}}}, {}, {}});
        return clip;
    }
    void SetUp() override {
        // The path is ignored, so whatever model is asked for is this figure.
        library().addImport<Model>([](const std::string&) {
            auto model = Create<Model>();
            model->skeleton = Create<Skeleton>();
            model->skeleton->joints.resize(1);
            auto blow = clip("Blow", 1, false, 2), walk = clip("Walk", 0.5f, true, 1, 0.8f);
            blow->moments = {{0.5f, "Hit"}};
            walk->moments = {{0.1f, "Step"}, {0.3f, "Step"}};
            model->skeleton->clips = {clip("Rest", 1, true, 0), blow, walk};
            return Pin<Object>(model);
        });
        library().setSource(std::make_shared<TextSource>(std::vector<std::pair<std::string, std::string>>{
            {"Figure.yaml", "!Animator+Hearer\nmodel: Models/figure\nstateMachine: Machine\ncues: Cues\n"},
            {"Ground.yaml", "!DataAsset\n"},
            {"Reporter.yaml", "!Reporter\n"},
            {"Cues.yaml", "!CueSheet\ncues:\n- {clip: Walk, moment: St, with: Ground}\n"},
            {"Machine.yaml", R"(!StateMachine
parameters: {Go: Bool, Pace: Float, Strike: Trigger, Fall: Bool}
fromAnywhere:
- {to: Down, when: [Fall], over: 0.2}
states:
  Rest:
    clip: Rest
    tag: Idle
    behaviours: [Reporter]
    transitions:
    - {to: Walk, when: [Go, Pace > 0.5], over: 0.2}
    - {to: Blow, when: [Strike], over: 0.1}
  Walk: {clip: Walk, tag: Movement, pace: Pace, transitions: [{to: Rest, when: [not Go], over: 0.2}]}
  Blow: {clip: Blow, tag: Attack, behaviours: [Reporter], transitions: [{to: Rest, over: 0.1}]}
  Down: {clip: Blow, tag: Death}
)"}}));
        animator = Instantiate<Animator>(library().get("Figure"));
        // A first tiny step gets the figure going. What it wrote meanwhile is thrown away, so a
        // test sees just what it caused itself.
        application.step(0.001);
        heard().clear();
    }
    std::string& heard() { return animator->find<Hearer>()->heard; }
    float height() { return animator->pose().joints[0].shift.y; }
    void run(float seconds) {
        for (int i = 0; i < int(std::lround(seconds * 100)); ++i) application.step(0.01);
    }
};

TEST_F(AnimatorTest, StatesFollowTheirParametersAndReportThemselves) {
    auto& machine = *animator->machine();
    Trigger(machine, parameterId("Strike"));
    run(0.05f);
    // The old state is left and the new one entered as the blend begins; at 0.05 s of 0.1 s the
    // height is still about half way.
    EXPECT_EQ(heard(), "-Idle +Attack ");
    EXPECT_GT(height(), 0.5f);
    EXPECT_LT(height(), 1.5f);
    run(0.5f);
    EXPECT_EQ(height(), 2);
    EXPECT_EQ(heard(), "-Idle +Attack hit ");
    // Taking the transition used the trigger up.
    EXPECT_EQ(machine.get(parameterId("Strike")), 0);
    run(0.5f);    // it ends by itself
    EXPECT_EQ(heard(), "-Idle +Attack hit -Attack +Idle ");
    // Blow lasts 1 s and 1.05 s have passed, yet the blend of 0.1 s is already over. So a
    // transition without conditions begins before the clip's end, not after it.
    EXPECT_EQ(height(), 0);

    CheckAndSet(machine, parameterId("Go"), true);
    run(0.1f);
    // Go alone is not enough, as Pace is still not above 0.5.
    EXPECT_EQ(machine.currentState().tag, "Idle");    // too slow
    machine.Play("Base Layer.Down");
    application.step(0.01);
    EXPECT_EQ(machine.currentState().path, "Base Layer.Down");
    // Play changes state without a blend: one step later the full height is there.
    EXPECT_EQ(height(), 2);
    EXPECT_FALSE(CheckAndTrigger(machine, parameterId("Jump")));
    // The answer is true although Go still reads 1 afterwards, so it must not be taken as a sign
    // that the value became what the text says.
    EXPECT_TRUE(CheckAndSet(machine, parameterId("Go"), std::string("no")));
    EXPECT_EQ(machine.get(parameterId("Go")), 1);
}

TEST_F(AnimatorTest, AWalkTakesItsObjectAlongAtTheAskedPace) {
    animator->applyRootMotion = true;
    Set(*animator->machine(), parameterId("Go"), true);
    Set(*animator->machine(), parameterId("Pace"), 2.f);
    // Long enough for the blend of 0.2 s to be over, so that the measured second is pure walking.
    run(0.5f);
    float from = animator->transform().position().z;
    heard().clear();
    run(1);
    // The pace is a speed in units a second: the clip's own 1.6 is played 1.25 times as fast to
    // reach 2.
    EXPECT_NEAR(animator->transform().position().z - from, 2, 1e-4f);
    // The way forward has gone to the object and must not show in the joint as well, or the figure
    // would move twice.
    EXPECT_EQ(animator->pose().joints[0].shift.z, 0);
    // Two units are 2.5 rounds of 0.8 each, with two steps to a round, which makes five.
    EXPECT_EQ(std::ranges::count(heard(), ' '), 5);    // at four tenths of a square to the step
    EXPECT_TRUE(heard().starts_with("Ground Ground "));
}

TEST_F(AnimatorTest, ABlendThatIsInterruptedGoesOnFromWhereItStood) {
    auto& machine = *animator->machine();
    Set(machine, parameterId("Go"), true);
    Set(machine, parameterId("Pace"), 1.f);
    float before = 0, jump = 0;
    for (int i = 0; i < 60; ++i) {
        // At this point the blend from 0 to 1 is half done, at a height near 0.5. Going on from
        // there to 2 in twenty steps takes about 0.075 a step; starting over from the full Walk
        // pose would show as a jump of about 0.5.
        if (i == 10) Set(machine, parameterId("Fall"), true);
        application.step(0.01);
        jump = std::max(jump, std::abs(height() - before));
        before = height();
    }
    EXPECT_EQ(height(), 2);
    EXPECT_LT(jump, 0.17f);
}

TEST_F(AnimatorTest, APushedFigureGivesWayAndComesBackWhileItsObjectStands) {
    auto joint = [&] { return vec3(animator->joints()[0][3]); };
    const auto before = joint();
    // The push gives a direction only: its upward part is dropped and its length does not matter,
    // so the joint moves by way, 0.5, and not by 3.
    Sway::Give(animator->object(), {3, 5, 0}, {.way = 0.5f, .lean = 0, .reach = 0.1f, .hold = 0.2f, .back = 0.3f});
    application.step(0.2);
    EXPECT_NEAR(joint().x, before.x + 0.5f, 1e-3f);
    EXPECT_EQ(joint().y, before.y);
    EXPECT_EQ(animator->transform().position(), vec3(0));
    // 0.7 s have now passed, more than reach, hold and back together (0.6 s), so the joint must be
    // back exactly.
    application.step(0.5);
    EXPECT_EQ(joint(), before);
}

TEST_F(AnimatorTest, AClipIsBlendedOverTheStateMachineWhichRunsOn) {
    auto& graph = animator->createGraph("Test");
    auto& mixer = graph.create<MixerPlayable>(2);
    auto& machine = graph.create<MachinePlayable>(Asset<StateMachine>(&library().asset<StateMachine>("Machine")));
    auto& clip = AsPlayable(*animator->skeleton().clip("Blow"), graph);
    mixer.Connect(0, machine, 1);
    mixer.Connect(1, clip);
    animator->setSource(mixer);
    Set(machine, parameterId("Go"), true);
    Set(machine, parameterId("Pace"), 1.6f);
    run(0.3f);
    // The exact 1 also shows that the second input, connected without a weight, adds nothing yet.
    EXPECT_EQ(height(), 1);

    // The mixer has inputs 0 and 1, so a blend to input 2 has nothing to do and is finished at
    // once.
    auto none = Blend(&mixer, 0, 2, 1);
    EXPECT_TRUE(none.IsFinished());
    auto blend = Blend(&mixer, 0, 1, 0.2f);
    run(0.1f);
    EXPECT_NEAR(height(), 1.5f, 0.06f);
    run(0.13f);
    EXPECT_TRUE(blend.IsFinished());
    EXPECT_TRUE(IsPlaying(mixer, 1));
    heard().clear();
    // Blow's hit lies at 0.5 s and is heard between 0.23 s and 0.83 s after the blend began. So
    // its clock did not run during the 0.3 s before the blend.
    run(0.6f);
    EXPECT_EQ(heard(), "hit ");    // and no steps, though it walks on below
    EXPECT_EQ(height(), 2);

    auto done = Done(&clip, 0.1f);
    run(0.3f);
    EXPECT_TRUE(done.IsFinished());
    EXPECT_TRUE(clip.done);

    auto token = std::make_shared<bool>(false);
    auto back = Blend(&mixer, 1, 0, 1, token);
    run(0.5f);
    *token = true;
    // The token stops the blend where it stands. Without it the weight would have gone on to about
    // 0.62.
    run(0.12f);
    EXPECT_TRUE(back.IsFinished());
    EXPECT_NEAR(mixer.inputs[0].weight, 0.5f, 0.02f);

    Ref<Playable> gone = &clip;
    // The clip is still connected to the mixer when it is destroyed. The reference empties, and
    // the steps below have to cope with an input that is gone.
    graph.destroy(clip);
    EXPECT_FALSE(gone);
    run(0.1f);
}

}
