// What a flame adds to all around it: most to itself, and a warm rest to who carries it.
vec4 shade(vec4 color, vec2 at) {
    float near = max(0., 1. - length(at - 0.5) * 2.);
    float flicker = 0.93 + 0.07 * sin(seconds * 9.1) * sin(seconds * 5.3 + 1.);
    float light = 0.5 * near * near + 0.75 * pow(near, 7.);
    return vec4(color.rgb * light * flicker, 0.);    // without cover it is added
}
