// What a flame adds to all around it: a warm light to who carries it, and little to itself, or it would burn out to white.
vec4 shade(vec4 color, vec2 at) {
    float near = max(0., 1. - length(at - 0.5) * 2.);
    float flicker = 0.93 + 0.07 * sin(seconds * 9.1) * sin(seconds * 5.3 + 1.);
    float light = 0.55 * near * near * (1. - 0.6 * smoothstep(0.6, 0.95, near));
    return vec4(color.rgb * light * flicker, 0.);    // without cover it is added
}
