// A ring that drains; its groove stays.
name Velmora/TimeRing
color _Color 0.72 0.63 0.85 1
number _Ratio 1
blend premultiplied
cull none

[vertex]
out vec2 u;
void main() {
    place();
    u = uv * 2. - 1.;
    gl_Position = seen(at);
}
[fragment]
in vec2 u; out vec4 o;
void main() {
    float r = length(u), soft = fwidth(r), turn = atan(-u.x, u.y) / 6.2831853;
    turn = turn < 0. ? turn + 1. : turn;
    float ring = smoothstep(.82 - soft, .82 + soft, r) * (1. - smoothstep(1. - soft, 1. + soft, r));
    float full = 1. - smoothstep(_Ratio - .004, _Ratio + .004, turn);
    float a = ring * mix(.28, 1., full) * _Color.a;
    o = vec4(mix(vec3(.42, .29, .43), _Color.rgb, full) * a, a);
}
