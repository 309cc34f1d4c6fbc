#pragma once

#include "engine/graphics/Renderer.h"

// Typed views of a material. One that lacks a value which the view needs shows wrongly instead of failing.
namespace tindlewick {

/// The base of every such view: it reads and writes only while the material has all that it needs.
///
///     class DissolveMaterial : public SafeMaterial {
///     public:
///         explicit DissolveMaterial(Material* material) : SafeMaterial(material, {"_Amount"}) {}
///         void setAmount(float amount) { if (Valid()) material()->setFloat("_Amount", amount); }
///     };
class SafeMaterial {
public:
    bool Valid() const { return _valid; }

protected:
    SafeMaterial(Material* material, std::initializer_list<ShaderProperty> needs)
        : _material(material),
          _valid(material && std::ranges::all_of(needs, [&](auto& property) { return material->has(property); })) {}
    Material* material() const { return _material.get(); }

private:
    Pin<Material> _material;
    bool _valid;
};

/// Values that one renderer has for itself: the shared material stays as it is. TProps says how it is read from a
/// material and written to it: `static TProps read(const Material&)` and `void write(Material&) const`.
template <class TProps> class SafeMaterialPropertyBlock {
public:
    SafeMaterialPropertyBlock() = default;
    SafeMaterialPropertyBlock(Renderer* renderer, std::initializer_list<ShaderProperty> needs) : _renderer(renderer) {
        auto* material = renderer ? renderer->sharedMaterial() : nullptr;
        _valid = material && std::ranges::all_of(needs, [&](auto& property) { return material->has(property); });
    }
    bool Valid() const { return _valid; }
    TProps props() const {
        auto* material = _renderer ? _renderer->sharedMaterial() : nullptr;
        return material ? TProps::read(*material) : TProps{};
    }
    void setProps(const TProps& props) {
        if (_renderer) props.write(_renderer->material());
    }

private:
    Ref<Renderer> _renderer;
    bool _valid = false;
};

/// Keywords named after an enumeration: "_DIRECTION" and Axis::Up give "_DIRECTION_UP".
template <class T> class SafeMaterialKeyword {
public:
    SafeMaterialKeyword(std::string name, std::vector<T> ignore = {})
        : _name(std::move(name)), _ignore(std::move(ignore)) {}
    std::vector<T> Values() const {
        std::vector<T> values;
        for (auto& one : enumeratorsOf<T>().declared)
            if (!ignores(T(one.value))) values.push_back(T(one.value));
        return values;
    }
    void Enable(T value, Material& material) const { set(value, material, true); }
    void Disable(T value, Material& material) const { set(value, material, false); }
    bool IsEnabled(T value, const Material& material) const {
        return !ignores(value) && material.isKeywordEnabled(keyword(value));
    }

private:
    bool ignores(T value) const { return std::ranges::find(_ignore, value) != _ignore.end(); }
    void set(T value, Material& material, bool enabled) const {
        if (!ignores(value)) material.setKeyword(keyword(value), enabled);
    }
    std::string keyword(T value) const {
        auto text = _name + "_" + std::string(enumeratorsOf<T>().name(std::int64_t(value)));
        for (auto c = _name.size(); c < text.size(); ++c)
            text[c] = char(std::toupper(static_cast<unsigned char>(text[c])));
        return text;
    }
    std::string _name;
    std::vector<T> _ignore;
};

}
