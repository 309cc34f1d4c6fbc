#include "tools/pictures/Picture.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Meshes.h"
#include "engine/scene/Library.h"
#include "game/Stage/Figure.h"

namespace tindlewick::pictures {

static const Picture far("stage-far", [] { Instantiate(library().get("Stage/Match")); });
static const Picture hub("hub-empty", [] { Instantiate(library().get("Stage/Hub")); });
static const Picture near("stage-near", [] {
    Instantiate(library().get("Stage/Shot"));
    while (Application::current().time() < 1.42) Application::current().step(1 / 60.);    // the arrow has just arrived
});

// ---- every property of every shader at three values, a row for each shader
// -------------------------------------------
namespace {

struct Sample {
    const char* shader;
    const char* model;    // none: a flat square
    std::vector<std::pair<const char*, float>> floats;
    std::vector<std::pair<const char*, Color>> colors;
};

constexpr Color gold{1, 0.88f, 0.54f, 1}, blue{0.18f, 0.56f, 0.9f, 1}, red{0.94f, 0.25f, 0.17f, 1};

const std::vector<Sample>& samples() {
    static const std::vector<Sample> all = {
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
          {"_Dot_Border_Color", {1, 1, 1, 1}}}},
        {"Indicator", nullptr, {}, {{"_Color", blue}}},
        {"Decal", nullptr, {}, {}},
        {"CapturePoint", "Models/Board/capture", {}, {}},
        {"Banner", nullptr, {{"_Fade", 0.5f}}, {}},
        {"Solid", "Models/Board/barrel", {}, {}},
        {"DissolveByNoise", "Models/Board/crates", {{"_Dissolve", 0.4f}}, {}},
        {"DissolveByDirection", "Models/knight", {{"_Dissolve", 0.4f}, {"_Object_Height", 1.5f}}, {}},
        {"GhostByDirection", "Models/knight", {{"_Dissolve", 0.2f}, {"_Object_Height", 1.5f}}, {}}};
    return all;
}

Pin<Texture> stripes(Color one, Color other) {
    Gradient gradient;
    for (int i = 0; i < 8; ++i) gradient.keys.push_back({float(i) / 7, i % 2 ? one : other});
    return toTexture(gradient, 64, 1);
}

void vary(Material& material, const Shader::Property& property, int step) {
    const auto name = ShaderProperty(std::string_view(property.name));
    if (property.kind == Shader::Kind::Texture)
        material.setTexture(name, stripes(step ? blue : gold, step == 2 ? red : Color{1, 1, 1, 1}).get());
    else if (property.kind == Shader::Kind::Color)
        material.setColor(name, step == 0 ? gold : step == 1 ? blue : red.withAlpha(0.5f));
    else if (property.name == "_Gradient_Deadzone") material.setFloat(name, 0.3f * float(step));
    else if (property.name == "_Gradient_Falloff")
        material.setFloat(name, 0.3f + float(step)), material.setFloat("_Gradient_Deadzone", 0);
    else if (property.name == "_Object_Origin") material.setFloat(name, 0.4f * float(step));
    else if (property.name == "_Noise_Scale" || property.name == "_Animated_Noise_Scale")
        material.setFloat(name, std::pow(3.f, float(step) + 0.5f));
    else if (property.name.ends_with("Border_Size")) material.setFloat(name, 0.05f + 0.1f * float(step));
    else if (property.name == "_Edge_Width") material.setFloat(name, 0.15f * float(step));
    else material.setFloat(name, 0.5f * float(step));
}

}

static const Picture shaders("shaders", [] {
    float row = 0;
    for (auto& sample : samples()) {
        auto& shader = library().asset<Shader>(std::string("Shaders/") + sample.shader);
        float column = 0;
        for (auto& property : shader.properties) {
            if (column > 23) column = 0, row -= sample.model ? 1.8f : 1.25f;
            for (int step = 0; step < 3; ++step) {
                auto material = Create<Material>(shader);
                for (auto& [name, value] : sample.floats) material->setFloat(std::string_view(name), value);
                for (auto& [name, value] : sample.colors) material->setColor(std::string_view(name), value);
                if (shader.find("_From"))
                    material->setTexture("_From", stripes(gold, red).get()),
                        material->setTexture("_To", stripes(blue, {1, 1, 1, 1}).get());
                vary(*material, property, step);
                auto* object = newObject(property.name);
                object->transform().setLocalPosition({row, 0.02f, column});
                object->transform().setLocalEuler({0, 90, 0});
                auto* model = sample.model ? &library().asset<Model>(sample.model) : nullptr;
                auto& renderer = model && !model->skeleton->joints.empty()
                                     ? static_cast<Renderer&>(object->add<SkinnedRenderer>())
                                     : object->add<MeshRenderer>();
                if (model) renderer.setModel(model);
                else renderer.setModel(flatSquare().get());
                if (model && model->isFigure) renderer.setPart("look0");
                renderer.setMaterial(material.get());
                column += 1.05f;
            }
            column += 0.35f;
        }
        row -= sample.model ? 1.8f : 1.25f;
    }
    auto* ground = newObject("Ground");
    auto* floor = newObject("Floor", ground);
    floor->transform().setLocalScale({60, 1, 120});
    floor->transform().setLocalPosition({0, 0, 13});
    auto& plain = floor->add<MeshRenderer>();
    plain.setModel(flatSquare().get());
    plain.setMaterial(Create<Material>(library().asset<Shader>("Shaders/Solid")).get());
    plain.material().setColor("_Color", {0.32f, 0.38f, 0.28f, 1});

    auto* camera = newObject("Camera");
    camera->transform().setPosition({34, 52, 12.6f});
    camera->transform().setRotation(lookRotation(vec3(-7.4f, 0, 12.6f) - vec3(34, 52, 12.6f)));
    auto& view = camera->add<Camera>();
    view.setAngle(11.5f);
    view.blended = library().asset<Mood>("Moods/Match").values;
    view.blended->middle = view.blended->shadowMiddle = {-8, 0, 13};
    view.blended->fogByPlace.z = 0;
    view.blended->shadowed = 36;
});

}
