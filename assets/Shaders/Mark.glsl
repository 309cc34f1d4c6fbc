// What lies flat on the ground, unlit: marks of squares, rings, the dark spot under a figure. The mark of a square takes
// the colour of what it says, only its white stays white, and its dark rim dark.
#pragma queue ground
#pragma color _Color ffffff
#pragma keyword _OF_SQUARE
#pragma keyword _THROUGH

#ifdef VERTEX

layout(location = 2) in vec4 tint;      // a: cover
out vec4 colour;

void main() {
    vec3 place = vec4(position, 1) * matrixAt(int(instance.x));
    begin(place, false);
    gl_Position = view * vec4(place, 1);
#ifdef _THROUGH
    gl_Position.z = -0.99 * gl_Position.w;    // whoever stands before it doesn't hide it
#endif
#ifdef _OF_SQUARE
    vec3 said = mix(linear(_Color.rgb), vec3(1), 0.75 * step(0.8, min(tint.r, min(tint.g, tint.b))));
    if (max(tint.r, max(tint.g, tint.b)) < 0.2) said = linear(tint.rgb);
#else
    vec3 said = linear(tint.rgb) * linear(_Color.rgb);
#endif
    float cover = tint.a;
#ifdef _THROUGH
    cover *= step(0.9, cover);    // its lines alone
#endif
    colour = vec4(said, cover * _Color.a);
}

#else

in vec4 colour;
out vec4 shown;

void main() { shown = laidOver(colour.rgb * colour.a, colour.a); }

#endif
