// A band of light that runs over a heart: the picture's offset says where it is.
name Velmora/Glint
color _Color 1 1 1 1
texture _MainTex
blend premultiplied
cull none

[vertex]
out vec2 u; out float off;
void main() {
    place();
    u = uv * 2. - 1.;
    off = _MainTex_ST.z;
    gl_Position = seen(at);
}
[fragment]
in vec2 u; in float off; out vec4 o;
void main() {
    vec2 q = vec2(abs(u.x), u.y * .92 + .18);
    float heart = 1. - smoothstep(.66, .74, length(vec2(q.x * .98, q.y - .55 * sqrt(q.x) * .9)));
    float band = 1. - smoothstep(.10, .30, abs(u.x * .8 + u.y * .35 + off * 3.4));
    float a = band * heart * .85 * _Color.a;
    o = vec4(vec3(a), a);
}
