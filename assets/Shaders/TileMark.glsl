// The mark of a square: it takes the colour of what it says, only its white stays white.
#pragma queue ground
#pragma color _Color ffffff

#ifdef VERTEX

layout(location = 2) in vec4 tint;      // a: cover
out vec4 colour;

void main() {
    vec3 place = vec4(position, 1) * matrixAt(int(instance.x));
    begin(place, false);
    gl_Position = view * vec4(place, 1);
    float white = step(0.8, min(tint.r, min(tint.g, tint.b)));
    colour = vec4(mix(linear(_Color.rgb), vec3(1), 0.75 * white), tint.a * _Color.a);
}

#else

in vec4 colour;
out vec4 shown;

void main() { shown = laidOver(colour.rgb * colour.a, colour.a); }

#endif
