/*
 * Checks the arithmetic of places in the scene: turns from angles, keeping or dropping the world
 * place when the parent changes, helpers that set whole places, listing of descendants, and the
 * single instance of a Singelton. Most expectations compare points or turned axes within a small
 * distance, since the values pass through rotations and rounding.
 */
#include "engine/scene/Placing.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Singelton.h"

#include <gtest/gtest.h>

namespace tindlewick {

struct TransformTest : testing::Test {
    Application application;
    static void near(vec3 a, vec3 b) { EXPECT_LT(glm::distance(a, b), 1e-4f) << a.x << " " << a.y << " " << a.z; }
};

TEST_F(TransformTest, TurnsAboutZThenXThenYAndLooksForward) {
    struct Case {
        vec3 degrees, forward, up;
    };
    // The fourth case shows the order: forward (0, 0, 1) turns about X to (0, -1, 0), where Y no
    // longer moves it, while up goes to (0, 0, 1) about X and then to (1, 0, 0) about Y.
    for (auto [degrees, forward, up] : std::initializer_list<Case>{
             {{0, 90, 0}, {1, 0, 0}, {0, 1, 0}},     // to the right
             {{90, 0, 0}, {0, -1, 0}, {0, 0, 1}},    // down
             {{0, 0, 90}, {0, 0, 1}, {-1, 0, 0}},
             {{90, 90, 0}, {0, -1, 0}, {1, 0, 0}},
             {{0, 90, 90}, {1, 0, 0}, {0, 0, 1}},
         }) {
        auto rotation = fromEuler(degrees);
        near(rotation * vec3(0, 0, 1), forward);
        near(rotation * vec3(0, 1, 0), up);
        // One rotation can have several sets of angles, above all at 90 degrees about X, so the
        // turned axes are compared and not the angles.
        auto again = fromEuler(toEuler(rotation));
        near(again * vec3(0, 0, 1), forward);
        near(again * vec3(0, 1, 0), up);
        near(lookRotation(forward, up) * vec3(0, 0, 1), forward);
        near(lookRotation(forward, up) * vec3(0, 1, 0), up);
    }
}

TEST_F(TransformTest, LookingAlongTheHintIsOneFixedTurn) {
    // These directions are parallel to the default up, from which no sideways axis can be derived.
    // The last one also has a length of 2 and must give the same as if normalized.
    for (vec3 forward : {vec3(0, 1, 0), vec3(0, -1, 0), vec3(0, 2, 0)})
        near(lookRotation(forward) * vec3(0, 0, 1), glm::normalize(forward));
    auto none = lookRotation(vec3(0));
    // The first argument of this constructor is w, so this is the rotation that turns nothing,
    // expected for a direction of zero length.
    EXPECT_EQ(none, quat(1, 0, 0, 0));
}

TEST_F(TransformTest, AChildKeepsItsPlaceInTheWorldWhenAskedTo) {
    auto* parent = newObject("Parent");
    auto* child = newObject("Child");
    parent->transform().setLocalPosition({1, 2, 3});
    parent->transform().setLocalEuler({0, 90, 0});
    parent->transform().setLocalScale(vec3(2));
    child->transform().setPosition({5, 0, 0});
    auto resting = TransformSnapshot::World(child->transform());

    // With the flag the world place is kept and the local one recalculated: under a parent of
    // scale 2, a world scale of 1 becomes 0.5.
    child->setParent(parent, true);
    near(child->transform().position(), {5, 0, 0});
    near(child->transform().forward(), {0, 0, 1});
    near(child->transform().scale(), vec3(1));
    // Without the flag the local values stay as they are, so the 0.5 survives both leaving and
    // returning.
    child->setParent(nullptr);
    child->setParent(parent);
    near(child->transform().localScale(), vec3(0.5f));
    parent->transform().setLocalPosition({});
    auto local = TransformSnapshot::Local(child->transform());
    // The parent has moved since the snapshot, so the local position has to change to bring the
    // child back to the same world place.
    resting.Apply(child->transform());
    near(child->transform().position(), {5, 0, 0});
    local.Apply(child->transform());
    EXPECT_EQ(child->transform().localPosition(), local.position);
}

TEST_F(TransformTest, WholePlacesAreSetAtOnce) {
    auto* parent = newObject("Parent");
    auto* child = newObject("Child", parent);
    auto &above = parent->transform(), &place = child->transform();
    above.setLocalScale(vec3(4));
    // A world scale of 2 below a parent of 4 needs a local 2 / 4 = 0.5.
    SetWorldScale(place, vec3(2));
    near(place.localScale(), vec3(0.5f));
    above.setPosition({1, 0, 0});
    above.setLocalEuler({0, 90, 0});
    // The offset is turned but not scaled: 2 forward becomes 2 along X, giving 1 + 2 = 3, where
    // the scale of 4 would have given 9.
    near(Offset(above, {0, 0, 2}), {3, 0, 0});
    auto* other = newObject("Other");
    Set(other->transform(), place);
    near(other->transform().forward(), {1, 0, 0});
    near(other->transform().localScale(), vec3(0.5f));
    // Clears the local values, so the child ends up with the place and scale of its parent.
    Reset(place);
    near(place.position(), {1, 0, 0});
    near(place.scale(), vec3(4));
}

TEST_F(TransformTest, FamiliesAreListedLevelByLevelAndDestroyed) {
    auto* a = newObject("A");
    auto *b = newObject("B", a), *c = newObject("C", a);
    newObject("D", b);
    newObject("E", c);
    std::string names;
    for (auto* one : GetChildren(*a, true)) names += one->name();
    // Both children come before any grandchild; going down branch by branch would give BDCE.
    EXPECT_EQ(names, "BCDE");
    EXPECT_EQ(GetChildren(*a).size(), 2u);
    Ref<SceneObject> grandchild = b->children()[0];
    Clear(*a);
    application.step(0.01);
    EXPECT_TRUE(a->children().empty());
    EXPECT_FALSE(grandchild);
}

namespace {
class Sky : public Singelton<Sky> {};
COMPONENT(Sky, Component)
}

TEST_F(TransformTest, OfASingeltonTheFirstStays) {
    EXPECT_FALSE(Sky::Instance());
    auto& first = newObject("First")->add<Sky>();
    auto* second = newObject("Second");
    // The later component is removed during the next step, but the object carrying it stays.
    second->add<Sky>();
    application.step(0.01);
    EXPECT_EQ(Sky::Instance(), &first);
    EXPECT_FALSE(second->find<Sky>());
    Destroy(&first.object());
    application.step(0.01);
    EXPECT_FALSE(Sky::Instance());
    EXPECT_EQ(&second->add<Sky>(), Sky::Instance());
}

}
