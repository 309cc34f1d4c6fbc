// A tongue of fire, cut like a stone as all flames are: a white heart, a body of light, and a shell in its own colour.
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

// A stone of light, cut as the candles' flames are: how far inside, in its own width.
float cut(vec2 p, float size) {
    p /= size;
    float wide = p.y < 0.3 ? mix(0.22, 0.66, p.y / 0.3) : 0.66 * (1.0 - p.y) / 0.7;
    return p.y < 0.0 || p.y > 1.0 ? -1.0 : (wide - abs(p.x)) * size;
}

void main() {
    float seconds = eye.w, way = self.x * 6.3;
    vec2 p = vec2(place.x, place.y - 0.04);
    p.x += (0.16 * sin(seconds * 7.0 + way) + 0.08 * sin(seconds * 17.0 + way * 3.0)) * p.y;    // it licks
    float burns = 0.35 + 0.65 * own.a;                                        // it dwindles towards its end
    float outer = cut(p, 0.96 * burns), middle = cut(p - vec2(0, 0.03), 0.66 * burns),
          heart = cut(p - vec2(0, 0.05), 0.38 * burns * own.a);
    float soft = fwidth(p.x) * 0.75 + 0.001;
    float there = smoothstep(-soft, soft, outer) * smoothstep(0.0, 0.2, own.a);
    if (there <= 0.0) discard;

    vec3 c = own.rgb;
    float most = max(c.r, max(c.g, c.b)), least = min(c.r, min(c.g, c.b));
    vec3 deep = c * mix(vec3(1), c / max(most, 0.01), 0.7);
    vec3 hot = c + (most - c) * mix(vec3(0.5), vec3(0.08), equal(c, vec3(least)));
    // Its edges run from the tip to a corner of its belly, and from there to both sides.
    float edge = 0.12 * sin(way) * (1.0 - p.y), corner = 0.3 * burns + 0.1 * abs(p.x - edge);
    float facet = p.x < edge ? 1.12 : 0.84;
    facet *= p.y < corner ? 0.9 : 1.0;
    vec3 light = deep * facet;
    light = mix(light, hot * 1.25 * mix(1.0, facet, 0.6), smoothstep(-soft, soft, middle));
    light = mix(light, hot * 1.5 + most * vec3(0.8, 0.75, 0.6), smoothstep(-soft, soft, heart));
    shown = laidOver(light * there, there * 0.95);
}

#endif
