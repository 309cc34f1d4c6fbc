/*
 * Steps timelines, splines and path tweens in tenths of a second and checks positions at chosen
 * times. The timeline test drives a camera and calls operations on a component of the director's
 * object; the path tests check how places, points and handles become waypoints.
 */
#include "engine/motion/Timeline.h"
#include "engine/motion/Spline.h"

#include <gtest/gtest.h>

namespace tindlewick {

class Stagehand : public Component {
public:
    std::string done;
    void Bow() { done += "bow "; }
    // Stops the director from inside one of its own signals, so the director has to bear being
    // stopped in the middle of a step.
    void Curtain() {
        done += "curtain ";
        find<TimelineDirector>()->Stop();
    }
    OPERATIONS(Bow, Curtain)
};
COMPONENT(Stagehand, Component)

struct TimelineTest : testing::Test {
    Application application;
    void run(float seconds) {
        for (int i = 0; i < int(std::lround(seconds * 10)); ++i) application.step(0.1);
    }
};

TEST_F(TimelineTest, PlaysItsTracksAndSignalsOnce) {
    library().setSource(
        std::make_shared<TextSource>(std::vector<std::pair<std::string, std::string>>{{"Show.yaml", R"(!Timeline
duration: 2
signals: [{at: 0, call: Bow}, {at: 1.5, call: Curtain}]
tracks:
- object: Camera
  keys: [{at: 0, position: 0 0 0}, {at: 1, position: 4 0 0}]
)"}}));
    auto* stage = newObject("Stage");
    auto* camera = newObject("Camera", stage);
    auto& hand = stage->add<Stagehand>();
    auto& director = stage->add<TimelineDirector>();
    director.timeline = &library().asset<Timeline>("Show");
    int stopped = 0;
    director.OnStopped.add(stage, [&] { ++stopped; });
    director.Play();
    run(0.5f);
    EXPECT_EQ(hand.done, "bow ");
    // Half way between the keys at 0 s and 1 s, so half of 4.
    EXPECT_NEAR(camera->transform().position().x, 2, 0.01f);
    run(2);
    EXPECT_EQ(hand.done, "bow curtain ");
    // The signal at 1.5 s stopped it, and running on past the duration of 2 s must not report a
    // second stop.
    EXPECT_EQ(stopped, 1);
    EXPECT_FALSE(director.isPlaying());
    director.Rewind();
    // Rewinding puts the camera back at once, with no step in between.
    EXPECT_EQ(camera->transform().position().x, 0);
}

TEST_F(TimelineTest, APathFollowsItsPlacesThereAndBack) {
    auto* object = newObject("Path");
    auto& spline = object->add<Spline>();
    auto& path = object->add<AnimationPath>();
    std::vector<Ref<SceneObject>> places;
    for (int i = 0; i < 3; ++i) {
        places.push_back(newObject("Place"));
        places.back()->transform().setPosition({i * 2, 0, 0});
    }
    path.OnLocationsChanged(places);
    EXPECT_NEAR(spline.length(), 4, 1e-3f);
    EXPECT_NEAR(spline.at(0.5f).x, 2, 1e-3f);
    spline.setPoints(std::vector<SplinePoint>{{{0, 0, 0}, {0, 0, 0}, {0, 0, 1}}, {{2, 0, 0}, {2, 0, 1}, {2, 0, 0}}});

    auto* boat = newObject("Boat");
    // A waypoint holds its end, then the handle leaving the start, then the handle arriving at the
    // end. Half way along the curve x is (3 * 2 + 2) / 8 = 1 and z is (3 * 1 + 3 * 1) / 8 = 0.75.
    tweenPath(boat->transform(), {{{2, 0, 0}, {0, 0, 1}, {2, 0, 1}}}, 1).ease(Ease::Linear);
    run(0.5f);
    EXPECT_NEAR(boat->transform().position().x, 1, 1e-3f);
    EXPECT_NEAR(boat->transform().position().z, 0.75f, 1e-3f);
    run(0.5f);
    EXPECT_EQ(boat->transform().position(), vec3(2, 0, 0));
}

TEST_F(TimelineTest, PointsKeepTheirHandlesWhenTheirPlacesMove) {
    library().setSource(std::make_shared<TextSource>(
        std::vector<std::pair<std::string, std::string>>{{"Way.yaml", R"(!Spline+AnimationPath
points: [{out: 0 0 1}, {position: 2 0 0, in: 2 0 1, out: 2 0 -1}, {position: 9 0 0}]
locations: [A, B]
A: !Spline {points: []}
B: !Spline {position: 4 0 0, points: []}
)"}}));
    auto* way = Instantiate(library().get("Way"));
    // The locations take effect while the application runs: the second point moves from 2 to 4 and
    // its handles move along by the same 2.
    run(0.1f);
    auto& path = *way->find<AnimationPath>();
    using Direction = AnimationPath::Direction;
    ASSERT_EQ(path.waypoints(Direction::Forward).size(), 1u);    // the third point has no place
    auto there = path.waypoints(Direction::Forward)[0], back = path.waypoints(Direction::Backward)[0];
    EXPECT_EQ(there.point, vec3(4, 0, 0));
    EXPECT_EQ(there.in, vec3(0, 0, 1));
    EXPECT_EQ(there.out, vec3(4, 0, 1));
    // The way back uses the same two handles in swapped order, so both directions follow one
    // curve.
    EXPECT_EQ(back.point, vec3(0, 0, 0));
    EXPECT_EQ(back.in, vec3(4, 0, 1));
    EXPECT_EQ(back.out, vec3(0, 0, 1));
    EXPECT_EQ(path.GetPath(Direction::Forward).controls.size(), 3u);
}

}
