// A flame in the dark: its wick, what it lights, and sparks that rise from it.
#include "Full.glsl"
#ifndef VERTEX

uniform vec2 screen;    // in pixels
uniform vec2 foot;      // of the flame, in heights of the screen from its lower middle
uniform vec2 time;      // seconds; height of the flame, in heights of the screen
out vec4 shown;

// The flame of the icons, its foot at 0 and 1 high.
const vec2 outline[35] = vec2[](
    vec2(0.000, 1.000), vec2(0.020, 0.934), vec2(0.052, 0.869), vec2(0.091, 0.804), vec2(0.135, 0.738),
    vec2(0.179, 0.669), vec2(0.219, 0.595), vec2(0.252, 0.515), vec2(0.275, 0.428), vec2(0.283, 0.332),
    vec2(0.274, 0.246), vec2(0.245, 0.166), vec2(0.200, 0.097), vec2(0.142, 0.044), vec2(0.073, 0.011),
    vec2(0.000, 0.000), vec2(-0.073, 0.011), vec2(-0.142, 0.044), vec2(-0.200, 0.097), vec2(-0.245, 0.166),
    vec2(-0.274, 0.246), vec2(-0.283, 0.332), vec2(-0.276, 0.405), vec2(-0.256, 0.467), vec2(-0.228, 0.523),
    vec2(-0.198, 0.578), vec2(-0.169, 0.638), vec2(-0.146, 0.709), vec2(-0.099, 0.668), vec2(-0.071, 0.625),
    vec2(-0.057, 0.579), vec2(-0.027, 0.651), vec2(-0.008, 0.729), vec2(0.003, 0.814), vec2(0.006, 0.905));

float noise(float x) {
    float cell = floor(x), along = smoothstep(0.0, 1.0, x - cell);
    return mix(fract(sin(cell * 12.9898) * 43758.5453), fract(sin((cell + 1.0) * 12.9898) * 43758.5453), along);
}

// Distance to the outline, negative inside.
float flame(vec2 p) {
    float nearest = 1e9, side = 1.0;
    vec2 from = outline[outline.length() - 1];
    for (int i = 0; i < outline.length(); ++i) {
        vec2 to = outline[i], edge = to - from, off = p - from;
        vec2 away = off - edge * clamp(dot(off, edge) / dot(edge, edge), 0.0, 1.0);
        nearest = min(nearest, dot(away, away));
        bvec3 crossing = bvec3(p.y >= from.y, p.y < to.y, edge.x * off.y > edge.y * off.x);
        if (all(crossing) || all(not(crossing))) side = -side;
        from = to;
    }
    return side * sqrt(nearest);
}

void main() {
    float now = time.x, size = time.y;
    vec2 p = (vec2((at.x - 0.5) * screen.x / screen.y, at.y) - foot) / size;
    float pixel = 1.0 / (screen.y * size);
    float breath = 0.92 + 0.16 * noise(now * 5.0);

    // The night, lighter where the flame reaches.
    vec2 heart = p - vec2(0, 0.38);
    float far = length(heart * vec2(0.75, 1.0));
    vec3 c = mix(vec3(0.010, 0.019, 0.027), vec3(0.050, 0.085, 0.105), exp(-far * 0.6));
    c += vec3(1.0, 0.46, 0.13) * breath * (0.26 * exp(-far * 2.4) + 0.085 * exp(-far * 0.9));

    vec2 w = p - vec2(0.014 * sin(p.y * 16.0), 0);
    float wick = smoothstep(pixel, -pixel, max(abs(w.x) - 0.012 + 0.02 * w.y, abs(w.y + 0.02) - 0.11));
    vec3 ember = mix(vec3(0.16, 0.07, 0.03), vec3(1.0, 0.42, 0.10), smoothstep(0.0, 0.09, p.y));

    if (abs(p.x) < 1.0 && p.y > -0.6 && p.y < 1.7) {
        float lift = max(p.y, 0.0);
        float sway = (noise(now * 1.7 - lift * 0.8) - 0.5) * 0.20 + (noise(now * 4.3 - lift * 1.9 + 40.0) - 0.5) * 0.09;
        vec2 q = vec2(p.x - sway * lift * lift, p.y / (0.95 + 0.10 * noise(now * 3.1 + 9.0)));
        float outer = flame(q);
        c += vec3(1.0, 0.50, 0.15) * 0.42 * breath * exp(-max(outer, 0.0) * 9.0);
        c = mix(c, ember, wick);
        float foot = smoothstep(-0.01, 0.16, q.y);
        c = mix(c, mix(vec3(1.0, 0.64, 0.21), vec3(0.96, 0.36, 0.11), smoothstep(0.2, 1.0, q.y)),
                smoothstep(pixel, -pixel, outer) * mix(0.35, 1.0, foot));
        float inner = flame((q - vec2(0.004, 0.035)) / 0.68) * 0.68;
        c = mix(c, mix(vec3(1.0, 0.87, 0.52), vec3(1.0, 0.71, 0.27), smoothstep(0.1, 0.7, q.y)),
                smoothstep(pixel, -pixel, inner) * foot);
        float core = flame((q - vec2(0.0, 0.06)) / 0.40) * 0.40;
        c = mix(c, vec3(1.0, 0.97, 0.87), smoothstep(pixel, -pixel, core) * foot);
        c = mix(c, ember, wick * 0.75 * smoothstep(0.14, 0.0, p.y));
    }

    // Sparks.
    for (float i = 0.0; i < 9.0; ++i) {
        float age = fract(now * (0.11 + 0.05 * noise(i * 7.0)) + noise(i * 31.0 + 3.0));
        vec2 place = vec2((noise(i * 13.0) - 0.5) * 0.3 + (noise(now * 0.6 + i * 19.0) - 0.5) * age * 1.3, 0.7 + age * 1.9);
        float off = length(p - place), glow = (1.0 - age) * smoothstep(0.0, 0.12, age);
        c += vec3(1.0, 0.55, 0.20) * glow * (smoothstep(0.011, 0.005, off) + 0.25 * exp(-off * 45.0));
    }

    c += (fract(sin(dot(gl_FragCoord.xy, vec2(12.9898, 78.233))) * 43758.5453) - 0.5) / 255.0;    // no bands in the dark
    shown = vec4(c, 1);
}

#endif
