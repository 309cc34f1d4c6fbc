#include "engine/graphics/Shader.h"

#include <sstream>

namespace tindlewick {

static Pin<Object> importShader(const std::string& path) {
    auto& source = library().source();
    auto text = source ? source->read(path + ".glsl") : std::nullopt;
    if (!text) throw AuthoringError(fmt::format("there is no shader '{}.glsl'", path));
    return Create<Shader>(path, *text);
}
IMPORTED_ASSET(Shader, importShader)

Shader::Shader(std::string name, std::string text) : name(std::move(name)), text(std::move(text)) {
    std::istringstream lines(this->text);
    std::string line;
    int channel = 4, textures = 0;
    for (int number = 1; std::getline(lines, line); ++number) {
        std::istringstream words(line);
        std::string pragma, what, said, value;
        if (!(words >> pragma >> what >> said) || pragma != "#pragma") continue;
        std::getline(words >> std::ws, value);
        auto bad = [&] {
            return AuthoringError(fmt::format("{}.glsl:{}: not understood: {}", this->name, number, line));
        };
        if (what == "keyword") keywords.push_back(said);
        else if (what == "queue") {
            if (said == "ground") queue = Queue::Ground;
            else if (said == "ghost") queue = Queue::Ghost;
            else if (said != "solid") throw bad();
        } else if (what == "texture")
            properties.push_back({said, std::string_view(said), Kind::Texture, {}, textures++});
        else if (what == "color") {
            Color color{0, 0, 0, 0};
            if (!value.empty() && !Color::parse(value, color)) throw bad();
            properties.push_back(
                {said, std::string_view(said), Kind::Color, {color.r, color.g, color.b, color.a}, rows++});
        } else if (what == "float") {
            float initial = 0;
            if (!value.empty() && !parseNumbers(value, &initial, 1)) throw bad();
            properties.push_back({said, std::string_view(said), Kind::Float, vec4(initial), 0, channel++});
        } else throw bad();
    }
    // Four numbers share a row, behind those of the colours.
    for (auto& property : properties)
        if (property.kind == Kind::Float) {
            property.row = rows + property.channel / 4 - 1;
            property.channel %= 4;
        }
    rows += (channel - 1) / 4;
}

const Shader::Property* Shader::find(ShaderProperty id) const {
    for (auto& property : properties)
        if (property.id == id) return &property;
    return nullptr;
}

}
