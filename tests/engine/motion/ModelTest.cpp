/*
 * Loads real models from the asset folder and checks their skeleton, clips and sockets, then feeds
 * damaged files to the same library and checks what stands in for them. Log lines are collected so
 * that a test can see which file was complained about.
 */
#include "engine/motion/Model.h"

#include <gtest/gtest.h>

namespace tindlewick {

struct ModelTest : testing::Test {
    Application application;
    std::shared_ptr<ContentSource> assets = std::make_shared<FolderSource>(ASSETS_FOLDER);
    std::vector<std::string> log;
    void SetUp() override {
        library().setSource(assets);
        application.log().setSink([this](const LogLine& line) { log.push_back(line.text); });
    }
};

TEST_F(ModelTest, AFigureStandsInLeftHandedSpaceWithSkeletonClipsAndSockets) {
    auto& archer = library().asset<Model>("Models/archer");
    auto& skeleton = *archer.skeleton;
    EXPECT_EQ(skeleton.joints.size(), 23u);
    EXPECT_EQ(archer.parts.size(), 8u);
    EXPECT_TRUE(archer.isFigure);
    auto left = skeleton.joint("hand.L"), right = skeleton.joint("hand.R");
    // Unbind leads from the model into the joint's space, so the last column of its inverse is
    // where the joint stands in the model.
    auto x = [&](int joint) { return glm::inverse(skeleton.joints[std::size_t(joint)].unbind)[3].x; };
    EXPECT_LT(x(left), 0);    // it looks along +z, so its left hand is at -x
    EXPECT_GT(x(right), 0);
    EXPECT_EQ(archer.spot("tool.R")->joint, right);

    auto& shot = library().asset<AnimationClip>("Models/archer/Attack.Shot");
    EXPECT_EQ(&shot, skeleton.clip("Attack.Shot"));
    EXPECT_FLOAT_EQ(shot.length, 1.6f);
    EXPECT_FALSE(shot.loop);
    EXPECT_TRUE(std::ranges::is_sorted(shot.moments, {}, &AnimationClip::Moment::seconds));
    // Asking again gives the same object, not a second copy.
    EXPECT_EQ(&archer, &library().asset<Model>("Models/archer"));
}

TEST_F(ModelTest, ADamagedFileIsNamedAndABoxStandsInItsPlace) {
    auto good = *assets->read("Models/sword.glb");
    auto shorter = good.substr(0, good.size() / 2), scrambled = good;
    // The start of the file is left alone, so the damage lies behind the file header and is met
    // later in reading.
    for (std::size_t i = 60; i < 400; i += 7) scrambled[i] = '9';
    library().setSource(std::make_shared<TextSource>(std::vector<std::pair<std::string, std::string>>{
        {"Short.glb", shorter}, {"Scrambled.glb", scrambled}, {"Empty.glb", ""}}));
    for (std::string name : {"Short", "Scrambled", "Empty", "Missing"}) {
        log.clear();
        auto& model = library().asset<Model>(name);
        // A box has six faces with four corners each, hence 24.
        EXPECT_EQ(model.vertices.size(), 24u) << name;
        // Stops the test here on failure, because the next line reads the first entry.
        ASSERT_EQ(log.size(), 1u) << name;
        EXPECT_NE(log[0].find(name + ".glb"), std::string::npos) << log[0];
    }
}

}
