/*
 * Checks rays, falling bodies, triggers, collision events and walking agents by running the
 * application in steps of a fiftieth of a second. Each test places boxes, lets time pass and
 * compares positions or a line of text. That text is gathered by listeners which add a mark and
 * the other object's name at each contact. It therefore shows both which events came and in which
 * order.
 */
#include "engine/physics/Collider.h"
#include "engine/physics/NavAgent.h"

#include <gtest/gtest.h>

namespace tindlewick {

struct PhysicsTest : testing::Test {
    Application application;
    std::string told;

    // Without a body the box stays where it is put. One that moves starts without gravity, so it
    // keeps its place until a test gives it a velocity, gravity or a moving parent.
    Collider& box(std::string name, vec3 place, bool moves = false, SceneObject* parent = nullptr) {
        auto* object = newObject(std::move(name), parent);
        object->transform().setPosition(place);
        if (moves) object->add<Body>().setGravity(false);
        return object->add<Collider>();
    }
    // "+" and "-" stand for a collision that begins or ends, "in" and "out" for a trigger, each
    // followed by the other object's name.
    void hear(Collider& collider) {
        collider.OnCollisionEnter.add(&collider,
                                      [&](Contact contact) { told += "+" + contact.object()->name() + " "; });
        collider.OnCollisionExit.add(&collider, [&](Contact contact) { told += "-" + contact.object()->name() + " "; });
        collider.OnTriggerEnter.add(&collider,
                                    [&](Contact contact) { told += "in " + contact.object()->name() + " "; });
        collider.OnTriggerExit.add(&collider,
                                   [&](Contact contact) { told += "out " + contact.object()->name() + " "; });
    }
    void run(float seconds) {
        // Rounding matters as a float product may fall just below a whole number, and cutting it
        // off would lose a step. 0.02 gives 1 step, 0.5 gives 25.
        for (int i = 0; i < int(std::lround(seconds * 50)); ++i) application.step(0.02);
    }
};

TEST_F(PhysicsTest, ARayMeetsTheNearestColliderOfItsLayers) {
    auto &near = box("Near", {0, 0, 2}), &far = box("Far", {0, 0, 5});
    near.object().layer = 3;
    EXPECT_EQ(Raycast({0, 0, 0}, {0, 0, 2}, 10)->object()->name(), "Near");
    // The mask has only the bit of layer 0, so the ray passes through Near in layer 3. Far's
    // centre is at 5 and its half side is 0.5, hence the distance of 4.5, which a ray of length 4
    // doesn't reach.
    auto hit = Raycast({0, 0, 0}, {0, 0, 1}, 10, 1 << 0);
    EXPECT_EQ(hit->collider, &far);
    EXPECT_NEAR(hit->distance, 4.5f, 1e-3f);
    EXPECT_FALSE(Raycast({0, 0, 0}, {0, 0, 1}, 4, 1 << 0));
    far.transform().setPosition({3, 0, 5});    // seen at once, without a step
    EXPECT_FALSE(Raycast({0, 0, 0}, {0, 0, 1}, 10, 1 << 0));
    near.setEnabled(false);
    EXPECT_FALSE(Raycast({0, 0, 0}, {0, 0, 1}, 10));
}

TEST_F(PhysicsTest, ABodyFallsOnTheGround) {
    auto& ground = box("Ground", {0, -0.5f, 0});
    auto& crate = box("Crate", {0, 2, 0}, true);
    crate.find<Body>()->setGravity(true);
    hear(ground);
    run(2);
    EXPECT_EQ(told, "+Crate ");
    // The ground's centre is at -0.5, so its top is at 0 and the crate comes to rest with its
    // centre half a side above. One "+" and no "-" show that it didn't bounce off.
    EXPECT_NEAR(crate.transform().position().y, 0.5f, 0.03f);
    crate.find<Body>()->setKinematic(true);
    crate.transform().setPosition({0, 3, 0});
    run(0.5f);
    EXPECT_EQ(crate.transform().position().y, 3);
}

TEST_F(PhysicsTest, ABladeInAMovingHandTouchesWhatItSweeps) {
    auto* hand = newObject("Hand");
    auto &blade = box("Blade", {0, 0, 0}, true, hand), &pawn = box("Pawn", {3, 0, 0});
    blade.setTrigger(true);
    hear(blade);
    auto sweep = [&] {
        // 51 steps of 0.12 carry the hand from 0 to 6, right past the pawn at 3.
        for (int i = 0; i <= 50; ++i) {
            hand->transform().setPosition({float(i) * 0.12f, 0, 0});
            application.step(0.02);
        }
    };
    sweep();
    EXPECT_EQ(told, "in Pawn out Pawn ");
    // The blade has a body of its own, yet it must follow its parent and not drift away from it.
    EXPECT_NEAR(blade.transform().localPosition().x, 0, 1e-4f);
    told.clear();
    IgnoreCollision(blade.object(), pawn.object());
    sweep();
    EXPECT_EQ(told, "");
}

TEST_F(PhysicsTest, NobodyIsToldOfAColliderThatTheFirstHearerSwitchedOff) {
    auto &shield = box("Shield", {0, 0, 0}), &arrow = box("Arrow", {0, 0, -2}, true);
    hear(arrow);
    shield.OnCollisionEnter.add(&shield, [&](Contact) { shield.setEnabled(false); });
    // Both sides switch the shield off, so it doesn't matter which is told first. The arrow's
    // listener hears of the shield once or not at all, and no end of the contact is reported.
    arrow.OnCollisionEnter.add(&arrow, [&](Contact) { shield.setEnabled(false); });
    arrow.find<Body>()->setVelocity({0, 0, 5});
    run(1);
    EXPECT_LE(std::ranges::count(told, '+'), 1);
    EXPECT_EQ(told.find('-'), told.npos);
}

TEST_F(PhysicsTest, AnAgentGoesWhereItIsSentAndStopsThere) {
    auto& agent = newObject("Agent")->add<NavAgent>();
    agent.stoppingDistance = 0.1f;
    agent.setDestination({0, 1, 3});
    EXPECT_TRUE(agent.pathPending());
    run(0.02f);
    EXPECT_FALSE(agent.pathPending());
    // Only the way along z counts here; with the height of 1 it would be about 3.16.
    EXPECT_NEAR(agent.remainingDistance(), 3, 0.01f);
    run(1);
    EXPECT_NEAR(glm::length(agent.velocity()), 1.6f, 1e-3f);
    agent.Stop();
    run(1);
    EXPECT_EQ(agent.velocity(), vec3(0));
    agent.setDestination({0, 1, 3});
    // A new destination sets a stopped agent going again. At 1.6 a second, three seconds are
    // enough for what is left of the way.
    run(3);
    EXPECT_EQ(agent.velocity(), vec3(0));
    EXPECT_LE(agent.remainingDistance(), 0.1f);
    EXPECT_NEAR(agent.transform().position().y, 1, 0.05f);

    // From here on the agent walks only in nextPosition, and the object stays exactly where it
    // stood.
    agent.updatePosition = false;
    auto stood = agent.transform().position();
    agent.setDestination({0, 0, 0});
    run(0.5f);
    EXPECT_EQ(agent.transform().position(), stood);
    EXPECT_LT(agent.nextPosition().z, stood.z - 0.3f);
}

}
