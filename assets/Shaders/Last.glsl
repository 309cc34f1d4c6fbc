// Brings a finished picture to the screen. LIGHT: it still holds light, and its distance is softened.
#include "Full.glsl"
#ifndef VERTEX

uniform sampler2D picture, soft;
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
