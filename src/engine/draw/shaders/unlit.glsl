// Texture and tint without lighting.
name unlit
color _Color 1 1 1 1
texture _MainTex

[vertex]
out vec4 tint; out vec2 texCoord;
void main() {
    transformVertex();
    tint = color * _Color;
    texCoord = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec4 tint; in vec2 texCoord; out vec4 fragColor;
void main() { fragColor = vec4(texture(_MainTex, texCoord).rgb * tint.rgb, 1); }
