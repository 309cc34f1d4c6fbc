// Light that is added to what lies behind: glows, trails, sparks. COVER: smoke and strings, which hide it instead.
// DISC: rounds that face the eye, made of their middle and radius.
#ifdef VERTEX

layout(location = 1) in vec4 colour;    // a: keeps what it covers sharp; of a cover how much it hides
out vec4 light;
out vec2 off;
#if defined(COVER) && defined(DISC)
out vec3 place;
#endif

#ifdef DISC

layout(location = 0) in vec4 disc;      // w: radius

void main() {
    off = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
    vec3 middle = disc.xyz;
#ifndef COVER
    vec3 nearer = normalize(eye.xyz - middle);
    middle += nearer * (0.15 + max(0.0, nearer.y) * disc.w);     // or the ground would cut it
#endif
    vec3 corner = middle + (off.x * right.xyz + off.y * up.xyz) * disc.w;
    gl_Position = view * vec4(corner, 1);
#ifdef COVER
    place = corner;
#endif
    light = colour;
}

#else

layout(location = 0) in vec3 position;
layout(location = 2) in vec2 round;     // from the middle of a soft disc, 1 at its edge

void main() {
    gl_Position = view * vec4(position, 1);
    light = colour;
    off = round;
}

#endif

#else

in vec4 light;
in vec2 off;
out vec4 shown;
#if defined(COVER) && defined(DISC)
in vec3 place;

/// Smoke is one body, however many rounds it is made of: its lumps belong to the place, and rise.
float lumps() {
    vec3 at = place * vec3(7, 4.5, 7) - vec3(0, eye.w * 5.0, 0);
    return 0.6 * noise(at) + 0.4 * noise(at * 2.3);
}
#endif

void main() {
#if defined(COVER) && defined(DISC)
    float dense = 1.0 - length(off);
    if (dense <= 0.0) discard;
    dense = 1.4 * dense - 0.8 * lumps() + 0.22;
    float cover = light.a * smoothstep(0.0, 0.5, dense);
    shown = laidOver(light.rgb * cover, cover);
#elif defined(COVER)
    float cover = light.a * smoothstep(1.0, 0.55, length(off));
    shown = laidOver(light.rgb * cover, cover);
#else
    vec4 seen = light * pow(max(0.0, 1.0 - length(off)), 2.5);
    shown = added(seen.rgb, min(1.0, 5.0 * seen.a));
#endif
}

#endif
