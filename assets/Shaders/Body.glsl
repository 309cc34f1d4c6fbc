// All that stands in the world. Normals are flat, so the corners of a triangle know all of its light; the fragments only
// weigh what the sun adds with its shadow. Whoever includes this says before, what its material does:
//     void paint(inout vec3 colour, bool shines)      of a corner
//     void cut(inout vec4 light)                      of a pixel: it may discard
// GHOST: what lies behind shows through; the alpha of `light` is its cover then, `facing` how much a pixel looks at the eye.
// SHADOW: depth only. ROUND: no shadow map.
// OUTLINE: a little wider and farther away, in one dark colour: what of it is seen parts a figure from whoever stands behind.

#if defined(OUTLINE) && !defined(_Outline)
#define _Outline vec4(0)
#endif

#ifdef VERTEX

uniform lowp sampler2D palette;
layout(location = 1) in vec4 normal;    // w: joint, or how far a flame sways, or below 0 a plant
layout(location = 2) in vec4 tint;      // colour as shown, or column and row of the palette; a: how much of the sky it sees
out vec4 still;                         // all but the sun; a: how much the distance softens it
out vec4 sunny;                         // what the sun adds; a: how near an edge is that gleams in the light of a fire
out vec3 shadowPlace;
flat out vec2 slope;                    // how the surface's depth grows across the shadow map

/// From high above one sees shoulders and helmets first. There cloth is all in the colour of its side, steel leans to it, and
/// of gold only what looks up takes it on: brims and crests keep theirs, as do skin, hair, beards, wood and flames. Columns
/// as in the palette of the figures.
float livery(int column) {
    if (column == 6 || column == 7 || column == 10)
        return 0.95;
    if (column == 11 || column == 12)
        return 0.4;
    if (column >= 15 && column < 18)
        return mix(0.6, 0.85, smoothstep(0.0, 0.5, normal.y));
    return column == 18 || column == 19 ? 0.9 * smoothstep(0.2, 0.35, normal.y) : 0.0;
}

