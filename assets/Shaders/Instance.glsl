// Where one of many stands, and what its material says: PROPERTY(row) reads a row of it, in corners and in pixels.
uniform highp sampler2D numbers;        // matrices, three rows each, and values of materials

uniform lowp sampler2D strips;          // rows of colours

vec4 strip(float row, float share) { return texture(strips, vec2(share, (row + 0.5) / 128.0)); }
vec4 numberAt(int at) { return texelFetch(numbers, ivec2(at % 192, at / 192), 0); }

#ifdef VERTEX

layout(location = 0) in vec3 position;
layout(location = 3) in uvec4 instance; // first matrix, rows to go down in the palette and marks, values, phase
flat out int block;
out vec3 own;                           // the place on the object itself, which doesn't move with it
out vec3 upright;                       // the place from the object's foot, along the axes of the world

mat3x4 matrixAt(int at) { return mat3x4(numberAt(at * 3), numberAt(at * 3 + 1), numberAt(at * 3 + 2)); }

void begin(vec3 place, bool skinned) {
    block = int(instance.z) * 3;
    own = position;
    mat3x4 root = matrixAt(int(instance.x));
    upright = skinned ? place - vec3(root[0].w, root[1].w, root[2].w) : position;
}

#else

flat in int block;
in vec3 own, upright;

#endif
