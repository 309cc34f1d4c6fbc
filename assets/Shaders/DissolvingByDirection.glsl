// Along one axis of the object, from its far end; _Inverse: from the near one.
#include "Dissolving.glsl"
#pragma float _Object_Origin 0
#pragma float _Object_Height 1
#pragma float _DIRECTION_AXIS 1
#pragma float _Inverse 0
#pragma keyword _DIRECTION_AXIS_X
#pragma keyword _DIRECTION_AXIS_Y
#pragma keyword _DIRECTION_AXIS_Z

#ifdef FRAGMENT
float whenItGoes() {
    // Things stand on their origin, but their middle is above it.
#if defined(_DIRECTION_AXIS_X)
    float at = upright.x + 0.5 * _Object_Height;
#elif defined(_DIRECTION_AXIS_Z)
    float at = upright.z + 0.5 * _Object_Height;
#else
    float at = upright.y;
#endif
    at = clamp((at - _Object_Origin) / max(_Object_Height, 0.001) + 0.08 * (noise(own * 14.0) - 0.5), 0.0, 1.0);
    return _Inverse > 0.5 ? at : 1.0 - at;
}
#endif
