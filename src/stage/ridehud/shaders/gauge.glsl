// A ring that fills clockwise from the top; what is empty bears some of its ink.
name Velmora/Gauge
with square
color _Color 1 0.37 0.64 1
number _Cutoff 0
number _Inner 0.66
number _Rest 0

[fragment]
void main() {
    vec2 d = u * 2. - 1.;
    float r = length(d), soft = fwidth(r), turn = atan(d.x, d.y) / 6.2831853;
    turn = turn < 0. ? turn + 1. : turn;
    float ring = smoothstep(_Inner - soft, _Inner + soft, r) * (1. - smoothstep(1. - soft, 1. + soft, r));
    float full = step(0.001, _Cutoff) * (1. - smoothstep(_Cutoff - 0.004, _Cutoff + 0.004, turn)), a = ring * mix(_Rest, 1., full) * _Color.a;
    vec3 ink = mix(_Color.rgb, vec3(1), 0.42 * smoothstep(0.5, 1., abs(d.y)) + 0.25 * smoothstep(0.9, 0.97, r));
    o = vec4(ink * a, a);
}
