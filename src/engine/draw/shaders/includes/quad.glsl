// A flat quad that the fragment shader draws by formula: texCoord runs from 0 to 1.
blend premultiplied
cull none

[vertex]
out vec2 texCoord;
void main() {
    transformVertex();
    texCoord = uv;
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec2 texCoord; out vec4 fragColor;
