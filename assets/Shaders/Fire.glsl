// A fire: many tongues, and one body with one outline. Each tongue adds its heat to what is around it, and how hot a place
// is says what colour it has. A tongue is a gem with flat sides, and so the whole has the corners of the candles' flames.
uniform highp sampler2D numbers;        // of each tongue: foot and way; how slender it is, how far its tip bends; its light

#ifdef VERTEX

layout(location = 0) in vec4 at;        // w: where its tongues are
layout(location = 1) in vec4 span;
layout(location = 2) in vec4 count;     // y: how much nearer it is drawn than its middle
out vec2 place;
flat out ivec2 tongues;

void main() {
    place = vec2((gl_VertexID & 1) == 0 ? span.x : span.z, gl_VertexID < 2 ? span.y : span.w);
    vec3 corner = at.xyz + right.xyz * place.x + up.xyz * place.y;
    gl_Position = view * vec4(corner + normalize(eye.xyz - corner) * count.y, 1);
    tongues = ivec2(at.w, count.x);
}

#else

in vec2 place;
flat in ivec2 tongues;
out vec4 shown;

vec4 numberAt(int at) { return texelFetch(numbers, ivec2(at % 192, at / 192), 0); }

void main() {
    float heat = 0.0, lit = 0.0;
    vec3 c = vec3(0);
    for (int i = 0; i < tongues.y; ++i) {
        vec4 way = numberAt(tongues.x + i * 3);
        vec2 off = place - way.xy;
        float along = dot(off, way.zw);
        if (along < -0.1 || along > 1.0) continue;
        vec4 shape = numberAt(tongues.x + i * 3 + 1);
        float across = (off.x * way.w - off.y * way.z) * shape.x + shape.y * along * along;
        float deep = min(along * 3.5 + 0.35, (1.0 - along) * 1.35) - abs(across);
        if (deep <= 0.0) continue;
        vec4 light = numberAt(tongues.x + i * 3 + 2);
        deep *= light.a;
        heat += deep, lit += deep;
        c += light.rgb * deep;
    }
    float soft = fwidth(heat);
    if (heat <= 0.1) discard;
    c /= lit;

    float most = max(c.r, max(c.g, c.b)), least = min(c.r, min(c.g, c.b));
    vec3 edge = c * mix(vec3(1), c / max(most, 0.01), 0.35);
    vec3 warm = c + (most - c) * mix(vec3(0.25), vec3(0.02), equal(c, vec3(least)));
    vec3 hot = c + (most - c) * mix(vec3(0.5), vec3(0.06), equal(c, vec3(least)));
    vec3 white = hot + most * vec3(0.5, 0.55, 0.5);
    vec3 light = mix(edge, warm, smoothstep(0.1, 0.6, heat));       // heat has no rim, but a heart
    light = mix(light, hot * 1.15, smoothstep(-soft, soft + 0.15, heat - 0.85));
    light = mix(light, white, smoothstep(-soft, soft + 0.3, heat - 1.6));
    vec2 slope = vec2(dFdx(heat), dFdy(heat));
    light *= 1.0 + 0.12 * dot(slope / max(length(slope), 1e-5), vec2(0.5, -0.85));    // flat sides, as of the candles
    float there = smoothstep(0.1, 0.14 + 2.0 * soft, heat);
    shown = laidOver(light * there, there * mix(0.5, 0.97, smoothstep(0.1, 0.9, heat)));     // one sees through its edges
}

#endif
