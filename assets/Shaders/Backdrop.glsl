// The sky, coloured by the height of the view direction.
#ifdef VERTEX

out vec4 beyond;

void main() {
    gl_Position = vec4(vec2(gl_VertexID & 1, gl_VertexID >> 1) * 4.0 - 1.0, 1, 1);
    beyond = unview * gl_Position;
}

#else

in vec4 beyond;
out vec4 shown;

void main() {
    float up = normalize(beyond.xyz / beyond.w - eye.xyz).y;
    vec3 air = mix(mix(horizon.rgb, haze.rgb, clamp((up + 0.02) / 0.114, 0.0, 1.0)), zenith.rgb, clamp((up - 0.094) / 0.266, 0.0, 1.0));
    shown = finished(vec4(air, blur.z));
}

#endif
