// Washes a part of the interface to white, 0 to 1.
name Vorel Works/Unify Color Slider
color _Color 1 1 1 1
texture _MainTex
number _ColoredRatio 0
blend premultiplied
cull none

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
    vec4 t = vec4(c.rgb * c.a, c.a) * texture(_MainTex, u);
    o = vec4(mix(t.rgb, vec3(t.a), clamp(_ColoredRatio, 0., 1.)), t.a);
}
