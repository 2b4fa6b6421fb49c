// Trails, lines and bolts: a color that fades toward both long edges. _Haze: how much of it thick fog hides.
name ribbon
color _Color 1 1 1 1
float _Glow 0
float _Haze .7
per-vertex _Color
blend premultiplied
cull none

[vertex]
out vec4 tint; out vec2 texCoord;
void main() {
    transformVertex();
    tint = color * _Color;
    tint.a *= 1. - fogFactor(worldPosition) * _Haze;
    texCoord = uv;
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec4 tint; in vec2 texCoord; out vec4 fragColor;
void main() {
    float f = smoothstep(0., .5, 1. - abs(texCoord.y * 2. - 1.));
    fragColor = vec4(tint.rgb, 1. - _Glow) * (tint.a * f);
}
