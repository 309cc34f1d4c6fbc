// A figure that isn't there yet.
#include "DissolvingByDirection.glsl"
#include "Ghostly.glsl"
#include "Body.glsl"
