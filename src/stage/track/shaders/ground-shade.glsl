// The soft dark disc under a thing: plum, never black. What covers a thing with ice knows by "Cutout" that this is no part of it.
name Velmora/Ground Shade Cutout
color _Color 0.20 0.10 0.26 1
number _Strength 0.5
blend premultiplied
cull none
queue 2990

[vertex]
out vec2 u; out float k;
void main() {
    place();
    u = uv;
    k = _Color.a * _Strength * (1. - fogAt(at));
    gl_Position = seen(at);
}
[fragment]
in vec2 u; in float k; out vec4 o;
void main() {
    float f = max(0., 1. - dot(u, u)); f *= k;
    o = vec4(_Color.rgb * f, f);
}
