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
    // Shared by reference with every included file, so that the numbering goes on across them.
    int floats = 0, textures = 0;
    declare(this->name, this->text, floats, textures);
    // Four numbers share a row, behind those of the colours.
    for (auto& property : properties)
        if (property.kind == Kind::Float || property.strip) {
            // Until here channel is a running number over all floats and strips. With two colours
            // and five floats the fifth has 4: row 2 + 4 / 4 = 3, channel 0. The rows then come to
            // 2 + (5 + 3) / 4 = 4.
            property.row = rows + property.channel / 4;
            property.channel %= 4;
        }
    rows += (floats + 3) / 4;
}

void Shader::declare(const std::string& file, const std::string& text, int& floats, int& textures) {
    std::istringstream lines(text);
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        if (line.starts_with("#include \"")) {
            // The opening up to its quote is 10 characters long: "Common.glsl" between the quotes
            // becomes "Shaders/Common.glsl". A file that can't be read is passed over without an
            // error.
            auto included = "Shaders/" + line.substr(10, line.rfind('"') - 10);
            auto& source = library().source();
            if (auto more = source ? source->read(included) : std::nullopt) declare(included, *more, floats, textures);
            continue;
        }
        std::istringstream words(line);
        std::string pragma, what, said, value;
        if (!(words >> pragma >> what >> said) || pragma != "#pragma") continue;
        std::getline(words >> std::ws, value);
        auto bad = [&] { return AuthoringError(fmt::format("{}:{}: not understood: {}", file, number, line)); };
        auto declared = [&](Kind kind) -> Property& {
            return properties.emplace_back(said, std::string_view(said), kind);
        };
        if (what == "keyword") keywords.push_back(said);
        else if (what == "lights") lights = std::string_view(said);
        else if (what == "fades") fades = std::string_view(said);
        else if (what == "queue") {
            if (said == "ground") queue = Queue::Ground;
            else if (said == "ghost") queue = Queue::Ghost;
            else if (said != "solid") throw bad();
        } else if (what == "texture") declared(Kind::Texture).texture = textures++;
        else if (what == "strip") {
            auto& property = declared(Kind::Texture);
            // A strip counts twice: as a texture, and as a number that takes a channel among the
            // floats.
            property.strip = true, property.texture = textures++, property.channel = floats++;
        } else if (what == "color") {
            // Without a value a colour starts as transparent black, and a float at 0.
            Color color{0, 0, 0, 0};
            if (!value.empty() && !Color::parse(value, color)) throw bad();
            auto& property = declared(Kind::Color);
            property.initial = {color.r, color.g, color.b, color.a}, property.row = rows++;
        } else if (what == "float") {
            float initial = 0;
            if (!value.empty() && !parseNumbers(value, &initial, 1)) throw bad();
            auto& property = declared(Kind::Float);
            property.initial = vec4(initial), property.channel = floats++;
        } else throw bad();
    }
}

const Shader::Property* Shader::find(ShaderProperty id) const {
    for (auto& property : properties)
        if (property.id == id) return &property;
    return nullptr;
}

}
