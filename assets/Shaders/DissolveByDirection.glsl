// A body that comes or goes.
#include "DissolvingByDirection.glsl"
#pragma color _Color ffffff

#ifdef VERTEX
void paint(inout vec3 colour, bool shines) { colour *= linear(_Color.rgb); }
#else
void cut(inout vec4 light) { dissolve(whenItGoes(), light); }
#endif
#include "Body.glsl"
