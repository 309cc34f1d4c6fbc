/*
 * Tests the drawn world from the draw lists up to finished pictures: batching, layers, material
 * copies, shader and texture errors, cameras, particles and merged meshes. The fixture sets up an
 * application with the real assets, and its helpers place models and a camera. Some tests inspect
 * the list that World makes for a view, which needs no device; others install a Device and look at
 * its pixels or costs. Log lines are collected so that error messages can be checked too.
 */
#include "engine/base/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Device.h"
#include "engine/graphics/Meshes.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Showing.h"
#include "engine/graphics/VirtualCamera.h"

#include <gtest/gtest.h>

namespace tindlewick {

struct WorldTest : testing::Test {
    Application application;
    std::vector<std::string> log;
    void SetUp() override {
        application.log().setSink([this](const LogLine& line) { log.push_back(line.text); });
        useFiles({});
        // The same size as the devices that some tests create, so that screen and picture agree.
        application.get<Screen>().size = {400, 180};
    }
    // The given texts are combined with the assets folder, so a test can add a file and still load
    // the real models and shaders. A new call replaces the source, and files from an earlier call
    // are gone.
    void useFiles(std::vector<std::pair<std::string, std::string>> files) {
        library().setSource(std::make_shared<TextSource>(files, std::make_shared<FolderSource>(ASSETS_FOLDER)));
    }
    // The name serves twice: for the object and for the model below Models/Board/.
    MeshRenderer& piece(const char* name, vec3 at) {
        auto* object = newObject(name);
        object->transform().setPosition(at);
        auto& renderer = object->add<MeshRenderer>();
        renderer.setModel(&library().asset<Model>(std::string("Models/Board/") + name));
        return renderer;
    }
    Camera& camera(vec3 from = {6, 5, 0}, vec3 towards = vec3(0)) {
        auto* object = newObject("Camera");
        object->transform().setPosition(from);
        object->transform().setRotation(lookRotation(towards - from));
        return object->add<Camera>();
    }
    // Asks World for the list as this camera sees it. Call it again after changing the scene, as
    // the tests do, rather than keeping the reference.
    const graphics::DrawList& list(const Camera& camera) {
        return application.get<World>().list(
            {.sight = camera.view(), .eye = camera.transform().position(), .forward = camera.transform().forward()});
    }
    void frames(int count) {
        // At 0.02 seconds a frame, 50 frames make one second; the counts in the blend and particle
        // tests rest on this.
        for (int i = 0; i < count; ++i) application.step(0.02);
    }
};

TEST_F(WorldTest, OneDrawCallShowsAllOfAKindWhateverTheirMaterialsSay) {
    for (int i = 0; i < 10; ++i)
        piece("barrel", {0, 0, float(i) * 0.3f - 1.5f}).material().setColor("_Tint", {float(i) / 10, 0, 0, 1});
    piece("crates", {0, 0, 0});
    auto& hidden = piece("barrel", {0, 0, 300});
    auto& seen = camera();
    seen.setAngle(40);
    // One entry for barrels and one for crates: ten different tints don't split the batch.
    EXPECT_EQ(list(seen).solids.size(), 2u);
    // Ten barrels and the crates are 11, doubled for the shadows. The barrel at z = 300 is out of
    // sight and adds nothing until it is moved closer, which makes 24.
    EXPECT_EQ(list(seen).instances.size(), 22u);    // each once more for its shadow

    hidden.transform().setPosition({0, 0, 1});
    EXPECT_EQ(list(seen).instances.size(), 24u);
    hidden.object().layer = 3;
    hidden.transform().setPosition({0, 0, 1.1f});
    // Layer 3 is the bit 1 << 3 = 8, so ~8u shows all layers but that one and the count falls back
    // to 22.
    auto view = graphics::View{.sight = seen.view(), .eye = seen.transform().position(), .layers = ~8u};
    EXPECT_EQ(application.get<World>().list(view).instances.size(), 22u);
}

TEST_F(WorldTest, AtLowQualityWhatStandsOnTheGroundDarkensItButTheGroundDoesNot) {
    application.get<World>().quality = Quality::Low;
    auto& seen = camera();
    piece("island", {0, -0.3f, 0});
    // The island alone must leave no mark; only the barrel placed next brings an entry.
    EXPECT_TRUE(list(seen).grounds.empty());
    piece("barrel", {0, 0, 0});
    EXPECT_EQ(list(seen).grounds.size(), 1u);
}

TEST_F(WorldTest, ARendererCopiesItsMaterialOnlyWhenItIsWritten) {
    useFiles({{"Materials/Gold.yaml", "!Material\nshader: Shaders/Solid\ncolors: {_Color: ffcc00}\n"}});
    auto& gold = library().asset<Material>("Materials/Gold");
    auto &one = piece("barrel", {}), &other = piece("barrel", {});
    one.setMaterial(&gold), other.setMaterial(&gold);
    one.material().setColor("_Color", {1, 0, 0, 1});
    // The first write access made the copy; further calls must return that same one, or earlier
    // changes would be lost.
    EXPECT_EQ(&one.material(), &one.material());
    EXPECT_EQ(other.sharedMaterial(), &gold);
    // The shared material is untouched: cc is 204, and 204 / 255 = 0.8.
    EXPECT_EQ(gold.getColor("_Color"), (Color{1, 0.8f, 0, 1}));
    // Assigning a material again discards the private copy and its red.
    one.setMaterial(&gold);
    EXPECT_EQ(one.material().getColor("_Color"), gold.getColor("_Color"));

    EXPECT_FALSE(gold.has("_Dissolve"));
    // Writing a property that the shader lacks is ignored, and reading it gives 0.
    one.material().setFloat("_Dissolve", 1);
    EXPECT_EQ(one.material().getFloat("_Dissolve"), 0);
}

TEST_F(WorldTest, EveryShaderHasWhatTheGameWritesTo) {
    // A write to an unknown property passes without an error, as the test above shows, so a name
    // changed in a shader would go unnoticed. This table catches it; extend it when code starts to
    // write another property.
    const std::map<std::string, std::vector<std::string_view>> wanted = {
        {"Tile",
         {"_Background_Color", "_Border_Color", "_Color", "_Dot_Color", "_Dot_Border_Color", "_Rect_Radius",
          "_Rect_Size", "_Border_Size", "_Dot_Size", "_Dot_Border_Size", "_Gradient_Deadzone", "_Gradient_Falloff"}},
        {"DissolveByNoise", {"_Dissolve", "_Edge_Width", "_Edge_Color", "_Noise_Scale"}},
        {"DissolveByDirection",
         {"_Dissolve", "_Edge_Width", "_Edge_Color", "_Object_Origin", "_Object_Height", "_DIRECTION_AXIS",
          "_Inverse"}},
        {"GhostByNoise",
         {"_Dissolve", "_Edge_Width", "_Edge_Color", "_Noise_Scale", "_Color1", "_Color2", "_Animated_Noise_Scale",
          "_Animated_Noise_Speed"}},
        {"GhostByDirection",
         {"_Dissolve", "_Edge_Width", "_Edge_Color", "_Object_Origin", "_Object_Height", "_DIRECTION_AXIS", "_Inverse",
          "_Color1", "_Color2", "_Animated_Noise_Scale", "_Animated_Noise_Speed"}},
        {"Decal", {"_Texture", "_Color"}},
        {"Indicator", {"_Alpha", "_Color", "_Gradient", "_Circle_Size", "_Border_Size", "_Speed"}},
        {"CapturePoint", {"_Texture", "_Color"}},
        {"Solid", {"_Color", "_Tint"}},
        {"Banner", {"_From", "_To", "_Fade"}}};
    for (auto& [name, properties] : wanted)
        for (auto property : properties)
            EXPECT_TRUE(Material(library().asset<Shader>("Shaders/" + name)).has(property)) << name << " " << property;
}

TEST_F(WorldTest, AContextThatIsThrownAwayCostsOneFrame) {
    auto& device = application.set(std::make_shared<graphics::Device>(glm::ivec2(400, 180)));
    piece("barrel", {});
    camera();
    auto picture = [&] {
        device.startFrame();
        // A step of zero seconds draws without moving time on, so two pictures of the same scene
        // can be compared byte for byte.
        application.step(0);
        EXPECT_EQ(application.get<Screen>().size, device.size());
        return device.read().rgba;
    };
    auto before = picture();
    // Guards against comparing two blank pictures: enough colour values must lie between near
    // black and near white.
    EXPECT_GT(std::ranges::count_if(before, [](int shade) { return shade > 60 && shade < 250; }), 2000);
    device.renew();
    // The first picture after renew() must already be complete, so whatever the device held has to
    // be uploaded again within that frame.
    EXPECT_EQ(picture(), before);
}

TEST_F(WorldTest, ABrokenShaderIsToldByItsLineAndTheThingIsStillThere) {
    // The faulty assignment is on the third line of this text, hence the :3 expected below. The
    // include at the end must not shift that number.
    useFiles(
        {{"Shaders/Broken.glsl", "#pragma color _Color ffffff\nvoid paint(inout vec3 colour, bool shines) {\n    "
                                 "colour = nonsense;\n}\nvoid cut(inout vec4 light) {}\n#include \"Body.glsl\"\n"}});
    auto& device = application.set(std::make_shared<graphics::Device>(glm::ivec2(400, 180)));
    piece("barrel", {}).setMaterial(Create<Material>(library().asset<Shader>("Shaders/Broken")).get());
    camera();
    device.startFrame();
    frames(1);
    ASSERT_FALSE(log.empty());
    EXPECT_NE(log[0].find("assets/Shaders/Broken.glsl:3"), std::string::npos) << log[0];
    // The barrel must still be drawn although its own shader failed to build.
    EXPECT_GT(application.get<graphics::Showing>().costs().triangles, 100);
}

TEST_F(WorldTest, ADamagedPictureIsNamedAndAPlainOneStandsInItsPlace) {
    auto good = *FolderSource(ASSETS_FOLDER).read("Textures/Anvil.png");
    useFiles({{"Torn.png", good.substr(0, good.size() / 2)}, {"Text.jpg", "no picture"}, {"Empty.png", ""}});
    for (std::string name : {"Torn.png", "Text.jpg", "Empty.png", "Missing.png"}) {
        log.clear();
        // Assets are requested without their ending, so the last four characters, such as ".png",
        // are cut off. A picture of one pixel stands in, and exactly one log line has to name the
        // file, even when it doesn't exist.
        EXPECT_EQ(library().asset<Texture>(name.substr(0, name.size() - 4)).size(), glm::ivec2(1)) << name;
        ASSERT_EQ(log.size(), 1u) << name;
        EXPECT_NE(log[0].find(name), std::string::npos) << log[0];
    }
}

TEST_F(WorldTest, APlaceOnTheScreenLeadsBackToItsPlaceInTheWorld) {
    auto& seen = camera({44, 42, 7}, {5.75f, 0, 7});
    for (auto place : {vec3(6, 0, 7), vec3(0, 0, 0), vec3(12, 1, 14)}) {
        auto pixel = seen.worldToScreen(place);
        // A pixel alone is a whole line in the world; the depth that worldToScreen returns in z
        // picks the point on it.
        EXPECT_LT(glm::distance(seen.screenToWorld(vec2(pixel), pixel.z), place), 0.01f);
    }
    EXPECT_LT(seen.worldToScreen({6, 0, 2}).x, seen.worldToScreen({6, 0, 9}).x);    // one's own army stands left
    // The camera looks down from x = 44, so x = 0 is farther away and appears higher. Its y is the
    // smaller one: screen y grows downwards.
    EXPECT_LT(seen.worldToScreen({0, 0, 7}).y, seen.worldToScreen({12, 0, 7}).y);
}

TEST_F(WorldTest, TheCameraBlendsToTheVirtualCameraWithTheHighestPriority) {
    auto& shown = camera({0, 0, 0}, {0, 0, 1});
    auto& brain = shown.object().add<CameraBrain>();
    brain.defaultBlend = {BlendStyle::Linear, 1, {}};
    auto virtualCamera = [&](float x, int priority) -> VirtualCamera& {
        auto* object = newObject("Virtual");
        object->transform().setPosition({x, 0, 0});
        auto& made = object->add<VirtualCamera>();
        made.priority = priority;
        return made;
    };
    auto &near = virtualCamera(0, 1), &far = virtualCamera(10, 0);
    frames(1);
    EXPECT_EQ(brain.active(), &near);
    EXPECT_FALSE(brain.IsBlending());    // the first one is there at once

    near.priority = 0, far.priority = 2147483647;
    frames(1);
    EXPECT_TRUE(brain.IsBlending());
    // The blend starts at 0 in the frame that notices the new priority, so 25 more frames give 0.5
    // of its one second, and x is halfway between 0 and 10.
    frames(25);
    EXPECT_NEAR(shown.transform().position().x, 5, 0.01f);
    // One frame more than the 25 that remain, so rounding in the summed time can't leave the blend
    // unfinished; x must then be exactly 10.
    frames(26);
    EXPECT_FALSE(brain.IsBlending());
    EXPECT_EQ(shown.transform().position().x, 10);

    // A blend of zero seconds is a cut: the camera arrives within the same frame.
    brain.defaultBlend = {BlendStyle::Linear, 0, {}};
    near.priority = 2147483647, far.priority = 0;
    frames(1);
    EXPECT_EQ(shown.transform().position().x, 0);
    EXPECT_FALSE(brain.IsBlending());
}

TEST_F(WorldTest, AnEffectPlaysUntilItsLastParticleIsGone) {
    useFiles({{"Effect.yaml", "!ParticleSystem\nburst: 20\nduration: 0.1\nlifetime: 0.5\nspeed: 1\n"}});
    auto* effect = Instantiate<ParticleSystem>(library().get("Effect"));
    EXPECT_TRUE(effect->isPlaying());
    frames(2);
    EXPECT_EQ(effect->count(), 20);
    // Now at 22 frames, or 0.44 seconds: the duration of 0.1 is long over, but the particles live
    // for 0.5. Ten more frames reach 0.64 and none is left.
    frames(20);
    EXPECT_TRUE(effect->isPlaying());
    frames(10);
    EXPECT_FALSE(effect->isPlaying());
    effect->object().setActive(false), effect->object().setActive(true);    // replays
    frames(1);
    EXPECT_EQ(effect->count(), 20);
}

TEST_F(WorldTest, MergedMeshesStandWhereTheirPiecesStood) {
    auto* root = newObject("Root");
    for (float z : {0.f, 3.f}) piece("barrel", {1, 0, z}).object().setParent(root, true);
    auto merged = mergeMeshes(*root);
    auto& barrel = library().asset<Model>("Models/Board/barrel");
    EXPECT_EQ(merged->indices.size(), 2 * barrel.indices.size());
    // The barrel at z = 3 sets the upper bound in z, while both stand at x = 1, which shifts the
    // lower bound in x by 1.
    EXPECT_FLOAT_EQ(merged->high.z, barrel.high.z + 3);
    EXPECT_FLOAT_EQ(merged->low.x, barrel.low.x + 1);
}

TEST_F(WorldTest, TallPlantsSwayAndDontFlicker) {
    useFiles(
        {{"Wood.yaml", "!Scenery\npieces: {Models/Board/pine-tall: [0 0 0 0 3]}\nplants: [Models/Board/pine-tall]\n"}});
    auto* wood = Instantiate(library().get("Wood"));
    // Sway is stored in the fourth component of the normal as zero or less, so the strongest sway
    // is the minimum. It has to reach -127 somewhere in the model, or the plant would hardly move.
    int most = 0;
    for (auto& vertex : wood->findBelow<MeshRenderer>()->model()->vertices) {
        EXPECT_LE(vertex.normal[3], 0) << "above are flames";
        most = std::min<int>(most, vertex.normal[3]);
    }
    EXPECT_EQ(most, -127);
}

}
