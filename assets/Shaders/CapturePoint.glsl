// A round of stone with a fire: what shines in it has the colour of whom it belongs to.
#pragma color _Color ffb347
#pragma texture _Texture
#pragma lights _Color

#ifdef VERTEX
void paint(inout vec3 colour, bool shines) {
    // The heart of a flame is nearly white in every colour.
    if (shines)
        colour = mix(linear(_Color.rgb), vec3(1), 0.35 * smoothstep(0.3, 0.9, dot(colour, vec3(0.33))));
}
#else
void cut(inout vec4 light) { light.rgb *= texture(_Texture, own.xz + 0.5).rgb; }
#endif
#include "Body.glsl"
