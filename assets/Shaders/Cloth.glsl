// Folds that run down a banner in the wind: it hangs still above and moves most at its tails.
#pragma float _Folds 1.6

vec4 shade(vec4 color, vec2 at) {
    float fold = sin((at.y * _Folds + at.x * 0.35) * 6.2831853 - seconds * 2.6)
        + 0.5 * sin((at.y * _Folds * 1.7 - at.x * 0.6) * 6.2831853 - seconds * 3.7);
    return vec4(color.rgb * (1. + 0.16 * fold * smoothstep(0., 0.5, at.y)), color.a);
}
