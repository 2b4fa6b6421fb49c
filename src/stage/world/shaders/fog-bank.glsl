// Drifting fog on a wide quad across the road: thinner toward the top, and faded out at the bottom.
name Velmora/Fog Bank
color _Color 1 1 1 1
vector _NoiseOffset 0 0 0 0
float _VerticalFadeAmount 1
texture _MainTex
blend straight
cull none

[vertex]
out vec2 texCoord; out vec3 tint;
void main() {
    transformVertex();
    texCoord = uv;
    tint = fog.rgb * _Color.rgb;
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec2 texCoord; in vec3 tint; out vec4 fragColor;
void main() {
    float n = texture(_MainTex, texCoord * vec2(2., .7) + _NoiseOffset.xy).r, edge = 1.4 * smoothstep(0., .3, texCoord.y) * (1. - texCoord.y);
    fragColor = vec4(tint, _Color.a * n * edge * mix(1., 1. - texCoord.y, _VerticalFadeAmount));
}
