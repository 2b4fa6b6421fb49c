// Flat plants for weak machines: hard edges, no blending.
name Vorel Works/Unlit Transparent Cutout Color
color _Color 1 1 1 1
texture _MainTex
number _Cutoff 0.5
blend none
cull none
queue 2450

[vertex]
out vec4 c; out vec2 u; out vec3 p;
void main() {
    place();
    c = color * _Color;
    u = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    p = at;
    gl_Position = seen(at);
}
[fragment]
in vec4 c; in vec2 u; in vec3 p; out vec4 o;
void main() {
    vec4 t = texture(_MainTex, u) * c.a;
    if (t.a < _Cutoff) discard;
    o = vec4(mix(t.rgb / t.a * c.rgb, fog.rgb, fogAt(p)), 1);
}
