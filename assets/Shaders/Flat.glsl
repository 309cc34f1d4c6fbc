// For what is painted on a flat square: `own.xz` from -0.5 to 0.5. Whoever includes this says vec4 painted(): light, and
// its cover.
#ifdef VERTEX

void main() {
    vec3 place = vec4(position, 1) * matrixAt(int(instance.x));
    begin(place, false);
    gl_Position = view * vec4(place, 1);
}

#else

out vec4 shown;

void main() {
    vec4 colour = painted();
    shown = laidOver(colour.rgb * colour.a, colour.a);
}

#endif
