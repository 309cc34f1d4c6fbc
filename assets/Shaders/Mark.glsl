// What lies flat on the ground, unlit: marks of squares, rings, the dark spot under a figure.
#pragma queue ground
#pragma color _Color ffffff

#ifdef VERTEX

layout(location = 2) in vec4 tint;      // a: cover
out vec4 colour;

void main() {
    vec3 place = vec4(position, 1) * matrixAt(int(instance.x));
    begin(place, false);
    gl_Position = view * vec4(place, 1);
    colour = vec4(linear(tint.rgb) * linear(_Color.rgb), tint.a * _Color.a);
}

#else

in vec4 colour;
out vec4 shown;

void main() { shown = laidOver(colour.rgb * colour.a, colour.a); }

#endif
