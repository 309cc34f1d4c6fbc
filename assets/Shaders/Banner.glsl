// Cloth that goes over from one picture to another. It hangs on a flat square.
#pragma texture _From
#pragma texture _To
#pragma float _Fade 0

#ifdef VERTEX
void paint(inout vec3 colour, bool shines) {}
#else
void cut(inout vec4 light) {
    vec2 at = vec2(own.x, -own.z) + 0.5;
    vec4 colour = mix(texture(_From, at), texture(_To, at), _Fade);
    if (colour.a < 0.5)
        discard;
    light.rgb *= linear(colour.rgb);
}
#endif
#include "Body.glsl"
