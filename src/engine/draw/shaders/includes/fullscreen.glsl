// Draws over the whole render target; texCoord covers the texture.
texture _MainTex
cull none
depth ignore

[vertex]
out vec2 texCoord;
void main() {
    texCoord = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = vec4(position.xy * 2., 0, 1);
}
[fragment]
in vec2 texCoord; out vec4 fragColor;
