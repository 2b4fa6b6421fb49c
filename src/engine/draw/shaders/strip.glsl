// Trails, lines and bolts: a colour that fades toward both long edges.
name strip
color _Color 1 1 1 1
number _Glow 0
number _Soft 0.5
corners _Color
blend premultiplied
cull none

[vertex]
out vec4 c; out vec2 u;
void main() {
    place();
    c = color * _Color;
    c.a *= 1. - fogAt(at) * .7;
    u = uv;
    gl_Position = seen(at);
}
[fragment]
in vec4 c; in vec2 u; out vec4 o;
void main() {
    float f = smoothstep(0., max(_Soft, .02), 1. - abs(u.y * 2. - 1.));
    o = vec4(c.rgb, 1. - _Glow) * (c.a * f);
}
