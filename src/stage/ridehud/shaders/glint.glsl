// A glint that sweeps over a heart; the texture offset is its position.
name Velmora/Glint
color _Color 1 1 1 1
texture _MainTex
blend premultiplied
cull none

[vertex]
out vec2 texCoord; out float offset;
void main() {
    transformVertex();
    texCoord = uv * 2. - 1.;
    offset = _MainTex_ST.z;
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec2 texCoord; in float offset; out vec4 fragColor;
void main() {
    vec2 q = vec2(abs(texCoord.x), texCoord.y * .92 + .18);
    float heart = 1. - smoothstep(.66, .74, length(vec2(q.x * .98, q.y - .55 * sqrt(q.x) * .9)));
    float band = 1. - smoothstep(.10, .30, abs(texCoord.x * .8 + texCoord.y * .35 + offset * 3.4));
    float a = band * heart * .85 * _Color.a;
    fragColor = vec4(vec3(a), a);
}
