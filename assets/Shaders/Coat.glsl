// A companion's coat in another colour. Fur is what is warm and not white: eyes, belly, scarf and flame stay as painted.
#pragma color _Fur ffffff
#pragma color _Skin ffffff00

#ifdef VERTEX
void paint(inout vec3 colour, bool shines) {
    if (shines)
        return;
    float most = max(colour.r, max(colour.g, colour.b)), least = min(colour.r, min(colour.g, colour.b));
    float warm = step(colour.b, colour.g) * step(colour.g, colour.r) * smoothstep(0.12, 0.2, colour.g / colour.r);   // a red scarf is redder
    float fur = warm * smoothstep(0.55, 0.75, 1.0 - least / most);
    float light = dot(colour, vec3(0.45, 0.45, 0.1));
    colour = mix(colour * mix(vec3(1), linear(_Skin.rgb) * 2.0, _Skin.a * smoothstep(0.35, 0.15, most)), linear(_Fur.rgb) * light * 4.0, fur);
}
#else
void cut(inout vec4 light) {}
#endif
#include "Body.glsl"
