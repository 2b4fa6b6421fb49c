// Soft discs, or a picture if one is set. _Glow 0 covers what is behind, 1 adds to it.
name particles
color _Color 1 1 1 1
texture _MainTex
number _Glow 0
keyword PICTURE
blend premultiplied
cull none

[vertex]
out vec4 c; out vec2 u;
void main() {
    place();
    c = color * _Color;
    c.a *= 1. - fogAt(at) * .7;
#ifdef PICTURE
    u = uv * _MainTex_ST.xy + _MainTex_ST.zw;
#else
    u = uv * 2. - 1.;
#endif
    gl_Position = seen(at);
}
[fragment]
in vec4 c; in vec2 u; out vec4 o;
void main() {
#ifdef PICTURE
    vec4 t = texture(_MainTex, u);
    o = vec4(t.rgb * c.rgb, t.a * (1. - _Glow)) * c.a;
#else
    float f = max(0., 1. - dot(u, u)); f *= f;
    o = vec4(c.rgb, 1. - _Glow) * (c.a * f);
#endif
}
