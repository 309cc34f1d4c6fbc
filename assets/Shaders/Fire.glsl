// A tongue of fire. It stands on its foot, reaches along its way and turns towards the eye. The shells of all tongues are
// painted first, then their bodies, then their white hearts: where they meet, they are one fire.
#ifdef VERTEX

layout(location = 0) in vec4 foot;      // w: radius
layout(location = 1) in vec4 tip;       // w: its own number, so that no two burn alike
layout(location = 2) in vec4 colour;    // a: how much of it burns
out vec2 place;                         // -1 to 1 across, 0 to 1 along
flat out vec4 own;
flat out vec2 self;

void main() {
    place = vec2(float(gl_VertexID & 1) * 2.0 - 1.0, gl_VertexID >> 1);
    vec3 along = tip.xyz - foot.xyz, nearer = normalize(eye.xyz - foot.xyz);
    vec3 across = cross(along, nearer);
    across *= 1.5 * foot.w / max(length(across), 0.001);
    vec3 corner = foot.xyz + nearer * foot.w * 0.8 + along * (place.y + 0.1) + across * place.x;    // or the ground would cut it
    gl_Position = view * vec4(corner, 1);
    own = colour;
    self = vec2(tip.w, length(along) / foot.w);
}

#else

in vec2 place;
flat in vec4 own;
flat in vec2 self;
out vec4 shown;

uniform vec2 layer;    // 0: shell, 1: body, 2: heart

// How far inside of a flame with a few corners, as the candles' flames have them; in its own width.
float inside(vec2 p, float size) {
    p /= size;
    float wide = p.y < 0.24 ? mix(0.3, 0.66, p.y / 0.24) : p.y < 0.56 ? mix(0.66, 0.4, (p.y - 0.24) / 0.32)
                                                                      : 0.4 * (1.0 - p.y) / 0.44;
    return p.y < 0.0 || p.y > 1.0 ? -1.0 : (wide - abs(p.x)) * size;
}

void main() {
    float seconds = eye.w, way = self.x * 6.3;
    vec2 p = vec2(place.x, place.y - 0.04);
    p.x += (0.3 * sin(way * 2.0) + 0.2 * sin(seconds * 7.0 + way) + 0.08 * sin(seconds * 17.0 + way * 3.0)) * p.y * p.y;
    float burns = 0.35 + 0.65 * own.a;    // it dwindles towards its end
    float size = burns * (layer.x < 0.5 ? 0.96 : layer.x < 1.5 ? 0.74 : 0.46 * own.a);
    float deep = inside(p - vec2(0, 0.035 * layer.x), size);
    float soft = fwidth(p.x) * 0.75 + (layer.x < 0.5 ? 0.12 : layer.x < 1.5 ? 0.08 : 0.1);    // heat has no edge
    float there = smoothstep(-fwidth(p.x) * 0.75, soft, deep) * smoothstep(0.0, 0.2, own.a);
    if (there <= 0.0) discard;

    // From its own colour at the edge to white in the very heart, and darker towards the tip: each keeps its shape among
    // the others.
    vec3 c = own.rgb;
    float most = max(c.r, max(c.g, c.b)), least = min(c.r, min(c.g, c.b));
    vec3 edge = c * mix(vec3(1), c / max(most, 0.01), 0.6) * mix(1.1, 0.75, p.y);
    vec3 warm = c + (most - c) * mix(vec3(0.25), vec3(0.02), equal(c, vec3(least)));
    vec3 hot = c + (most - c) * mix(vec3(0.5), vec3(0.06), equal(c, vec3(least)));
    float heat = smoothstep(0.0, 0.34, deep) * (1.0 - 0.6 * smoothstep(0.3, 0.8, p.y));
    vec3 light = layer.x < 0.5 ? edge : layer.x < 1.5 ? mix(warm, hot * 1.1, heat)
                                                      : mix(hot * 1.15, hot + most * vec3(0.5, 0.55, 0.5), smoothstep(0.1, 0.26, deep));
    shown = laidOver(light * there, there * 0.95);
}

#endif
