#pragma once

#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"

namespace tindlewick {

/// A shader with its values. The one of a file is shared by all who name it; a renderer makes a copy of its own when
/// somebody first writes to it. Values that the shader doesn't declare read as zero and ignore writes.
///
///     # assets/Materials/Tile.yaml
///     !Material
///     shader: Shaders/Tile
///     colors: {_Border_Color: gold}
///     floats: {_Rect_Radius: 0.2}
class Material : public DataAsset {
public:
    Material() = default;
    explicit Material(const Shader& shader);
    Pin<Material> copy() const;

    const Shader& shader() const { return *_shader; }
    bool has(ShaderProperty property) const { return _shader && _shader->find(property); }
    float getFloat(ShaderProperty property) const;
    void setFloat(ShaderProperty property, float value);
    Color getColor(ShaderProperty property) const;
    void setColor(ShaderProperty property, Color value);
    void setTexture(ShaderProperty property, Texture* texture);    ///< and keeps it

    void setKeyword(std::string_view keyword, bool enabled);
    bool isKeywordEnabled(std::string_view keyword) const;

    // ---- for who draws it
    std::span<const vec4> values() const { return _values; }
    std::span<const Pin<Texture>> textures() const { return _textures; }
    bool isStrip(std::size_t texture) const;
    std::uint32_t keywords() const { return _enabled; }    ///< a bit each, in the order of the shader
    std::uint32_t form() const { return _form; }           ///< another number once a texture or keyword is another one
    mutable std::uint32_t listed = 0;                      ///< in which list its values stand already, and where
    mutable std::uint16_t listedAt = 0;

private:
    void Loaded() override;
    void reset();
    const Shader::Property* find(ShaderProperty property, Shader::Kind kind) const;

    Asset<Shader> _shader;
    Map<std::string, float> _floats;
    Map<std::string, Color> _colors;
    Map<std::string, Asset<Texture>> _pictures;
    std::vector<std::string> _keywords;
    FIELDS(_shader, _floats, _colors, _pictures, _keywords)

    std::vector<vec4> _values;
    std::vector<Pin<Texture>> _textures;
    std::uint32_t _enabled = 0, _form = 0;
};

}
