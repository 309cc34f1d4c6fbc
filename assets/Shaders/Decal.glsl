// A picture that lies on the ground.
#pragma queue ground
#pragma color _Color ffffff
#pragma texture _Texture

#ifdef FRAGMENT
vec4 painted() {
    vec4 colour = texture(_Texture, vec2(own.x, -own.z) + 0.5);
    return vec4(linear(colour.rgb) * linear(_Color.rgb), colour.a * _Color.a);
}
#endif
#include "Flat.glsl"
