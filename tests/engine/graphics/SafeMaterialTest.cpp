/*
 * Covers typed access to material properties and keywords, and an orbiting camera loaded from a
 * scene text. The fixture's small shader declares the properties and the keyword that the views
 * look up, and the tests compare what a view reports with what the material itself holds.
 */
#include "engine/graphics/SafeMaterial.h"
#include "engine/graphics/OrbitalCamera.h"

#include <gtest/gtest.h>

namespace tindlewick {

ENUM(GlowAxis, std::int32_t, None = 0, Up, Side)

struct Glowing : SafeMaterial {
    explicit Glowing(Material* material) : SafeMaterial(material, {"_Glow"}) {}
};
struct GlowProps {
    // This default is what a property block without a renderer returns from props().
    float glow = 0;
    static GlowProps read(const Material& material) { return {material.getFloat("_Glow")}; }
    void write(Material& material) const { material.setFloat("_Glow", glow); }
};

struct SafeMaterialTest : testing::Test {
    // Declared first, so it is built before the shader and material and destroyed after them.
    Application application;
    Pin<Shader> shader =
        Create<Shader>("Test", "#pragma float _Glow 0.5\n#pragma float _Size 2\n#pragma keyword _AXIS_UP\n");
    Pin<Material> material = Create<Material>(*shader);
};

TEST_F(SafeMaterialTest, AViewIsValidWhenTheMaterialHasAllItNeeds) {
    EXPECT_TRUE(Glowing(material.get()).Valid());
    EXPECT_FALSE(Glowing(nullptr).Valid());
    EXPECT_FALSE(Glowing(Create<Material>(*Create<Shader>("Plain", "")).get()).Valid());
}

TEST_F(SafeMaterialTest, ARendererHasValuesForItselfAndKeepsTheOthers) {
    SafeMaterialPropertyBlock<GlowProps> none;
    // Without a renderer there is nowhere to write, so the 3 is dropped without an error.
    none.setProps({3});
    EXPECT_EQ(none.props().glow, 0);

    auto& renderer = newObject("Piece")->add<MeshRenderer>();
    renderer.setMaterial(material.get());
    renderer.material().setFloat("_Size", 7);
    SafeMaterialPropertyBlock<GlowProps> block(&renderer, {"_Glow"});
    EXPECT_TRUE(block.Valid());
    EXPECT_EQ(block.props().glow, 0.5f);
    // Goes to the renderer's own copy of the material: the _Size of 7 set there before stays, and
    // the shared material keeps its 0.5.
    block.setProps({1});
    EXPECT_EQ(block.props().glow, 1);
    EXPECT_EQ(renderer.material().getFloat("_Size"), 7);
    EXPECT_EQ(material->getFloat("_Glow"), 0.5f);
}

TEST_F(SafeMaterialTest, KeywordsAreNamedAfterTheirValues) {
    // The keyword is the prefix, an underscore and the value's name in capitals: Up gives
    // _AXIS_UP. Values listed in the braces have no keyword, so enabling None below changes
    // nothing.
    SafeMaterialKeyword<GlowAxis> axis("_AXIS", {GlowAxis::None});
    EXPECT_EQ(axis.Values(), (std::vector{GlowAxis::Up, GlowAxis::Side}));
    axis.Enable(GlowAxis::Up, *material);
    axis.Enable(GlowAxis::None, *material);
    EXPECT_TRUE(material->isKeywordEnabled("_AXIS_UP"));
    EXPECT_TRUE(axis.IsEnabled(GlowAxis::Up, *material));
    EXPECT_FALSE(axis.IsEnabled(GlowAxis::None, *material));
    axis.Disable(GlowAxis::Up, *material);
    EXPECT_FALSE(axis.IsEnabled(GlowAxis::Up, *material));
}

TEST_F(SafeMaterialTest, AnOrbitGoesRoundItsTarget) {
    library().setSource(
        std::make_shared<TextSource>(std::vector<std::pair<std::string, std::string>>{{"Orbit.yaml", R"(!Tag
store: none
Camera: !FreeLook+OrbitalCamera {speed: 90, orbitAtStart: true, radius: 2, height: 0, target: Well}
Well: !Tag {store: none, position: 1 0 0}
)"}}));
    auto& camera = Instantiate(library().get("Orbit"))->child("Camera")->transform();
    // Ten steps make one second. With radius 2 and height 0 around a target at x = 1, the camera
    // must then be at x = 3 and look back along negative x. The target is found although the text
    // defines it after the camera.
    for (int i = 0; i < 10; ++i) application.step(0.1);
    EXPECT_LT(glm::distance(camera.position(), {3, 0, 0}), 1e-3f);
    EXPECT_LT(glm::distance(camera.forward(), {-1, 0, 0}), 1e-3f);
}

}
