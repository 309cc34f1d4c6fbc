// What every shader may ask about the picture; the fields are those of graphics::FrameBlock.
layout(std140) uniform Frame {
    mat4 view;                      // world to clip
    mat4 unview;                    // clip to world
    mat4 sunView, sunTilt;          // world to shadow map, 0 to 1; the same for normals
    vec4 eye;                       // w: seconds
    vec4 right, up;                 // of the picture
    vec4 middle;                    // where the fog is thinnest
    vec4 towardsSun, sun;           // w: how bright flames burn
    vec4 sky, ground;               // the fill light from above and below
    vec4 front;                     // on figures, from where one looks; w: how much more their outlines shine
    vec4 fog;
    vec4 fogByPlace, fogByEye;      // from, to, most
    vec4 horizon, haze, zenith;     // the backdrop
    vec4 leaves;                    // what grass and trees turn to; w: how much
    vec4 blur;                      // from, to, whether; w: whether the rim is dimmed
    vec4 pixels;                    // of the picture: width, height
    vec4 shade;                     // towards the left, above, right and below
    vec4 lampCount, lampPlaces[4], lamps[4];
};

float fade(vec4 span, float at) { return span.z * smoothstep(span.x, span.y, at); }
float away(vec3 place) { return fade(blur, distance(place, eye.xyz)); }

vec3 linear(vec3 c) { return mix(c / 12.92, pow((c + 0.055) / 1.055, vec3(2.4)), step(0.04045, c)); }

/// From light to what a screen shows: the edges dimmed, brightness rolled off, sRGB.
vec3 shownAs(vec3 c, vec2 at) {
    vec2 off = at * 2.0 - 1.0;
    float kept = 1.0 - blur.w * 0.35 * clamp(dot(off * off, vec2(0.9, 0.6)) - 0.35, 0.0, 1.0);
    vec4 near = smoothstep(0.3, 0.0, vec4(at.x, 1.0 - at.y, 1.0 - at.x, at.y));
    vec4 dimmed = 1.0 - blur.w * shade * near;
    kept *= dimmed.x * dimmed.y * dimmed.z * dimmed.w;
    c *= mix(kept, 1.0, smoothstep(0.8, 1.6, max(c.r, c.g)));      // what burns isn't shaded
    c = mix(c, 0.55 + 0.45 * (1.0 - exp((0.55 - c) / 0.45)), step(0.55, c));
    return mix(c * 12.92, 1.055 * pow(c, vec3(1.0 / 2.4)) - 0.055, step(0.0031308, c));
}

#ifdef FRAGMENT
/// Where the picture holds light, the last pass does this for all of it. At the edges of thin surfaces values are
/// guessed beyond their ends: light or distance below nothing would become a spot in the softened picture.
vec4 finished(vec4 light) {
    light = clamp(light, vec4(0), vec4(vec3(100), 1));
#ifdef LIGHT
    return light;
#else
    return vec4(shownAs(light.rgb, gl_FragCoord.xy / pixels.xy), 1);
#endif
}

const vec3 dark = vec3(0.05), bright = vec3(0.48);     // what may lie behind

/// Light that is added; sharp: it stays so where the distance is softened. Blended with ONE, ONE_MINUS_SRC_COLOR where the
/// picture holds colours: that keeps white white, and comes near the truth over dark and bright.
vec4 added(vec3 light, float sharp) {
#ifdef LIGHT
    return vec4(light, sharp);
#else
    vec2 at = gl_FragCoord.xy / pixels.xy;
    if (blur.w < 0.5)       // nothing may lie behind
        light = shownAs(light, at);
    else {
        vec3 ground = shownAs(dark, at), sky = shownAs(bright, at);
        light = 0.5 * ((shownAs(light + dark, at) - ground) / (1.0 - ground) + (shownAs(light + bright, at) - sky) / (1.0 - sky));
    }
    return vec4(light, max(light.r, max(light.g, light.b)));
#endif
}

/// What is laid over the picture and hides a part of what lies behind. Blended with ONE, ONE_MINUS_SRC_ALPHA. In a
/// picture of colours the line through what happens to a dark and to a bright background comes near it.
vec4 laidOver(vec3 light, float cover) {
#ifdef LIGHT
    return vec4(light, cover);
#else
    vec2 at = gl_FragCoord.xy / pixels.xy;
    if (blur.w < 0.5) {     // nothing may lie behind
        light = shownAs(light, at);
        return vec4(light, max(cover, max(light.r, max(light.g, light.b))));
    }
    vec3 ground = shownAs(dark, at), sky = shownAs(bright, at);
    vec3 low = shownAs(light + (1.0 - cover) * dark, at), high = shownAs(light + (1.0 - cover) * bright, at);
    float kept = dot(high - low, vec3(1)) / dot(sky - ground, vec3(1));
    return vec4((low + high - kept * (ground + sky)) * 0.5, 1.0 - kept);
#endif
}
#endif

float chance(vec3 p) {
    p = fract(p * 0.3183099 + vec3(0.71, 0.113, 0.419));
    p *= 17.0;
    return fract(p.x * p.y * p.z * (p.x + p.y + p.z));
}

/// Soft lumps, 0 to 1, one unit apart.
float noise(vec3 p) {
    vec3 i = floor(p), f = fract(p);
    f = f * f * (3.0 - 2.0 * f);
    return mix(mix(mix(chance(i), chance(i + vec3(1, 0, 0)), f.x), mix(chance(i + vec3(0, 1, 0)), chance(i + vec3(1, 1, 0)), f.x), f.y),
               mix(mix(chance(i + vec3(0, 0, 1)), chance(i + vec3(1, 0, 1)), f.x), mix(chance(i + vec3(0, 1, 1)), chance(i + vec3(1)), f.x), f.y), f.z);
}
