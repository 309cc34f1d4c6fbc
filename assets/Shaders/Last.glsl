// Brings a finished picture to the screen. LIGHT: it still holds light, and its distance is softened.
#ifdef VERTEX

out vec2 at;

void main() {
    at = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    gl_Position = vec4(at * 2.0 - 1.0, 0, 1);
}

#else

uniform sampler2D picture, soft;
in vec2 at;
out vec4 shown;

void main() {
    vec4 sharp = texture(picture, at);
#ifdef LIGHT
    shown = vec4(shownAs(mix(sharp.rgb, texture(soft, at).rgb, sharp.a), at), 1);
#else
    shown = sharp;
#endif
}

#endif
