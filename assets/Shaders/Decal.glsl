// A picture that lies on the ground.
#pragma queue ground
#pragma color _Color ffffff
#pragma texture _Texture

#ifdef VERTEX

void main() {
    vec3 place = vec4(position, 1) * matrixAt(int(instance.x));
    begin(place, false);
    gl_Position = view * vec4(place, 1);
}

#else

out vec4 shown;

void main() {
    vec4 colour = texture(_Texture, vec2(own.x, -own.z) + 0.5);
    float cover = colour.a * _Color.a;
    shown = laidOver(linear(colour.rgb) * linear(_Color.rgb) * cover, cover);
}

#endif