void main() {
    bool figure = (instance.y & 0x100u) != 0u, skinned = (instance.y & 0x200u) != 0u;
    mat3x4 rows = matrixAt(int(instance.x) + (skinned ? 1 + int(normal.w * 127.0 + 0.5) : 0));
    vec3 place = vec4(position, 1) * rows;
    float sway = figure ? tint.b : skinned ? 0.0 : normal.w;
    if (sway > 0.0) {       // flames live: the tip most
        float t = eye.w * 7.0 + float(instance.w) + (place.x + place.z) * 3.0;
        float height = sway * 0.5 * length(vec3(rows[0].y, rows[1].y, rows[2].y));
        place += height * vec3(0.16 * sin(t) + 0.07 * sin(t * 2.7), 0.13 * sin(t * 1.7 + 1.0), 0.16 * cos(t * 1.3));
    }
    if (sway < 0.0) {       // gusts run over the trees
        float gust = 0.6 + 0.4 * sin(eye.w * 0.37 + place.x * 0.11), t = eye.w * 1.3 + place.x * 0.5 + place.z * 0.3;
        place.xz += sway * sway * gust * (vec2(0.05, 0.11) + vec2(0.07, 0.09) * sin(vec2(t * 0.8, t)));
    }
    begin(place, skinned);
#ifdef SHADOW
    gl_Position = vec4((sunView * vec4(place, 1)).xyz * 2.0 - 1.0, 1);
    return;
#endif
    vec3 n = normalize(vec4(normal.xyz, 0) * rows);
#ifdef OUTLINE
    vec4 edge = _Outline;
    gl_Position = view * vec4(place + normalize(place - eye.xyz) * 0.3, 1);
    vec2 aside = (mat3(view) * n).xy * pixels.xy;
    if (skinned) {      // from the middle of the figure: flat faces would come apart at their edges
        mat3x4 root = matrixAt(int(instance.x));
        vec3 foot = vec3(root[0].w, root[1].w, root[2].w);
        vec4 low = view * vec4(foot + up.xyz * 0.3, 1), high = view * vec4(foot + up.xyz * 1.0, 1);
        vec2 at = gl_Position.xy / gl_Position.w, from = low.xy / low.w, spine = high.xy / high.w - from;
        aside = (at - from - spine * clamp(dot(at - from, spine) / dot(spine, spine), 0.0, 1.0)) * pixels.xy;
    }
    float counts = smoothstep(0.86, 1.0, edge.a);    // who is chosen, or aimed at
    float wide = mix(0.003, 0.0095, counts) * pixels.y * smoothstep(16.0, 40.0, distance(place, eye.xyz));    // close by, they are told apart anyway
    gl_Position.xy += aside / max(length(aside), 0.001) * wide * 2.0 / pixels.xy * gl_Position.w;
    still = vec4(mix(vec3(0.006, 0.009, 0.018), linear(edge.rgb), edge.a), away(place)), sunny = vec4(0), shadowPlace = vec3(0), slope = vec2(0);
    return;
#endif
    gl_Position = view * vec4(place, 1);
    vec3 colour = linear(tint.rgb);
    vec3 towardsEye = normalize(eye.xyz - place), faced = vec3(0);
    float flame = 5.0, shines = step(tint.a, 0.0), worn = 0.0;    // how much of his side's colour he wears here
    if (figure) {
        ivec2 swatch = ivec2(tint.xy * 255.0 + 0.5) + ivec2(0, instance.y & 0xffu);
        vec4 found = texelFetch(palette, swatch, 0);
        shines = 1.0 - found.a;
        float heat = smoothstep(0.1, 0.6, found.b);    // white at the foot, orange at the tip
        flame = mix(2.3, 3.5, heat);
        found.gb *= mix(vec2(0.8, 0.4), vec2(1), max(heat, 1.0 - shines));
        colour = found.rgb;
        if (skinned)
            worn = livery(swatch.x) * smoothstep(16.0, 40.0, distance(place, eye.xyz));
        if (worn > 0.0) {
            vec3 own = texelFetch(palette, ivec2(0, instance.y & 0xffu), 0).rgb;
            float light = dot(colour, vec3(0.25, 0.6, 0.15));
            colour = mix(colour, mix(own * mix(0.4, 1.2, smoothstep(0.0, 0.4, light)), vec3(1), 0.2 * smoothstep(0.6, 1.0, light)), worn);
        }
    }
    if (!figure && !skinned && leaves.a > 0.0) {    // the season
        float green = colour.g - max(colour.r, colour.b), much = smoothstep(0.0, 0.25 * colour.g, green) * leaves.a;
        colour = mix(colour, leaves.rgb * colour.g * 3.0, much);
    }
    if (!skinned && (instance.y & 0x500u) != 0u) {      // what they hold: from afar its gold and its fire would be noise
        float far = smoothstep(16.0, 40.0, distance(place, eye.xyz));
        colour = mix(colour, vec3(dot(colour, vec3(0.25, 0.6, 0.15))), 0.5 * far) * (1.0 - 0.4 * far);
        flame = mix(flame, 1.4, far);
    }
    uint side = skinned && !figure ? instance.y & 0xffu : 0u;
    if (side > 0u && shines < 0.5) {    // what he wears takes on the colours of his side; only gold stays gold
        vec3 own = side == 1u ? vec3(0.014, 0.133, 0.434) : vec3(0.604, 0.023, 0.013);
        float light = dot(colour, vec3(0.25, 0.6, 0.15)), gold = smoothstep(0.2, 0.32, min(colour.r, colour.g) - colour.b);
        colour = mix(colour, mix(own * 0.4, mix(own * 1.3, vec3(1), 0.14), smoothstep(0.0, 0.75, light)), 0.88 * (1.0 - gold));
    }
    if (figure || (instance.y & 0x400u) != 0u) {
        float rim = max(0.0, 1.0 - abs(dot(n, towardsEye)));
        colour = colour * (1.0 + front.w * rim * rim) + 0.015 + 0.15 * pow(rim, 4.0) * mix(vec3(1), colour / max(0.02, max(colour.r, max(colour.g, colour.b))), 0.8);    // cloth and steel gleam a little, most at their rims
        // From below the eye, under hats; seen from high above figures lean back, and so the light is higher.
        float height = min(towardsEye.y, 0.25) - 0.4 + 0.7 * max(0.0, towardsEye.y - 0.25);
        faced = front.rgb * max(0.0, dot(n, normalize(vec3(towardsEye.x, height, towardsEye.z))));
    }
    paint(colour, shines > 0.5);
#ifdef GHOST
    facing = abs(dot(n, towardsEye));
#endif
    vec4 blast = vec4(0);    // a light so near that steel and white cloth take on its colour; a: how much
    vec3 fill = tint.a * (0.5 + 0.5 * n.y) * mix(ground.rgb, sky.rgb, 0.71 + 0.12 * n.y) + faced, near = vec3(0);
    vec3 fire = vec3(0);    // the way to the light, as long as that is strong
    float rim = 0.0;
    for (int i = 0; i < int(lampCount.x); ++i) {
        vec3 way = lampPlaces[i].xyz - place;
        way *= pow(max(0.001, dot(way, way)), -1.5);
        near += lamps[i].rgb * max(0.0, dot(n, way));
        fire += lamps[i].r * way;
    }
    if (skinned) {      // fire warms skin, hair and cloth, and leaves them their colours
        float most = max(near.r, max(near.g, near.b));
        float pale = smoothstep(0.15, 0.4, min(colour.r, min(colour.g, colour.b)));
        blast = vec4(near / max(most, 0.01) * vec3(1, 1.5, 1), 0.8 * pale * (1.0 - worn) * smoothstep(0.8, 3.0, most));
        // Dark cloth and skin keep their colour but for the edge beside the fire. It follows the round of the body: a flat side
        // would be all orange. Arms, which reach beyond it, have none, nor has whoever burns himself.
        fire.y = 0.0;
        vec3 beside = fire - towardsEye * dot(fire, towardsEye), outward = vec4(position.x, 0, position.z, 0) * rows;
        float much = length(beside);
        rim = dot(outward, beside) / max(much * length(outward), 0.001) * (1.0 - pale) * smoothstep(20.0, 16.0, distance(place, eye.xyz))
            * step(abs(position.x), position.y < 0.4 ? 0.5 : 0.26) * smoothstep(2.5, 4.0, much) * smoothstep(18.0, 10.0, much);
        near = mix(vec3(most), near, 0.3) * 0.45 / (0.45 + most);
    }
    fill += near;
    float veil = max(fade(fogByPlace, length((place - middle.xyz).xz * vec2(1, 0.8))), fade(fogByEye, distance(place, eye.xyz)));
    still = vec4(mix(mix(colour * mix(fill, vec3(flame * sun.w), shines), blast.rgb, blast.a), fog.rgb, veil), away(place));
    float towards = max(0.0, dot(n, towardsSun.xyz)), grazed = (1.0 - towards) * (1.0 - towards);
    sunny = vec4(colour * (1.0 - shines) * (1.0 - veil) * sun.rgb * towards * (1.0 - blast.a), rim);
    shadowPlace = (sunView * vec4(place + n * (0.01 + 0.026 * grazed), 1)).xyz;     // where light grazes, edges shade themselves
    vec3 tilt = mat3(sunTilt) * n;
    slope = -tilt.xy / min(tilt.z, -0.01);
}

