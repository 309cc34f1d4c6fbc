// Light that breaks out behind something: two wheels of rays that turn against each other, and a warm heart.
#pragma float _Wide 0.5
#pragma float _Heart 1

float wheel(float angle, float count, float luck) {
    float ray = angle * count / 6.2831853, number = floor(ray), beside = abs(fract(ray) - 0.5) * 2.;
    number = mod(number, count);
    float size = _Wide * (0.45 + 0.55 * fract(sin(number * 91.7 + luck) * 437.58));
    float soft = 0.10;
    return 1. - smoothstep(size - soft, size + soft, beside);
}

vec4 shade(vec4 color, vec2 at) {
    vec2 spot = (at - 0.5) * 2.;
    float far = length(spot), angle = atan(spot.y, spot.x) + 3.1415927, turn = 6.2831853;
    float rays = 0.6 * wheel(mod(angle + seconds * 0.11, turn), 9., 3.) + 0.4 * wheel(mod(angle - seconds * 0.07 + turn, turn), 14., 7.);
    float fade = max(0., 1. - far);
    float light = rays * fade * fade * smoothstep(0.04, 0.3, far) * 0.75 + _Heart * (0.55 * fade * fade * fade + 0.18 * fade);
    light = min(light, 1.);
    return vec4(color.rgb * light, color.a * light * 0.8);    // a little of it adds up, as light does
}
