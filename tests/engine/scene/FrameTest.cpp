/*
 * Pins down the order in which a frame calls components, subsystems, flows and passes, and what
 * happens to those that are made, switched off or destroyed in the middle of it. Workers and
 * services write each call they get into one shared list of texts. A test clears the list, runs
 * one or more frames and compares it with what it expects. Errors go to a separate list through
 * the log, so a test can also show that nothing failed or that a failure stopped nobody else.
 */
#include "engine/scene/Library.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Subsystem.h"

#include <gtest/gtest.h>

namespace tindlewick {
namespace {

using Texts = std::vector<std::string>;
// Shared by all classes here, since components and subsystems don't know the fixture. It outlives
// each test, so the fixture's constructor empties it.
Texts told;
void tell(std::string_view what) { told.emplace_back(what); }

// The names that begin with "after" belong to moments at which the engine first does its own
// calls; a pass added there runs once those are done.
constexpr std::pair<Moment, const char*> moments[] = {
    {Moment::Input, "input"},
    {Moment::Start, "after starts"},
    {Moment::Physics, "physics"},
    {Moment::Contacts, "contacts"},
    {Moment::FixedUpdate, "after fixed updates"},
    {Moment::Subsystems, "after subsystems"},
    {Moment::Update, "after updates"},
    {Moment::Pointer, "pointer"},
    {Moment::Tweens, "tweens"},
    {Moment::Animation, "animation"},
    {Moment::Particles, "particles"},
    {Moment::LateUpdate, "after late updates"},
    {Moment::Cameras, "cameras"},
    {Moment::Facing, "facing"},
    {Moment::Layout, "layout"},
    {Moment::Drawing, "drawing"},
    {Moment::Destruction, "after destruction"},
};

}

class Worker : public Component {
public:
    std::string name = "worker";
    // How many more workers are to be made in a row: each start makes one with a count lower by
    // one, until 0 ends it.
    int makes = 0;
    // If set, this one is switched on from within Destroyed, the worst time to wake somebody up.
    Ref<Worker> wakesAtItsEnd;
    FIELDS(name)
    Task<> Joins() {
        // Ties the flow to this component. The promise after it is never settled, so the flow can
        // end only with its worker, and whoever awaits it then gets Ended.
        co_await scope.join();
        co_await Promise<>();
    }

private:
    // Hides the free function of the same name, which is why that one is called by its full name.
    // The name is read at each call, so a worker renamed after its creation appears under both
    // names.
    void tell(std::string_view what) { tindlewick::tell(name + " " + std::string(what)); }
    void Created() override { tell("created"); }
    void Enabled() override { tell("enabled"); }
    Task<> Start() override {
        tell("started");
        if (makes) newObject("Made")->add<Worker>().makes = makes - 1;
        co_return;
    }
    void FixedUpdate() override { tell("fixed update"); }
    void Update() override { tell("update"); }
    void LateUpdate() override { tell("late update"); }
    void Disabled() override { tell("disabled"); }
    void Destroyed() override {
        tell("destroyed");
        if (wakesAtItsEnd) wakesAtItsEnd->setEnabled(true);
    }
};
COMPONENT(Worker, Component)

class Service : public ScriptableObjectSubsystem {
    void Setup() override { tell("service setup"); }
    void Start() override { tell("service start"); }
    void FixedUpdate() override { tell("service fixed update"); }
    void Update() override { tell("service update"); }
    void LateUpdate() override { tell("service late update"); }
    void OnApplicationStateChanged(bool paused) override { tell(paused ? "service paused" : "service resumed"); }
    void OnApplicationLowMemory() override { tell("service low memory"); }
    void Dispose() override { tell("service disposed"); }
};
DATA_ASSET(Service, ScriptableObjectSubsystem)
class BadService : public ScriptableObjectSubsystem {
    // Fails both at its setup and at each update, to show that others in the same context go on.
    void Setup() override { throw std::runtime_error("bad service"); }
    void Update() override { throw std::runtime_error("bad update"); }
};
DATA_ASSET(BadService, ScriptableObjectSubsystem)
class Settings : public InitializableScriptableObject {
    void Setup() override { tell("settings setup"); }
    void Dispose() override { tell("settings disposed"); }
};
DATA_ASSET(Settings, InitializableScriptableObject)

struct FrameTest : testing::Test {
    std::vector<std::string> logged;    // outlives the application, which may still log at its end
    Application application;
    Scenes& scenes = application.get<Scenes>();
    // The list may still hold texts from the test before, so it is emptied before anything is
    // made.
    FrameTest() {
        told.clear();
        application.log().setSink([this](const LogLine& line) { logged.push_back(line.text); });
    }
    // Each frame lasts 0.02 seconds, as long as one fixed step.
    void step(int frames = 1) {
        while (frames--) application.step(0.02);
    }
    // Created and Enabled are told while the component is being added, so they still carry the
    // default name and not the one given here.
    Worker& worker(const char* name = "worker") {
        auto& made = newObject(name)->add<Worker>();
        made.name = name;
        return made;
    }
};

TEST_F(FrameTest, HasThisOrder) {
    library().setSource(std::make_shared<TextSource>(std::vector<std::pair<std::string, std::string>>{
        {"Context.yaml", "!ScriptableObjectSubsystemContext\nsubsystems: [Service]\nscriptableObjects: []\n"}}));
    Instantiate(library().get("Context"));
    auto& doomed = worker();
    // Gets creation and starts out of the way, so that the frame compared below holds just what
    // recurs, plus what is planned for it here.
    step();
    for (auto& [moment, name] : moments) application.addPass(moment, [name] { tell(name); });

    // Flows as static functions keep their parameters in their own frame. A lambda with captures
    // would have to outlive the flow that it started.
    struct Flows {
        static Task<> frame() {
            co_await WaitFor::Frames(1);
            tell("flow after a frame");
        }
        static Task<> fixedStep() {
            co_await WaitFor::Frames(1, WaitFor::Update::FixedUpdate);
            tell("flow after a fixed step");
        }
        static Task<> delay() {
            co_await Delay(0);
            tell("flow after a delay");
        }
        // Not a flow of the worker itself, so it survives the worker's end and gets the exception
        // where it waits.
        static Task<> outsider(Task<> joined) {
            try {
                co_await joined;
            } catch (const Ended&) { tell("flow that waited for an ended one"); }
        }
    };
    Flows::frame().forget();
    Flows::fixedStep().forget();
    Flows::delay().forget();
    Flows::outsider(doomed.Joins()).forget();
    post(application, [] { tell("posted work"); });
    // Only planned here. The worker still gets its three updates in the coming frame and is taken
    // down after the drawing.
    Destroy(&doomed.object());
    told.clear();
    step();
    // Components come before subsystems in fixed and late updates, but after them in the plain
    // update. The flow that waited for the worker goes on before the last pass of the frame.
    EXPECT_EQ(told, (Texts{
                        "posted work",
                        "input",
                        "after starts",
                        "physics",
                        "contacts",
                        "worker fixed update",
                        "service fixed update",
                        "after fixed updates",
                        "flow after a fixed step",
                        "service update",
                        "after subsystems",
                        "worker update",
                        "after updates",
                        "pointer",
                        "flow after a delay",
                        "tweens",
                        "flow after a frame",
                        "animation",
                        "particles",
                        "worker late update",
                        "service late update",
                        "after late updates",
                        "cameras",
                        "facing",
                        "layout",
                        "drawing",
                        "worker disabled",
                        "worker destroyed",
                        "flow that waited for an ended one",
                        "after destruction",
                    }));
}

// For each place of the frame: what a component still does there when it is made, switched off or destroyed at it.
// Whoever was switched on then would never hear that it is over, and lists would keep it for ever.
TEST_F(FrameTest, NothingWakesUpWhileItIsDestroyed) {
    auto& parent = *newObject("parent");
    auto &sleeper = worker("sleeper"), &waker = worker("waker");
    // Both are destroyed along with their parent, one after the other, and the one that goes may
    // switch on the one that is off.
    for (auto* one : {&sleeper, &waker}) one->object().setParent(&parent);
    sleeper.setEnabled(false);
    waker.wakesAtItsEnd = &sleeper;
    step();
    told.clear();
    Destroy(&parent);
    step();
    // Compares counts because the order of the two isn't what matters: if the sleeper was woken at
    // all, it must also have been switched off again. The list was cleared after the setup, so its
    // first enabling isn't counted.
    EXPECT_EQ(std::ranges::count(told, "sleeper enabled"), std::ranges::count(told, "sleeper disabled"));
    EXPECT_EQ(std::ranges::count(told, "sleeper destroyed"), 1);
}

TEST_F(FrameTest, WhatIsMadeOrEndsInAFrameTakesPartInTheRestOfIt) {
    const Texts all{"x fixed update", "x update", "x late update"};
    auto first = [&](std::size_t count) { return Texts(all.begin(), all.begin() + std::ptrdiff_t(count)); };
    // Work to be done at a moment of the next frame. The passes refer to this map and stay
    // registered for later rounds, where they find no work.
    std::map<Moment, std::function<void()>> planned;
    struct Case {
        Moment at;
        // True only for the moment before the starts; at all others a new worker waits for the
        // next frame.
        bool startsAtOnce;
        // How many of the three calls a worker has had when the moment comes, and so how many it
        // still gets if it is switched off there. At Tweens these are the fixed update and the
        // update, hence 2.
        std::size_t stepsBefore;
    };
    for (auto [at, startsAtOnce, stepsBefore] : std::initializer_list<Case>{
             {Moment::Input, true, 0},
             {Moment::Start, false, 0},
             {Moment::Physics, false, 0},
             {Moment::Contacts, false, 0},
             {Moment::FixedUpdate, false, 1},
             {Moment::Subsystems, false, 1},
             {Moment::Update, false, 2},
             {Moment::Pointer, false, 2},
             {Moment::Tweens, false, 2},
             {Moment::Animation, false, 2},
             {Moment::Particles, false, 2},
             {Moment::LateUpdate, false, 3},
             {Moment::Cameras, false, 3},
             {Moment::Facing, false, 3},
             {Moment::Layout, false, 3},
             {Moment::Drawing, false, 3},
         }) {
        SCOPED_TRACE(int(at));
        Ref<Worker> worker;
        application.addPass(at, [&planned, at = at] {
            // Taken out before it runs, so the work is done once even though the pass is called in
            // each frame.
            if (auto work = std::exchange(planned[at], nullptr)) work();
        });
        // Runs one frame with this work in it and returns what was told. Texts from between two
        // frames are dropped by the clearing at its start.
        auto frame = [&](std::function<void()> work) {
            told.clear();
            planned[at] = std::move(work);
            step();
            return told;
        };
        Texts begin{"worker created", "worker enabled"};
        auto made = frame([&] {
            // The local reference hides the fixture's method, hence this->. The worker gets its
            // short name only after it was created and enabled, so those two texts still say
            // "worker".
            worker = &this->worker();
            worker->name = "x";
        });
        if (startsAtOnce) {
            begin.push_back("x started");
            begin.insert(begin.end(), all.begin(), all.end());
        }
        EXPECT_EQ(made, begin);
        auto next = frame({});
        // A worker that has already started gets its three calls; the others have their start in
        // front of them.
        EXPECT_EQ(next.size(), startsAtOnce ? 3u : 4u);
        EXPECT_EQ(next.front(), startsAtOnce ? "x fixed update" : "x started");

        auto off = first(stepsBefore);
        off.push_back("x disabled");
        EXPECT_EQ(frame([&] { worker->setEnabled(false); }), off);
        EXPECT_EQ(frame({}), Texts{});
        // Happens between two frames, so its text "x enabled" is cleared and doesn't show up
        // below.
        worker->setEnabled(true);

        // Switching off works at once, but a destruction waits for the end of the frame. The
        // worker therefore gets all three calls, whatever the moment at which it was destroyed.
        auto destroyed = all;
        destroyed.insert(destroyed.end(), {"x disabled", "x destroyed"});
        EXPECT_EQ(frame([&] { Destroy(&worker->object()); }), destroyed);
        EXPECT_FALSE(worker);
        EXPECT_EQ(frame({}), Texts{});
    }
}

TEST_F(FrameTest, WhatAStartAddsStartsInTheSameFrame) {
    // 2, 1 and 0 make a chain of three workers, each made in the start of the one before. All of
    // them must start and be updated within one frame.
    worker().makes = 2;
    told.clear();
    step();
    EXPECT_EQ(std::ranges::count(told, "worker started"), 3);
    EXPECT_EQ(std::ranges::count(told, "worker update"), 3);
}

TEST_F(FrameTest, AnInactiveObjectWaitsForItsCreationAndKeepsItsFlows) {
    auto* object = newObject("Popup");
    // Switched off before the component is added, so even its creation is put off.
    object->setActive(false);
    auto& popup = object->add<Worker>();
    popup.name = "popup";
    step();
    EXPECT_EQ(told, Texts{});
    // Creation and enabling follow at once, before the next statement, but the start waits for a
    // frame. That leaves its maker time to set it up.
    object->setActive(true);
    tell("its maker sets it up");
    step();
    EXPECT_EQ(told, (Texts{"popup created", "popup enabled", "its maker sets it up", "popup started",
                           "popup fixed update", "popup update", "popup late update"}));
    auto flow = popup.Joins();
    told.clear();
    object->setActive(false);
    step();
    object->setActive(true);
    EXPECT_EQ(told, (Texts{"popup disabled", "popup enabled"}));
    // Switching an object off ends none of its flows; a destruction does.
    EXPECT_FALSE(flow.IsFinished());
}

TEST_F(FrameTest, FixedStepsAreAtMostFiveAndPausingStopsTheGamesTime) {
    worker();
    step();
    auto fixed = application.fixedFrame();
    // Three seconds would hold 150 fixed steps, but a frame does five at most. The rest is dropped
    // and not made up for later, as the short frame after it shows.
    application.step(3);
    EXPECT_EQ(application.fixedFrame(), fixed + 5);
    application.step(0.001);
    EXPECT_EQ(application.fixedFrame(), fixed + 5);

    auto time = application.time();
    // The 100 are milliseconds of game time. The 20 paused frames don't count, so after 4 more it
    // stands at 0.08 seconds and after 6 at 0.12.
    auto delay = Delay(100);
    application.setPaused(true);
    told.clear();
    step(20);
    EXPECT_EQ(told, Texts{});
    EXPECT_EQ(application.time(), time);
    application.setPaused(false);
    step(4);
    EXPECT_FALSE(delay.IsFinished());
    step(2);
    EXPECT_TRUE(delay.IsFinished());
}

TEST_F(FrameTest, ADestructionMayBePlannedAndTakesTheChildren) {
    auto& parent = worker("parent");
    auto* child = newObject("child", &parent.object());
    Ref<SceneObject> ref = child;
    // Planned for 0.1 seconds: both are still there after 3 frames, or 0.06 seconds, and gone
    // after 6.
    Destroy(&parent.object(), 0.1f);
    Destroy(child, 5);    // long gone by then
    step(3);
    EXPECT_TRUE(ref);
    step(3);
    EXPECT_FALSE(ref);
    auto& lonely = worker("lonely");
    // A reference to a component takes away just that component and leaves its object in the
    // scene.
    Destroy(Ref<Component>(&lonely));
    step();
    EXPECT_TRUE(scenes.active().root("lonely"));
    EXPECT_FALSE(scenes.active().root("lonely")->find<Worker>());
    // Six seconds, so the child's own destruction planned for 5 comes due too. It finds nothing
    // left to destroy and must do so without a word in the log.
    step(300);
    EXPECT_EQ(logged, Texts{});
}

TEST_F(FrameTest, AContextDrivesItsSubsystemsAndNoneStopsTheOthers) {
    library().setSource(std::make_shared<TextSource>(std::vector<std::pair<std::string, std::string>>{
        {"Context.yaml",
         "!ScriptableObjectSubsystemContext\nsubsystems: [BadService, Service]\nscriptableObjects: [Settings]\n"}}));
    // The failing subsystem stands first in the list, so the one behind it would suffer if an
    // error weren't caught for each of them alone.
    auto* context = Instantiate(library().get("Context"));
    step();
    application.setPaused(true);
    application.setPaused(false);
    application.reportLowMemory();
    // The context still takes part in the whole next frame. Then its subsystems are disposed of
    // before its other objects, and the second report of low memory reaches nobody.
    Destroy(context);
    step();
    application.reportLowMemory();
    EXPECT_EQ(told, (Texts{"service setup", "settings setup", "service start", "service fixed update", "service update",
                           "service late update", "service paused", "service resumed", "service low memory",
                           "service fixed update", "service update", "service late update", "service disposed",
                           "settings disposed"}));
    // The failed setup gives two lines. It doesn't take the subsystem out, so its update fails
    // once in each of the two frames.
    EXPECT_EQ(logged, (Texts{"Error in subsystem #0", "bad service", "bad update", "bad update"}));
}

}