#else

uniform highp sampler2DShadow shadows;
in vec4 still;
in vec4 sunny;
in vec3 shadowPlace;
flat in vec2 slope;
out vec4 shown;

/// A place beside this one on the same flat surface: without its own depth, a sloped surface would shade itself.
float tap(vec2 texels) {
    vec2 off = texels / vec2(textureSize(shadows, 0));
    return texture(shadows, shadowPlace + vec3(off, dot(off, slope)));
}

/// Nine taps make a soft edge; where the first five agree there is none.
float sunlight() {
#ifdef ROUND
    return 1.0;
#endif
    const float d = 1.7;
    float lit = tap(vec2(0)) + tap(vec2(d)) + tap(vec2(-d)) + tap(vec2(d, -d)) + tap(vec2(-d, d));
    if (lit < 0.01 || lit > 4.99)
        return lit / 5.0;
    return (lit + tap(vec2(d, 0)) + tap(vec2(-d, 0)) + tap(vec2(0, d)) + tap(vec2(0, -d))) / 9.0;
}

void main() {
    vec4 light = still;
#ifndef SHADOW
    if (sunny.r + sunny.g + sunny.b > 0.0)
        light.rgb += sunny.rgb * sunlight();
    if (sunny.a > 0.5) {
        vec3 gleam = lamps[0].rgb / max(lamps[0].r, max(lamps[0].g, lamps[0].b)) * vec3(1, 1.5, 1);
        gleam *= 0.75 + 1.5 * dot(light.rgb, vec3(0.3, 0.6, 0.1));    // eyes and bands still show
        light.rgb = mix(light.rgb, gleam, 0.75 * smoothstep(0.5, 0.95, sunny.a));
    }
#endif
    cut(light);
#ifndef SHADOW
#ifdef GHOST
    shown = laidOver(light.rgb * light.a, light.a);
#else
    shown = finished(light);
#endif
#endif
}

#endif
