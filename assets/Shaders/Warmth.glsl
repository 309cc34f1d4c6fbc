// What a small flame gives to the ground below it.
#pragma queue ground
#pragma color _Color ffa03c2a

#ifdef FRAGMENT
vec4 painted() {
    float away = length(own.xz * 2.0);
    float near = max(0.0, 1.0 - away);
    return vec4(linear(_Color.rgb) * 1.4, _Color.a * min(1.0, 2.0 * sun.w) * near * smoothstep(0.12, 0.42, away));
}
#endif
#include "Flat.glsl"
