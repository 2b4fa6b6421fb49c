// Like "sprite", with additive blending.
name glow
color _Color 1 1 1 1
opacity _Color
texture _MainTex
per-vertex _Color
blend add
cull none

[vertex]
out vec4 tint; out vec2 texCoord;
void main() {
    transformVertex();
    tint = color * _Color;
    tint.rgb *= tint.a * (1. - fogFactor(worldPosition) * .7);
    texCoord = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec4 tint; in vec2 texCoord; out vec4 fragColor;
void main() { fragColor = vec4((texture(_MainTex, texCoord) * tint).rgb, 0); }
