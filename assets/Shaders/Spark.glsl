// Light that is added to what lies behind: glows, trails, sparks. COVER: smoke and strings, which hide it instead.
// DISC: rounds that face the eye, made of their middle and radius.
#ifdef VERTEX

layout(location = 1) in vec4 colour;    // a: keeps what it covers sharp; of a cover how much it hides
out vec4 light;
out vec2 off;

#ifdef DISC

layout(location = 0) in vec4 disc;      // w: radius

void main() {
    off = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
    vec3 place = disc.xyz;
#ifndef COVER
    vec3 nearer = normalize(eye.xyz - place);
    place += nearer * (0.15 + max(0.0, nearer.y) * disc.w);     // or the ground would cut it
#endif
    gl_Position = view * vec4(place + (off.x * right.xyz + off.y * up.xyz) * disc.w, 1);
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

void main() {
#ifdef COVER
    float cover = light.a * smoothstep(1.0, 0.55, length(off));
    shown = laidOver(light.rgb * cover, cover);
#else
    vec4 seen = light * pow(max(0.0, 1.0 - length(off)), 2.5);
    shown = added(seen.rgb, min(1.0, 5.0 * seen.a));
#endif
}

#endif
