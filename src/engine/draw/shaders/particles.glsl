// Soft round lights and puffs. _Glow 0 covers what is behind, 1 adds to it. For pictures take "sprite" or "glow".
name particles
color _Color 1 1 1 1
fades _Color
number _Glow 0
corners _Color _Glow
blend premultiplied
cull none

[vertex]
out vec4 c; out vec2 u;
void main() {
    place();
    c = color * _Color;
    c = vec4(c.rgb, 1. - _Glow - ownGlow) * (c.a * (1. - fogAt(at) * .7));
    u = uv * 2. - 1.;
    gl_Position = seen(at);
}
[fragment]
in vec4 c; in vec2 u; out vec4 o;
void main() {
    float f = max(0., 1. - dot(u, u)); f *= f;
    o = c * f;
}
