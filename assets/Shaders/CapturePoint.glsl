// A round of stone with a fire: what shines in it has the colour of whom it belongs to.
#pragma color _Color ffb347
#pragma texture _Texture
#pragma lights _Color

#ifdef VERTEX
void paint(inout vec3 colour, bool shines) {
    // What shines is five times as bright: only a dim and deep colour still tells whose it is.
    if (shines) {
        float heart = smoothstep(0.35, 0.9, dot(colour, vec3(0.33)));
        colour = mix(pow(linear(_Color.rgb), vec3(1.5)) * 0.3, vec3(0.5), 0.5 * heart);
    }
}
#else
void cut(inout vec4 light) { light.rgb *= texture(_Texture, own.xz + 0.5).rgb; }
#endif
#include "Body.glsl"
