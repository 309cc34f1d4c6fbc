// What a flame gives to all around it: gold that lies over it and over whoever carries it, and burns nothing out to white.
vec4 shade(vec4 color, vec2 at) {
    float near = max(0., 1. - length(at - 0.5) * 2.);
    float flicker = 0.93 + 0.07 * sin(seconds * 9.1) * sin(seconds * 5.3 + 1.);
    float light = 1.1 * near * near * near * (1. - 0.6 * smoothstep(0.74, 0.93, near)) * flicker;
    return vec4(color.rgb * light, 0.62 * light);
}
