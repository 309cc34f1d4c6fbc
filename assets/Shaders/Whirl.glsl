// What flies along a spiral one after the other leaves light behind, and sparks beside it.
#pragma color _Flame ff9a3c
#pragma color _Core fff3ce
#pragma color _Spark ffd98a
#pragma float _Flown 0
#pragma float _Amount 12
#pragma float _Radius 420
#pragma float _Size 1000
#pragma float _Turns 2
#pragma float _Duration 1.5
#pragma float _Gap 0.2

float dice(vec2 seed) { return fract(sin(dot(seed, vec2(127.1, 311.7))) * 43758.5453); }

const float turn = 6.2831853, leadIn = 0.05;

// How far beside the spiral a place lies, and how far along it.
vec2 along(vec2 place) {
    float far = length(place), way = 1. - far / _Radius;
    float wanted = turn * (0.25 + _Turns * (way - leadIn));
    float off = mod(atan(-place.y, -place.x) - wanted + turn / 2., turn) - turn / 2.;
    float lean = _Radius / (_Turns * turn) / max(far, 1.);
    return vec2(abs(off) * far * lean / sqrt(1. + lean * lean), way + off / (turn * _Turns));
}

// How fresh the light is there: 1 right behind whoever came by last, 0 where nobody was yet.
float lightAt(float way) {
    if (way < leadIn || way > 1.) return 0.;
    float passed = (_Flown - way * _Duration) / _Gap;    // so many came by
    if (passed < 0.) return 0.;
    float since = passed - min(floor(passed), _Amount - 1.);
    return exp(-since * 1.4);
}

vec4 over(vec4 below, vec3 color, float alpha) { return vec4(color * alpha, alpha) + below * (1. - alpha); }

vec4 shade(vec4 color, vec2 at) {
    const float cell = 30.;
    vec2 spot = (at - 0.5) * _Size, here = along(spot);
    float pixel = length(dFdx(spot));
    float light = lightAt(here.y), wide = mix(15., 5., here.y) * (0.3 + 0.7 * light), thin = wide * 0.35;
    vec4 shown = vec4(0.);
    shown = over(shown, _Flame.rgb, (1. - smoothstep(wide - 1.5, wide + 1., here.x)) * light);
    shown = over(shown, _Core.rgb, (1. - smoothstep(thin - 1.5, thin + 1., here.x)) * light);

    vec2 number = floor(spot / cell), luck = vec2(dice(number), dice(number + 9.));
    vec2 spark = (number + 0.3 + 0.4 * luck) * cell, beyond = abs(spot - spark), there = along(spark);
    float size = 2. + 5. * dice(number + 5.), isSpark = 1. - smoothstep(size - pixel, size, beyond.x + beyond.y * 0.6);
    float isNear = step(there.x, 52.) * step(14., there.x) * lightAt(there.y);
    shown = over(shown, _Spark.rgb, isSpark * isNear * step(0.4, luck.y) * (0.5 + 0.5 * sin(seconds * 7. + luck.x * 60.)));
    return shown * color.a;
}
