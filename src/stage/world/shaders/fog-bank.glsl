// A wide sheet across the road: drifting fog, thinner upward and gone at its foot.
name Velmora/Fog Bank
color _Color 1 1 1 1
vector _NoiseOffset 0 0 0 0
number _VerticalFadeAmount 1
texture _MainTex
blend straight
cull none

[vertex]
out vec2 u; out vec3 c;
void main() {
    place();
    u = uv;
    c = fog.rgb * _Color.rgb;
    gl_Position = seen(at);
}
[fragment]
in vec2 u; in vec3 c; out vec4 o;
void main() {
    float n = texture(_MainTex, u * vec2(2., .7) + _NoiseOffset.xy).r, edge = 1.4 * smoothstep(0., .3, u.y) * (1. - u.y);
    o = vec4(c, _Color.a * n * edge * mix(1., 1. - u.y, _VerticalFadeAmount));
}
