// In lumps, all over the body.
#include "Dissolving.glsl"
#pragma float _Noise_Scale 9

#ifdef FRAGMENT
float whenItGoes() { return clamp((noise(own * _Noise_Scale) * 0.7 + noise(own * _Noise_Scale * 2.7) * 0.3 - 0.2) / 0.6, 0.0, 1.0); }
#endif
