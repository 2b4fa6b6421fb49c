// The interface on the way to white.
name Vorel Works/Unify Color Slider
color _Color 1 1 1 1
texture _MainTex
number _ColoredRatio 0
blend premultiplied
cull none

[vertex]
out vec4 c; out vec2 u;
void main() {
    place();
    c = color;
    u = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = seen(at);
}
[fragment]
in vec4 c; in vec2 u; out vec4 o;
void main() {
    vec4 t = texture(_MainTex, u) * vec4(c.rgb * c.a, c.a);
    o = vec4(mix(t.rgb, _Color.rgb * t.a, _ColoredRatio), t.a);
}
