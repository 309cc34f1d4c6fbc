// A figure that isn't there yet.
#include "DissolvingByNoise.glsl"
#include "Ghostly.glsl"
#include "Body.glsl"
