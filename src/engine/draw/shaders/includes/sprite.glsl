// A tinted texture. Textures are premultiplied, vertex colors are not; tint is.
color _Color 1 1 1 1
opacity _Color
texture _MainTex
per-vertex _Color
blend premultiplied
cull none

[vertex]
out vec4 tint; out vec2 texCoord; out vec3 fragPosition;
void main() {
    transformVertex();
    tint = color * _Color;
    tint.rgb *= tint.a;
    texCoord = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    fragPosition = worldPosition;
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec4 tint; in vec2 texCoord; in vec3 fragPosition; out vec4 fragColor;
