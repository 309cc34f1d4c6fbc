#include "engine/graphics/Material.h"

namespace tindlewick {

DATA_ASSET(Material, DataAsset)

Material::Material(const Shader& shader) : _shader(const_cast<Shader*>(&shader)) { reset(); }

void Material::reset() {
    _values.assign(std::size_t(_shader->rows), vec4(0));
    _textures.clear();
    for (auto& property : _shader->properties)
        if (property.kind == Shader::Kind::Color) _values[std::size_t(property.row)] = property.initial;
        else if (property.kind == Shader::Kind::Float)
            _values[std::size_t(property.row)][property.channel] = property.initial.x;
        else _textures.emplace_back();
}

void Material::Loaded() {
    if (!_shader) throw AuthoringError(fmt::format("{}.yaml: a material needs a shader", path()));
    reset();
    auto known = [&](const std::string& name) {
        if (!has(std::string_view(name)))
            throw AuthoringError(fmt::format("{}.yaml: '{}' has no '{}'", path(), _shader->name, name));
        return ShaderProperty(std::string_view(name));
    };
    for (auto& [name, value] : _floats) setFloat(known(name), value);
    for (auto& [name, value] : _colors) setColor(known(name), value);
    for (auto& [name, value] : _pictures) setTexture(known(name), value.get());
    for (auto& keyword : _keywords) setKeyword(keyword, true);
}

Pin<Material> Material::copy() const {
    auto copy = Create<Material>();
    copy->_shader = _shader;
    copy->_values = _values, copy->_textures = _textures, copy->_enabled = _enabled;
    return copy;
}

const Shader::Property* Material::find(ShaderProperty id, Shader::Kind kind) const {
    auto* property = _shader ? _shader->find(id) : nullptr;
    return property && property->kind == kind ? property : nullptr;
}

float Material::getFloat(ShaderProperty id) const {
    auto* property = find(id, Shader::Kind::Float);
    return property ? _values[std::size_t(property->row)][property->channel] : 0;
}
void Material::setFloat(ShaderProperty id, float value) {
    if (auto* property = find(id, Shader::Kind::Float)) _values[std::size_t(property->row)][property->channel] = value;
}

Color Material::getColor(ShaderProperty id) const {
    auto* property = find(id, Shader::Kind::Color);
    auto value = property ? _values[std::size_t(property->row)] : vec4(0);
    return {value.r, value.g, value.b, value.a};
}
void Material::setColor(ShaderProperty id, Color value) {
    if (auto* property = find(id, Shader::Kind::Color))
        _values[std::size_t(property->row)] = {value.r, value.g, value.b, value.a};
}

void Material::setTexture(ShaderProperty id, Texture* texture) {
    auto* property = find(id, Shader::Kind::Texture);
    if (!property || _textures[std::size_t(property->texture)].get() == texture) return;
    _textures[std::size_t(property->texture)] = texture ? Pin<Texture>(texture) : Pin<Texture>();
    if (!property->strip) ++_form;
}

static std::uint32_t bitOf(const Shader* shader, std::string_view keyword) {
    if (!shader) return 0;
    auto found = std::ranges::find(shader->keywords, keyword);
    return found == shader->keywords.end() ? 0 : 1u << (found - shader->keywords.begin());
}
void Material::setKeyword(std::string_view keyword, bool enabled) {
    auto bit = bitOf(_shader.get(), keyword);
    auto now = enabled ? _enabled | bit : _enabled & ~bit;
    if (now != std::exchange(_enabled, now)) ++_form;
}
bool Material::isKeywordEnabled(std::string_view keyword) const { return _enabled & bitOf(_shader.get(), keyword); }
bool Material::isStrip(std::size_t texture) const {
    return std::ranges::any_of(_shader->properties,
                               [&](auto& one) { return one.strip && std::size_t(one.texture) == texture; });
}

}
