// A sprite inside a scrolling window: nothing above or below its edges.
name Vorel Works/Clip Height Alpha
color _Color 1 1 1 1
texture _MainTex
number _PositionTop 1000000
number _PositionBottom -1000000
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
    if (p.y > _PositionTop || p.y < _PositionBottom) discard;
    o = vec4(c.rgb * c.a, c.a) * texture(_MainTex, u);
}
