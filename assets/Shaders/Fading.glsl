// A bust that ends softly instead of at the edge of its picture: below and at both sides.
#pragma float _Below 0.26
#pragma float _Beside 0.1

vec4 shade(vec4 color, vec2 at) {
    float kept = smoothstep(0.0, _Below, 1.0 - at.y) * smoothstep(0.0, _Beside, min(at.x, 1.0 - at.x));
    return color * kept;
}
