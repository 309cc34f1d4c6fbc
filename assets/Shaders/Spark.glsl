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
#ifdef COVER
    float burns = step(1.0, colour.a);
#else
    const float burns = 1.0;
#endif
    vec3 nearer = normalize(eye.xyz - middle);
    middle += burns * nearer * (0.15 + max(0.0, nearer.y) * disc.w);     // or the ground would cut it
    vec2 wide = off;
#ifdef COVER
    wide = mix(off, off * vec2(0.95, 1.45) + vec2(0, 0.55), burns);     // a flame licks upwards
#endif
    vec3 corner = middle + (wide.x * right.xyz + wide.y * up.xyz) * disc.w;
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

/// Smoke and fire are one body, however many rounds they are made of: their lumps belong to the place, and rise.
float lumps() {
    vec3 at = place * vec3(7, 4.5, 7) - vec3(0, eye.w * 5.0, 0);
    return 0.6 * noise(at) + 0.4 * noise(at * 2.3);
}
#endif

void main() {
#if defined(COVER) && defined(DISC)
    float lump = lumps();
    if (light.a > 1.0) {
        // A tongue: round where it burns, drawn out to a point that the air plays with.
        float left = light.a - 1.0, high = 0.5 + 0.5 * off.y;
        float sideways = off.x + (lump - 0.5) * 1.5 * high;
        float broad = 1.9 * sqrt(high) * pow(max(0.0, 1.0 - high), 0.85);
        float dense = 1.0 - abs(sideways) / max(broad, 0.001);
        dense += 0.25 - 0.75 * lump * (0.35 + high) - 0.9 * (1.0 - left);     // it burns down from its rim
        if (dense <= 0.0) discard;
        float cover = min(1.0, 4.0 * left) * smoothstep(0.0, 0.3, dense);
        float heat = dense * (1.25 - 0.95 * high);
        float most = max(light.r, max(light.g, light.b));
        vec3 rim = 0.9 * light.rgb * light.rgb / max(most, 0.01);     // deeper in its own colour
        vec3 burning = mix(rim, light.rgb, smoothstep(0.05, 0.4, heat));
        burning += mix(light.rgb, vec3(most), 0.75) * vec3(1.0, 0.85, 0.6) * 1.4 * smoothstep(0.35, 0.8, heat);
        shown = laidOver(burning * cover, 0.7 * cover);     // where many burn it is hottest
    } else {
        float dense = 1.0 - length(off);
        if (dense <= 0.0) discard;
        dense = 1.4 * dense - 0.8 * lump + 0.22;
        float cover = light.a * smoothstep(0.0, 0.5, dense);
        shown = laidOver(light.rgb * cover, cover);
    }
#elif defined(COVER)
    float cover = light.a * smoothstep(1.0, 0.55, length(off));
    shown = laidOver(light.rgb * cover, cover);
#else
    vec4 seen = light * pow(max(0.0, 1.0 - length(off)), 2.5);
    shown = added(seen.rgb, min(1.0, 5.0 * seen.a));
#endif
}

#endif
