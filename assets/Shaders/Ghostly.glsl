// Two colours that drift through each other, brighter at the rims. The more _Presence, the more of the figure itself is
// seen, which covers what lies behind by its _Solidity.
#pragma queue ghost
#pragma color _Color1 7cc4ff
#pragma color _Color2 2f8fe6
#pragma float _Animated_Noise_Scale 3
#pragma float _Animated_Noise_Speed 0.5
#pragma float _Presence 0.88
#pragma float _Solidity 0.66
#pragma color _Outline fff2c8
#define GHOST

#ifdef VERTEX
out float facing;
void paint(inout vec3 colour, bool shines) {}
#else
in float facing;
void cut(inout vec4 light) {
#ifdef OUTLINE
    light.a = 1.0;
    dissolve(whenItGoes(), light);
    return;
#endif
    float drift = noise(own * _Animated_Noise_Scale + vec3(0, -eye.w * _Animated_Noise_Speed, 0));
    vec4 colour = mix(_Color1, _Color2, smoothstep(0.25, 0.75, drift));
    float rim = pow(max(0.0, 1.0 - facing), 2.0), lit = dot(light.rgb, vec3(0.5));
    vec4 ghost = vec4(linear(colour.rgb) * (0.35 + lit + 1.6 * rim), colour.a * (0.5 + 0.4 * rim));
    vec4 figure = vec4(light.rgb + linear(colour.rgb) * 0.06 * rim, mix(_Solidity, 1.0, 0.5 * rim));
    light = mix(ghost, figure, _Presence);
    dissolve(whenItGoes(), light);
}
#endif
