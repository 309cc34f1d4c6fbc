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

vec4 shade(vec4 color, vec2 at) {
    const float turns = 0.72, stretch = 1.18, turn = 6.2831853, end = 0.78;
    vec2 place = (at - 0.5) * _Size / vec2(stretch, 1.);
    float far = length(place), way = 1. - far / _Radius;
    float pixel = length(dFdx(place)), thick = max(2., pixel * 0.6);    // thin lines don't break on small screens
    vec4 shown = vec4(0.);
    for (int arm = 0; arm < 3; ++arm) {
        float head = arm == 0 ? _First : arm == 1 ? _Second : _Third;
        // How far beside the arm this place lies: along the circle, less what the arm itself leans.
        float wanted = turn * (0.25 + float(arm) / 3. + turns * way);
        float off = mod(atan(-place.y, -place.x) - wanted + turn / 2., turn) - turn / 2.;
        float lean = _Radius / (turns * turn) / max(far, 1.);
        float beside = abs(off) * far / sqrt(1. + lean * lean);
        bool isFlying = head > 0.;

        float line = (1. - smoothstep(thick - pixel * 0.5, thick + pixel * 0.5, beside)) * step(way, end * _Drawn) * step(-0.002, way);
        shown = over(shown, _Brass.rgb, line * (isFlying ? 0.25 : 1.));
        if (!isFlying || way > head || way < -0.05) continue;
        float tail = clamp(way / head, 0., 1.), fades = 1. - smoothstep(0.85, 1., head);
        float wide = 17. * tail, thin = 6. * max(tail - 0.3, 0.) / 0.7;
        shown = over(shown, _Flame.rgb, (1. - smoothstep(wide - 1.5, wide + 1., beside)) * tail * fades);
        shown = over(shown, _Core.rgb, (1. - smoothstep(thin - 1.5, thin + 1., beside)) * tail * fades);

        // Sparks stand in cells along the arm, on both sides of it.
        vec2 cell = vec2(way * 40., off * far / 30.);
        vec2 number = floor(cell), corner = fract(cell) - 0.5;
        float luck = dice(number + float(arm) * 17.);
        if (luck < 0.72 || abs(number.y) > 3.) continue;
        vec2 from = (vec2(dice(number + 3.), dice(number + 7.)) - 0.5) * 0.5;
        vec2 beyond = abs(corner - from) * vec2(1., 0.6);
        float glow = 1. - smoothstep(0.1, 0.16, beyond.x + beyond.y);
        shown = over(shown, _Spark.rgb, glow * fades * tail * (0.5 + 0.5 * sin(seconds * 9. + luck * 60.)));
    }
    return shown * color.a;
}
