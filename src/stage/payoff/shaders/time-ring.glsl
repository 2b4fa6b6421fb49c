// A ring that drains; its groove stays.
name Velmora/TimeRing
with square
color _Color 0.72 0.63 0.85 1
number _Ratio 1

[fragment]
void main() {
    vec2 d = u * 2. - 1.;
    float r = length(d), soft = fwidth(r), turn = atan(-d.x, d.y) / 6.2831853;
    turn = turn < 0. ? turn + 1. : turn;
    float ring = smoothstep(.82 - soft, .82 + soft, r) * (1. - smoothstep(1. - soft, 1. + soft, r));
    float full = 1. - smoothstep(_Ratio - .004, _Ratio + .004, turn);
    float a = ring * mix(.28, 1., full) * _Color.a;
    o = vec4(mix(vec3(.42, .29, .43), _Color.rgb, full) * a, a);
}
