// A tongue of fire: white where it is fed, deep in its own colour towards its end, where it tears and melts into the air.
// It stands on its foot, reaches along its way and turns towards the eye.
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

float lumps(vec2 p) {
    vec2 i = floor(p), f = p - i;
    f = f * f * (3.0 - 2.0 * f);
    return mix(mix(chance(vec3(i, 0)), chance(vec3(i + vec2(1, 0), 0)), f.x),
               mix(chance(vec3(i + vec2(0, 1), 0)), chance(vec3(i + vec2(1), 0)), f.x), f.y);
}

void main() {
    float y = place.y, seconds = eye.w;
    vec2 rising = vec2(place.x * 0.9 + self.x * 17.0, y * self.y * 0.55 - seconds * 2.1 + self.x * 5.0);
    float slow = lumps(rising), quick = lumps(rising * vec2(2.2, 1.8) - vec2(0, seconds * 1.7));
    float x = place.x + (slow - 0.5) * 1.2 * y;
    float wide = 1.5 * sqrt(y) * pow(1.0 - y, 0.85);                           // a belly, drawn out to a tip
    float inside = 1.0 - abs(x) / max(wide, 0.001);
    inside -= (0.1 + 0.9 * y) * quick * 0.8 + 1.2 * (1.0 - own.a);            // it tears from its tip on
    float there = smoothstep(0.0, 0.12 + 0.45 * y, inside) * smoothstep(0.0, 0.1, y);
    if (there <= 0.0) discard;

    vec3 c = own.rgb;
    float most = max(c.r, max(c.g, c.b)), least = min(c.r, min(c.g, c.b));
    vec3 deep = c * c * (0.75 / max(most, 0.01));
    vec3 hot = c + (most - c) * mix(vec3(0.42), vec3(0.04), equal(c, vec3(least)));
    float heat = inside * 1.15 + 0.12 - 0.85 * y;
    vec3 light = mix(deep, c, smoothstep(0.0, 0.25, heat));
    light = mix(light, hot * 1.35, smoothstep(0.28, 0.6, heat));
    light = mix(light, hot * 1.8 + most * vec3(0.8, 0.75, 0.6), smoothstep(0.62, 0.95, heat));
    shown = laidOver(light * there, there * 0.85);
}

#endif
