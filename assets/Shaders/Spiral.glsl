// The arms of a spiral, and what flies along them: a ribbon of light behind each, and sparks beside it.
#pragma color _Brass a5814a
#pragma color _Flame ff9a3c
#pragma color _Core fff3ce
#pragma color _Spark ffd98a
#pragma float _Drawn 0
#pragma float _First 0
#pragma float _Second 0
#pragma float _Third 0
#pragma float _Radius 392
#pragma float _Size 1000

float dice(vec2 seed) { return fract(sin(dot(seed, vec2(127.1, 311.7))) * 43758.5453); }

vec4 over(vec4 below, vec3 color, float alpha) { return vec4(color * alpha, alpha) + below * (1. - alpha); }

const float turns = 0.72, turn = 6.2831853;

// How far beside an arm a place lies: along the circle, less what the arm itself leans. x: signed, y: the way in.
vec2 along(int arm, vec2 place) {
    float far = length(place), way = 1. - far / _Radius;
    float wanted = turn * (0.25 + float(arm) / 3. + turns * way);
    float off = mod(atan(-place.y, -place.x) - wanted + turn / 2., turn) - turn / 2.;
    float lean = _Radius / (turns * turn) / max(far, 1.);
    return vec2(off * far * lean / sqrt(1. + lean * lean), way + off / (turn * turns));
}

vec4 shade(vec4 color, vec2 at) {
    const float end = 0.78, cell = 30.;
    vec2 stretch = vec2(1.18, 1.), spot = (at - 0.5) * _Size, place = spot / stretch;
    float pixel = length(dFdx(place)), thick = max(2., pixel * 0.6);    // thin lines don't break on small screens

    // Sparks: one in some cells of a grid, where its middle lies near a ribbon.
    vec2 number = floor(spot / cell), luck = vec2(dice(number), dice(number + 9.));
    vec2 spark = (number + 0.3 + 0.4 * luck) * cell, beyond = abs(spot - spark);
    float size = 2. + 5. * dice(number + 5.), isSpark = 1. - smoothstep(size - pixel, size, beyond.x + beyond.y * 0.6);

    vec4 shown = vec4(0.);
    for (int arm = 0; arm < 3; ++arm) {
        float head = arm == 0 ? _First : arm == 1 ? _Second : _Third;
        vec2 here = along(arm, place);
        float beside = abs(here.x), way = here.y;
        bool isFlying = head > 0.;
        float line = (1. - smoothstep(thick - pixel * 0.5, thick + pixel * 0.5, beside)) * step(way, end * _Drawn)
            * step(-0.002, way);
        shown = over(shown, _Brass.rgb, line * (isFlying ? 0.25 : 1.));
        if (!isFlying) continue;

        float fades = 1. - smoothstep(0.85, 1., head);
        if (way < head && way > -0.02) {
            float tail = clamp(way / head, 0., 1.), wide = 17. * tail, thin = 6. * max(tail - 0.3, 0.) / 0.7;
            shown = over(shown, _Flame.rgb, (1. - smoothstep(wide - 1.5, wide + 1., beside)) * tail * fades);
            shown = over(shown, _Core.rgb, (1. - smoothstep(thin - 1.5, thin + 1., beside)) * tail * fades);
        }
        vec2 there = along(arm, spark / stretch);
        float isNear = step(abs(there.x), 70.) * step(22., abs(there.x)) * step(there.y, head) * step(-0.1, there.y);
        float glow = 0.45 + 0.45 * sin(seconds * 7. + luck.x * 60.);
        shown = over(shown, _Spark.rgb, isSpark * isNear * step(0.45, luck.y) * glow * fades);
    }
    return shown * color.a;
}
