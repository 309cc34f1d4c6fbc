/*
 * Draws whole frames into a small picture and checks its pixels, where the other checks of widgets
 * ask the widgets themselves. A test shows a template, takes a picture, and then compares it with
 * a second one or looks at single points. The device has 480 by 270 pixels for 2400 by 1350 units,
 * so one pixel stands for 5 by 5 units and positions in templates are divided by 5. Messages are
 * caught through the sink of the application's log, which has to be set before the frame that
 * causes them.
 */
#include "engine/base/Files.h"
#include "engine/graphics/Device.h"
#include "tests/engine/widgets/Widgets.h"

namespace tindlewick {

struct DrawingTest : WidgetTest {
    graphics::Device& device = application.set(std::make_shared<graphics::Device>(glm::ivec2(480, 270)));
    // Taking a picture also moves the application on by one frame, so changes made just before are
    // laid out and drawn. The device must be started before that step and read after it.
    graphics::Pixels picture() {
        device.startFrame();
        application.step(0.01);
        return device.read();
    }
    // Counts bytes, not pixels, so one pixel can count up to four times. Differences of up to 8 in
    // a channel are let pass as rounding. The second picture must be at least as large as the
    // first.
    static int different(const graphics::Pixels& a, const graphics::Pixels& b) {
        int count = 0;
        for (std::size_t i = 0; i < a.rgba.size(); ++i) count += std::abs(a.rgba[i] - b.rgba[i]) > 8;
        return count;
    }
};

TEST_F(DrawingTest, TheInterfaceComesBackWhenAPhoneTookThePicturesAway) {
    show("Button: !Kit/Button {Label: {text: End turn}, Icon: {active: true, sprite: flame}}\n"
         "Face: !Image {sprite: Portraits/knight-blue-0, anchor: left, size: 300}");
    auto before = picture();
    // After this the textures have to be made again. The template has a text, an icon and a
    // portrait, so that several kinds of picture must come back.
    device.renew();
    EXPECT_EQ(different(before, picture()), 0);
}

TEST_F(DrawingTest, AMaterialHasTheLastWordOnAnImage) {
    std::vector<std::string> log;
    application.log().setSink([&](auto& line) { log.push_back(line.text); });
    files = {{"Shaders/Halves.glsl", "#pragma color _Right 00ff00\n"
                                     "vec4 shade(vec4 color, vec2 at) { return at.x < 0.5 ? color : _Right; }\n"},
             {"Halves.yaml", "!Material\nshader: Shaders/Halves"},
             {"Shaders/Broken.glsl", "vec4 shade(vec4 color, vec2 at) {\n    return nonsense;\n}\n"},
             {"Broken.yaml", "!Material\nshader: Shaders/Broken"}};
    show("Above: !Image {sprite: Swatch, color: ff0000, size: 2000 200, at: 0 300, material: Halves}\n"
         "Below: !Image {sprite: Swatch, color: ff0000, size: 2000 200, at: 0 -300, material: Broken}");
    // Above is centred 300 units over the middle, at 675 - 300 = 375, which is pixel row 75; Below
    // lies in row 195. Both reach from pixel 40 to 440, so column 100 falls in the left half and
    // 380 in the right.
    auto shown = picture();
    auto color = [&](int x, int y) {
        // A pixel takes four bytes, in rows of 480.
        auto* pixel = &shown.rgba[std::size_t(y * 480 + x) * 4];
        return pixel[0] > 200 ? "red" : pixel[1] > 200 ? "green" : "another";
    };
    EXPECT_STREQ(color(100, 75), "red");
    EXPECT_STREQ(color(380, 75), "green");
    EXPECT_STREQ(color(380, 195), "red") << "a shader with a fault leaves the image as it is";
    ASSERT_EQ(log.size(), 1u) << "and tells once";
    EXPECT_NE(log[0].find("Shaders/Broken.glsl"), std::string::npos) << log[0];
}

TEST_F(DrawingTest, ADamagedPictureIsToldOfOnceAndTheRestStays) {
    std::vector<std::string> log;
    application.log().setSink([&](const LogLine& line) { log.push_back(line.text); });
    auto whole = readFile(std::filesystem::path(ASSETS_FOLDER) / "Portraits/knight-blue-0.png");
    // The first file begins as a real PNG and breaks off after a third; the other two hold no
    // picture at all, so reading fails at different points.
    files = {{"Cut.png", whole.substr(0, whole.size() / 3)}, {"Sand.png", "sand"}, {"Dust.jpg", "dust"}};
    for (auto& [name, content] : files) name = "Broken/" + name;
    show(R"(
A: !Image {sprite: Broken/Cut, anchor: left, size: 300}
B: !Image {sprite: Broken/Sand, anchor: left, size: 300, at: 300 0}
C: !Image {sprite: Broken/Dust, anchor: left, size: 300, at: 600 0}
Rest: !Image {sprite: Swatch, color: lit, anchor: right, size: 300}
)");
    // Drawing twice would show a message that is repeated with each frame.
    picture();
    auto shown = picture();
    ASSERT_EQ(log.size(), 3u);
    EXPECT_NE(log[0].find("Broken/Cut.png"), std::string::npos) << log[0];
    // Pixel 30 is 150 units from the left, inside the cut picture, and 460 is 2300, inside the
    // sound one. Neither place may be left dark.
    for (int x : {30, 460}) EXPECT_GT(shown.rgba[std::size_t(135 * 480 + x) * 4], 100) << x;
}

TEST_F(DrawingTest, NothingIsMissingWhereAScreenHasMorePicturesThanLieTogether) {
    std::string below;    // each in a size of its own
    for (int i = 0; i < 14; ++i)
        below += fmt::format("    At{}: !Image {{sprite: Places/forge, size: {} 1890}}\n", i, 4200 - 10 * i);
    // Above is larger than the screen and drawn last, so it hides the 14 others. Were it dropped
    // for want of room, they would show through.
    show("Below: !Rect\n" + below + "Above: !Image {sprite: Places/market, size: 4200 1890}\n");
    picture();
    const auto all = picture();
    at("Below").setActive(false);
    // With the hidden ones gone the picture should hardly change: 6480 of 518400 bytes may differ,
    // or 1.25 percent.
    EXPECT_LT(different(all, picture()), 480 * 270 / 20);
}

TEST_F(DrawingTest, ACutoutDarkensAllButItself) {
    show("White: !Image {sprite: Swatch, color: ffffff, anchor: fill}\n"
         "Hole: !Cutout {size: 600 300, at: -500 0, color: 000000}");
    // Each call draws a new frame, so a moved hole is seen at once. One channel is enough, since
    // the scene is black and white.
    auto brightness = [&](int x, int y) { return int(picture().rgba[std::size_t(y * 480 + x) * 4]); };
    // The hole's middle is at 1200 - 500 = 700 units, which is pixel 140. It is 120 pixels wide
    // and ends at 200, so the middle of the screen at 240 is dark.
    EXPECT_GT(brightness(140, 135), 250);
    for (auto [x, y] : {std::pair(0, 0), {479, 0}, {0, 269}, {479, 269}, {240, 135}}) EXPECT_LT(brightness(x, y), 5);
    find<Rect>("Hole").setAt({500, 0});
    EXPECT_LT(brightness(140, 135), 5);
    EXPECT_GT(brightness(340, 135), 250);
}

TEST_F(DrawingTest, WhatIsHiddenBehindAnOrderOfItsOwnLiesBelow) {
    // The template lists them against their order: High comes first and would lie lowest if
    // position alone decided.
    show(R"(
High: !Canvas {order: 5, anchor: fill, A: !Image {sprite: Swatch, color: good, size: 900}}
Low: !Canvas {order: 2, anchor: fill, B: !Image {sprite: Swatch, color: bad, size: 900}}
Plain: !Image {sprite: Swatch, color: lit, size: 900}
)");
    // The pointer is tested at the same pixel that is read from the picture, so drawing and
    // hitting are held to one order.
    auto middle = [&] { return Interface::current().hit({240, 135})->object().name(); };
    auto shown = picture();
    auto* pixel = &shown.rgba[(135 * 480 + 240) * 4];
    EXPECT_GT(pixel[1], pixel[0]) << "green, not red or amber";
    EXPECT_EQ(middle(), "A") << "the pointer meets what is seen";
}

}
