// The ring under who is chosen; its colours run round it.
#pragma queue ground
#pragma float _Alpha 1
#pragma color _Color ffffff
#pragma strip _Gradient
#pragma float _Circle_Size 0.85
#pragma float _Border_Size 0.1
#pragma float _Speed 0

#ifdef FRAGMENT
vec4 painted() {
    vec2 p = own.xz * 2.0;
    float away = length(p), soft = fwidth(away) + 0.02;
    float round = abs(fract(atan(p.y, p.x) / 6.2831853 + eye.w * _Speed * 0.25) * 2.0 - 1.0);    // there and back: no seam
    vec4 colour = _Color * strip(_Gradient, round);
    float ring = min(_Circle_Size - away, away - _Circle_Size + _Border_Size);
    float glow = 0.45 * pow(max(0.0, 1.0 + ring / 0.22), 3.0) * step(ring, 0.0);
    float cover = clamp(max(0.5 + ring / soft, glow), 0.0, 1.0);
    return vec4(linear(colour.rgb) * 1.3, colour.a * _Alpha * cover);
}
#endif
#include "Flat.glsl"
