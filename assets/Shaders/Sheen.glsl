// A light that runs over an image from time to time, as over polished gold.
#pragma color _Light fff3cf
#pragma float _Width 0.12
#pragma float _Every 3.5

vec4 shade(vec4 color, vec2 at) {
    float edge = mod(seconds, _Every) * 2.2 - 0.6, off = (at.x + at.y * 0.5 - edge) / _Width;
    return color + vec4(_Light.rgb * color.a * exp(-off * off) * 0.8, 0);
}
