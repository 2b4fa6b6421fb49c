// A green stem. As far as _Cutoff it glows.
name Velmora/Vine
with square
color _Color 1 1 1 1
color _Glow 1 0.9 0.6 1
number _Cutoff 0

[fragment]
void main() {
    float across = abs(u.y - .5) * 2.;
    vec3 green = mix(vec3(.61, .80, .42), vec3(.25, .42, .20), smoothstep(.3, .9, across));
    float lit = smoothstep(_Cutoff + .004, _Cutoff - .004, u.x) * step(.001, _Cutoff);
    float head = lit * smoothstep(.10, 0., _Cutoff - u.x);
    vec3 c = mix(green, _Glow.rgb * (1.15 - .35 * across), lit * .8) + head * .35;
    float a = smoothstep(1., .75, across) * _Color.a;
    o = vec4(c * a, a);
}
