#pragma once

#include "engine/base/Values.h"
#include "engine/scene/Library.h"

namespace tindlewick {

/// The name of a value that a shader reads, resolved when it is written down: it costs nothing to ask by it.
struct ShaderProperty {
    std::uint64_t id = 14695981039346656037ull;
    template <std::size_t length> constexpr ShaderProperty(const char (&name)[length])
        : ShaderProperty(std::string_view(name)) {}
    constexpr ShaderProperty(std::string_view name) {
        for (char c : name) id = (id ^ std::uint8_t(c)) * 1099511628211ull;
    }
    friend bool operator==(const ShaderProperty&, const ShaderProperty&) = default;
};

/// How something is drawn: a file below assets/Shaders, named "Shaders/Tile" in a template. Its first lines declare
/// what materials may set, each with its value where they don't:
///
///     #pragma color _Edge_Color ffb347
///     #pragma float _Edge_Width 0.05
///     #pragma texture _Texture
///     #pragma strip _Gradient          one row of colours: strip(_Gradient, share). It costs no draw call of its own
///     #pragma keyword _DIRECTION_AXIS_Y
///     #pragma queue ground
///     #pragma lights _Color            colours the lights of the model too
///     #pragma fades _Dissolve          puts them out, at 1
class Shader : public Object {
public:
    enum class Queue : std::uint8_t {
        Solid,
        Ground,    // lies flat and blends, from the ground up
        Ghost      // blends as a whole body: only its nearest surface shows
    };
    enum class Kind : std::uint8_t { Float, Color, Texture };
    struct Property {
        std::string name;
        ShaderProperty id;
        Kind kind;
        vec4 initial{0};
        int row = 0, channel = 0;    ///< where materials keep it; of a texture its number
        bool strip = false;          ///< a texture whose number in the world stands in that row and channel
        int texture = 0;
    };

    Shader() = default;
    Shader(std::string name, std::string text);
    const Property* find(ShaderProperty id) const;

    std::string name, text;
    std::vector<Property> properties;
    std::vector<std::string> keywords;
    Queue queue = Queue::Solid;
    int rows = 0;                                   ///< four numbers each, that a material keeps
    std::optional<ShaderProperty> lights, fades;    ///< the colour that the model's lights take; what puts them out

private:
    void declare(const std::string& file, const std::string& text, int& floats, int& textures);
};

}
