// A picture that stands over a fire: warm from below, and restless as the flames are.
#pragma color _Light ff9a3c
#pragma float _Strength 0.55

vec4 shade(vec4 color, vec2 at) {
    float flicker = 0.88 + 0.08 * sin(seconds * 7.3) + 0.04 * sin(seconds * 17.1);
    float below = smoothstep(0.25, 1.0, at.y), grey = dot(color.rgb, vec3(0.3, 0.6, 0.1));
    vec3 lit = color.rgb * mix(vec3(0.86, 0.84, 0.9), vec3(1.12, 0.98, 0.86), below);
    return vec4(lit + _Light.rgb * (0.25 * color.a + grey) * below * _Strength * flicker, color.a);
}
