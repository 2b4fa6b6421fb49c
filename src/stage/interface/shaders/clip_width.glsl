// A flat picture of which only the band between a left and a right edge in the world is seen.
name Vorel Works/Clip Width Alpha
color _Color 1 1 1 1
texture _MainTex
number _PositionTop 0
number _PositionBottom 0
blend premultiplied
cull none

[vertex]
out vec4 c; out vec2 u; out float w;
void main() {
    place();
    w = at.x;
    c = color * _Color;
    c.rgb *= c.a;
    u = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = seen(at);
}
[fragment]
in vec4 c; in vec2 u; in float w; out vec4 o;
void main() {
    if (w < min(_PositionTop, _PositionBottom) || w > max(_PositionTop, _PositionBottom)) discard;
    o = texture(_MainTex, u) * c;
}
