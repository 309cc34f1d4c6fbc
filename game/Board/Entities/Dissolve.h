#pragma once

#include "engine/graphics/Renderer.h"
#include "engine/motion/Tween.h"

namespace tindlewick::entities {

ENUM(DissolveAxis, std::int32_t, X = 0, Y, Z)

/// How something appears or vanishes: with which material, how fast, and, where that sweeps over it, along which axis.
struct DissolveParams {
    Asset<Material> material;
    DissolveAxis axis = DissolveAxis::Y;
    bool inverse = false;
    float duration = 1;
    Ease easing = Ease::Linear;
    FIELDS(material, axis, inverse, duration, easing)
};

/// Lets a figure and what it holds appear and vanish. Once it is all there, it has its own materials again.
class Dissolve : public Component {
public:
    using Given = std::optional<DissolveParams>;    ///< none: its own
    Task<> Show(Given figure = {}, Given things = {});
    Task<> Hide(Given figure = {}, Given things = {});
    void Apply(float amount, Given figure = {}, Given things = {});    ///< at once: 0 is all there, 1 gone
    void Clear();                                                      ///< its own materials again
    void AddChild(Ref<Dissolve> child) { _children.push_back(child); }
    void RemoveChild(Ref<Dissolve> child) { std::erase(_children, child); }

private:
    struct Kind {
        std::vector<Ref<Renderer>> renderers;
        DissolveParams params;
    };
    Kind kindOf(bool isFigure, const Given& given) const;
    void put(const Kind& kind, float amount);
    static IPromise fade(const Kind& kind, float amount);
    Task<> Run(bool shows, Given figure, Given things);

    DissolveParams _figure, _things;
    float _thingsStart = 0.3f;    // of the figure's time: what it holds follows later
    FIELDS(_figure, _things, _thingsStart)

    std::vector<Ref<Dissolve>> _children;                                 // a commander's companion
    std::vector<std::pair<Ref<Renderer>, Pin<const Material>>> _usual;    // what those wear that dissolve now
    Latest _running;
};

}
