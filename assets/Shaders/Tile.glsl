// What a square of the board says: a rounded rectangle with a border, filled from its rim or from its middle, and a dot
// or a sign in its place.
#pragma queue ground
#pragma color _Background_Color
#pragma color _Border_Color
#pragma color _Color
#pragma color _Dot_Color
#pragma color _Dot_Border_Color
#pragma float _Rect_Radius 0
#pragma float _Rect_Size 0
#pragma float _Border_Size 0
#pragma float _Dot_Size 0
#pragma float _Dot_Border_Size 0
#pragma float _Dot_Form 0
#pragma float _Gradient_Deadzone -1
#pragma float _Gradient_Falloff 1

#ifdef FRAGMENT
vec4 over(vec4 below, vec4 colour, float share) {
    float a = colour.a * clamp(share, 0.0, 1.0), whole = a + below.a * (1.0 - a);
    return vec4(mix(below.rgb * below.a, linear(colour.rgb), a) / max(whole, 0.001), whole);
}

float toLine(vec2 p, vec2 a, vec2 b) {
    vec2 way = b - a, from = p - a;
    return length(from - way * clamp(dot(from, way) / dot(way, way), 0.0, 1.0));
}

/// How far off the sign is whose size is 1; below 0 within.
float toSign(vec2 p) {
    if (_Dot_Form < 0.5) return length(p) - 1.0;
    if (_Dot_Form < 1.5) {      // crossed swords, their hilts below
        p.x = abs(p.x);
        float blades = min(toLine(p, vec2(0), vec2(0.85, 0.85)) - 0.1, toLine(p, vec2(0), vec2(0.8, -0.8)) - 0.1);
        return min(blades, toLine(p, vec2(0.25, -0.72), vec2(0.72, -0.25)) - 0.11);
    }
    p = abs(p);
    if (_Dot_Form < 2.5) return min(max(p.x - 0.85, p.y - 0.27), max(p.y - 0.85, p.x - 0.27));
    return (sqrt(p.x + 0.001) + sqrt(p.y + 0.001) - 1.0) * 0.7;
}

vec4 painted() {
    vec2 p = abs(own.xz) * 2.0;
    float soft = fwidth(p.x) + fwidth(p.y);
    float size = _Rect_Size, radius = min(_Rect_Radius, 1.0) * size;
    vec2 corner = p - (size - radius);
    float off = length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0) - radius;      // below 0 inside
    float inside = 0.5 - off / soft;

    vec4 colour = over(vec4(0), _Background_Color, 0.5 - (max(p.x, p.y) - 1.0) / soft);
    float filled = clamp((1.0 + off / max(size, 0.001) - _Gradient_Deadzone) / max(_Gradient_Falloff, 0.001), 0.0, 1.0);
    colour = over(colour, _Color, min(inside, 1.0) * filled);
    if (_Border_Size > 0.0)
        colour = over(colour, _Border_Color, min(inside, 0.5 + (off + _Border_Size) / soft));
    if (_Dot_Size > 0.0) {
        vec2 upwards = sign(vec2(dFdx(own.z), dFdy(own.x)));      // each side looks from its own end of the board
        float away = toSign(own.zx * 2.0 * upwards / _Dot_Size) * _Dot_Size;
        colour = over(colour, _Dot_Border_Color, 0.5 - (away - _Dot_Border_Size) / soft);
        colour = over(colour, _Dot_Color, 0.5 - away / soft);
    }
    return colour;
}
#endif
#include "Flat.glsl"
