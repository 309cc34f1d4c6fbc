/*
 * Shows the stages by themselves, and a sheet on which the properties of the sampled shaders are
 * each drawn at three values. For the sheet, a list of samples says which shader goes on which
 * model with which starting values. For each property three objects are made that differ in it,
 * with a label in front of them. They are laid in rows along z that follow each other along x, and
 * the floor and the camera are then fitted to the size that came out.
 */
#include "tools/pictures/Developing.h"
#include "tools/pictures/Picture.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Meshes.h"
#include "engine/scene/Library.h"
#include "engine/widgets/Text.h"
#include "game/Board/Stage/Figure.h"

namespace tindlewick::pictures {

static const Picture far("stage-far", [] { Instantiate(library().get("Stage/Match")); });
static const Picture hub("hub-empty", [] { Instantiate(library().get("Stage/Hub")); });
static const Picture near("stage-near", [] {
    Instantiate(library().get("Stage/Shot"));
    while (Application::current().time() < 1.42) Application::current().step(1 / 60.);    // the arrow has just arrived
});

// ---- every property of every shader, each at three values -----------------------------------------------------------
namespace {

// The floats and colours are what a material starts with. The property on show is set after them
// and wins over them.
struct Sample {
    const char* shader;
    const char* model;    // none: a flat square
    std::vector<std::pair<const char*, float>> floats;
    std::vector<std::pair<const char*, Color>> colors;
    // Empty means that no keyword is switched on.
    const char* keyword = "";
};

constexpr Color gold{1, 0.88f, 0.54f, 1}, blue{0.18f, 0.56f, 0.9f, 1}, red{0.94f, 0.25f, 0.17f, 1};

// The order here is the order on the sheet. A shader may come more than once, as Mark does with
// another model and a keyword. The list is made at the first call and kept, so the reference stays
// good.
const std::vector<Sample>& samples() {
    static const std::vector<Sample> all = {
        {"GhostByDirection", "Models/knight", {{"_Dissolve", 0.2f}, {"_Object_Height", 1.5f}}, {}},
        {"DissolveByDirection", "Models/knight", {{"_Dissolve", 0.4f}, {"_Object_Height", 1.5f}}, {}},
        {"GhostByNoise", "Models/Board/crates", {{"_Dissolve", 0.3f}}, {}},
        {"DissolveByNoise", "Models/Board/crates", {{"_Dissolve", 0.4f}}, {}},
        {"Solid", "Models/Board/barrel", {}, {}},
        {"CapturePoint", "Models/Board/capture", {}, {}},
        {"Banner", nullptr, {{"_Fade", 0.5f}}, {}},
        {"Decal", nullptr, {}, {}},
        {"Mark", "Models/Board/ring-foe", {}, {}},
        {"Mark", "Models/Board/mark-target", {}, {}, "_OF_SQUARE"},
        {"Indicator", nullptr, {}, {{"_Color", blue}}},
        {"Tile",
         nullptr,
         {{"_Rect_Size", 0.9f},
          {"_Rect_Radius", 0.25f},
          {"_Border_Size", 0.07f},
          {"_Dot_Size", 0.2f},
          {"_Dot_Border_Size", 0.05f}},
         {{"_Color", gold.withAlpha(0.4f)},
          {"_Border_Color", gold},
          {"_Dot_Color", red},
          {"_Dot_Border_Color", {1, 1, 1, 1}}}}};
    return all;
}

// Eight keys from 0 to 1 take turns, beginning with the second colour: keys 0, 2, 4 and 6 have
// `other`, the odd ones `one`.
Pin<Texture> stripes(Color one, Color other) {
    Gradient gradient;
    for (int i = 0; i < 8; ++i) gradient.keys.push_back({float(i) / 7, i % 2 ? one : other});
    return toTexture(gradient, 64, 1);
}

// The step is 0, 1 or 2, and it is an index into the axes below, so no other is allowed. Whole
// names and endings are tried in turn, and what matches none gets 0, 0.5 and 1. Noise scales grow
// by a factor of three, about 1.7, 5.2 and 15.6, as equal distances would hardly show there. The
// falloff also sets the dead zone to 0, so that only one of the two is at work.
void vary(Material& material, const Shader::Property& property, int step) {
    const auto name = ShaderProperty(std::string_view(property.name));
    if (property.kind == Shader::Kind::Texture)
        material.setTexture(name, stripes(step ? blue : gold, step == 2 ? red : Color{1, 1, 1, 1}).get());
    else if (property.kind == Shader::Kind::Color)
        material.setColor(name, step == 0 ? gold : step == 1 ? blue : red.withAlpha(0.5f));
    else if (property.name == "_DIRECTION_AXIS") {    // which one it is, a keyword tells
        constexpr const char* axes[] = {"_DIRECTION_AXIS_X", "_DIRECTION_AXIS_Y", "_DIRECTION_AXIS_Z"};
        material.setKeyword(axes[step], true);
        // Across X and Z the height becomes 0.9, while Y keeps the one from the sample, such as
        // 1.5.
        if (step != 1) material.setFloat("_Object_Height", 0.9f);
    } else if (property.name == "_Gradient_Deadzone") material.setFloat(name, 0.3f * float(step));
    else if (property.name == "_Gradient_Falloff")
        material.setFloat(name, 0.3f + float(step)), material.setFloat("_Gradient_Deadzone", 0);
    else if (property.name == "_Object_Origin") material.setFloat(name, 0.3f * float(step));
    else if (property.name == "_Object_Height") material.setFloat(name, 1 + 0.5f * float(step));
    else if (property.name.ends_with("Noise_Scale")) material.setFloat(name, std::pow(3.f, float(step) + 0.5f));
    else if (property.name.ends_with("Border_Size")) material.setFloat(name, 0.05f + 0.1f * float(step));
    else if (property.name == "_Edge_Width") material.setFloat(name, 0.15f * float(step));
    else if (property.name == "_Fade" || property.name == "_Alpha") material.setFloat(name, 0.2f + 0.4f * float(step));
    else if (property.name == "_Dissolve") material.setFloat(name, 0.35f * float(step));
    else material.setFloat(name, 0.5f * float(step));
    if (property.name.starts_with("_Animated")) material.setColor("_Color2", gold);    // or nobody sees them drift
}

// The order matters: first the sample's keyword and values, then the textures, and the varied
// property last, so that nothing writes over it.
void show(const Sample& sample, const Shader& shader, const Shader::Property& property, int step, vec3 place) {
    auto material = Create<Material>(shader);
    if (*sample.keyword) material->setKeyword(sample.keyword, true);
    for (auto& [name, value] : sample.floats) material->setFloat(std::string_view(name), value);
    for (auto& [name, value] : sample.colors) material->setColor(std::string_view(name), value);
    // Only shaders that have _From get this pair. When _From or _To is itself the property on
    // show, vary() replaces it afterwards.
    if (shader.find("_From")) {
        material->setTexture("_From", stripes(gold, red).get());
        material->setTexture("_To", stripes(blue, {1, 1, 1, 1}).get());
    }
    vary(*material, property, step);
    auto* object = newObject(property.name);
    object->transform().setLocalPosition(place);
    object->transform().setLocalEuler({0, 90, 0});
    auto* model = sample.model ? &library().asset<Model>(sample.model) : nullptr;
    // A model with joints needs the skinned renderer; one without joints, or the flat square,
    // takes the plain one. The cast gives both branches the same type, as the conditional needs.
    auto& renderer = model && !model->skeleton->joints.empty() ? static_cast<Renderer&>(object->add<SkinnedRenderer>())
                                                               : object->add<MeshRenderer>();
    renderer.setModel(model ? model : flatSquare());
    if (model && model->isFigure) renderer.setPart("look0");
    renderer.setMaterial(material.get());
}

// The rotation is the one the camera gets, so the writing lies square to the view. The small scale
// brings the canvas from its own units down to those of the sheet.
void label(std::string text, vec3 place, quat turned) {
    auto& canvas = *Instantiate(library().get("Kit/Overhead"));
    canvas.transform().setPosition(place);
    canvas.transform().setRotation(turned);
    canvas.transform().setLocalScale(vec3(0.0086f));
    auto* line = Instantiate(*library().get("Kit/Showcase/Section").child("Title"), &canvas);
    line->find<Text>()->setStyle("Small");
    line->find<Text>()->setText(std::move(text));
}

}

static const Picture shaders("shaders", [] {
    // The width is the length of a row along z. A group holds three objects 1.1 apart, the last at
    // 2.2, and the rest of its 3.65 is the gap to the next. Eight groups take 29.2 and fit; a
    // ninth begins a new row.
    constexpr float width = 29.5f, group = 3.65f;
    // This points from the sheet up to the camera, which therefore looks along its opposite.
    const vec3 slant = glm::normalize(vec3(1, 1.15f, 0));
    const auto turned = lookRotation(-slant);
    float x = 0, z = 0;
    for (auto& sample : samples()) {
        auto& shader = library().asset<Shader>(std::string("Shaders/") + sample.shader);
        // Standing models need room in front of the row behind them, flat squares none. The room
        // is added where a row begins, the first row included.
        const float height = std::string_view(sample.shader).ends_with("ByDirection") ? 0.75f : sample.model ? 0.4f : 0;
        for (auto& property : shader.properties) {
            if (z + group > width) z = 0, x += 1.7f;
            if (z == 0) x += height;
            // The objects lie at 0.02 and the labels at 0.03 above the floor, so that flat things
            // do not share a plane with it and flicker.
            for (int step = 0; step < 3; ++step)
                show(sample, shader, property, step, {x, 0.02f, z + float(step) * 1.1f});
            // The shader's name is written at the start of a row and at its first property, so a
            // group without it belongs to the shader named before it. Comparing addresses works
            // because `property` refers into the list itself.
            const bool isNamed = z == 0 || &property == &shader.properties.front();
            label((isNamed ? std::string(sample.shader) + " " : "") + property.name, {x + 0.75f, 0.03f, z + 1.1f},
                  turned);
            z += group;
        }
    }
    // By now x is that of the last row, so the middle can be taken only after the loop.
    const vec3 middle(x / 2 + 0.2f, 0, width / 2 - 0.6f);
    auto* floor = newObject("Floor", newObject("Ground"));
    floor->transform().setLocalScale({90, 1, 120});
    floor->transform().setLocalPosition(middle);
    auto& plain = floor->add<MeshRenderer>();
    plain.setModel(flatSquare());
    plain.setMaterial(Create<Material>(library().asset<Shader>("Shaders/Solid")).get());
    plain.material().setColor("_Color", {0.32f, 0.38f, 0.28f, 1});

    auto* camera = newObject("Camera");
    camera->transform().setPosition(middle + slant * 90.f);
    camera->transform().setRotation(turned);
    auto& view = camera->add<Camera>();
    // At the distance of 90 the angle spans (29.5 + 3) * 9 / 20 = 14.625. Half of that over 90 is
    // 0.08125, and twice its arc tangent is about 9.3 degrees. The 90 is the one in the camera's
    // position, so both have to change together.
    view.setAngle(glm::degrees(2 * std::atan((width + 3) * 9 / 20 / 2 / 90)));
    // The mood's values come first, since this assignment would replace the changes below, which
    // move the middle and the shadows to the sheet.
    view.blended = library().asset<Mood>("Moods/Match").values;
    view.blended->middle = view.blended->shadowMiddle = middle;
    view.blended->fogByPlace.z = 0;
    view.blended->shadowed = width + 4;
});

}
