// Light that falls on the ground from somewhere above it: nearly even in its middle, gone at its rim.
#pragma queue ground
#pragma color _Color f0c95026

#ifdef FRAGMENT
vec4 painted() {
    float near = 1.0 - smoothstep(0.1, 1.0, length(own.xz * 2.0));
    return vec4(linear(_Color.rgb) * 1.3, _Color.a * near);
}
#endif
#include "Flat.glsl"
