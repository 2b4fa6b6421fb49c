// Sun and moon: a disc in a halo, far behind everything that has air before it. The colour's opacity fades it.
name Velmora/Star
with square
color _Color 1 1 1 1
color _Halo 1 0.95 0.8 1
number _Disc 0.16
blend screen
depth read
queue 2600

[fragment]
void main() {
    float d = length(u * 2. - 1.), h = max(0., 1. - d);
    vec3 c = _Halo.rgb * h * h * (.30 + .55 * h * h) + _Color.rgb * smoothstep(_Disc * 1.06, _Disc * .82, d);
    o = vec4(min(c, vec3(1)) * _Color.a, 0);
}
