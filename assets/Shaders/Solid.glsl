// Pieces, figures and tools as they are painted.
#pragma color _Color ffffff
#pragma color _Tint ffffff

void paint(inout vec3 colour, bool shines) {
    colour *= linear(_Color.rgb) * linear(_Tint.rgb);
}
void cut(inout vec4 light) {}
#include "Body.glsl"
