// A triangle over the whole picture: `at` goes from 0 to 1 in both directions.
#ifdef VERTEX
out vec2 at;

void main() {
    at = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    gl_Position = vec4(at * 2.0 - 1.0, 0, 1);
}
#else
in vec2 at;
#endif
