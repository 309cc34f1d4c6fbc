// Letters like hot metal: white above, their own colour below, and a bright line where they were struck. What surrounds
// them stays dark.
#pragma float _Top 0.22
#pragma float _Foot 0.8

vec4 shade(vec4 color, vec2 at) {
    float lit = smoothstep(0.35, 0.6, max(color.r, color.g) / max(color.a, 0.01));
    float down = clamp((at.y - _Top) / (_Foot - _Top), 0.0, 1.0);
    vec3 own = color.rgb;
    vec3 hot = mix(own, vec3(color.a), 0.8), deep = own * mix(vec3(1.0, 0.62, 0.4), vec3(0.86, 0.84, 0.84), smoothstep(0.6, 0.85, color.b / max(color.r, 0.01)));
    vec3 forged = mix(mix(hot, own, smoothstep(0.0, 0.55, down)), deep, smoothstep(0.6, 1.0, down));
    return vec4(mix(own, forged, lit), color.a);
}
