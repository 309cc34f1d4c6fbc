// Only the shape of a picture, in one colour: behind it, a little aside, it is the light on its edge.
#pragma color _Light ffa860

vec4 shade(vec4 color, vec2 at) {
    return vec4(_Light.rgb, 1) * color.a;
}
