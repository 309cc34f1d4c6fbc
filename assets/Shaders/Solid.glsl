// Pieces, figures and tools as they are painted.
#pragma color _Color ffffff
#pragma color _Tint ffffff
#pragma float _Lit 0
#pragma float _Veil 0
#pragma color _Outline ffffff00
#pragma keyword _VEILED

void paint(inout vec3 colour, bool shines) {
    colour *= linear(_Color.rgb) * linear(_Tint.rgb) * (shines ? 1.0 + min(_Lit, 0.0) : 1.0 + _Lit);
    colour = mix(colour, vec3(dot(colour, vec3(0.25, 0.6, 0.15))), clamp(-_Lit, 0.0, 1.0));    // in the dark there are few colours
}

/// Holes in an even grain: what stands behind shows between them, feet stay whole.
void cut(inout vec4 light) {
#if defined(_VEILED) && defined(FRAGMENT) && !defined(SHADOW)
    ivec2 at = ivec2(gl_FragCoord.xy) & 1;
    float grain = float((at.x ^ at.y) * 2 + at.y) * 0.25 + 0.125;
    if (grain < _Veil * smoothstep(0.6, 0.9, upright.y))
        discard;
#endif
}
#include "Body.glsl"
