// A picture that burns away from right to left behind a glowing edge.
name Velmora/Burning
with picture
with edges
number _Ratio 0.55

[fragment]
float wave(vec2 p) { return sin(p.x * 31. + sin(p.y * 17.) * 2.) * .5 + sin(p.y * 43. + p.x * 11.) * .5; }
void main() {
    if (isCut(p.y)) discard;
    vec4 whole = texture(_MainTex, u) * c.a;
    float edge = _Ratio / .5 - u.x - .05 - wave(u * vec2(1., .6)) * .03;
    float left = smoothstep(0., .012, edge), heat = left * (1. - smoothstep(.012, .10, edge)) * whole.a;
    heat *= smoothstep(0., .01, .55 - _Ratio);         // it catches, it does not jump
    o = whole * left;
    o.rgb = mix(o.rgb, vec3(1., .62, .14) * whole.a, heat * .9) + vec3(1., .85, .4) * heat * heat * .7;
    o *= softness(p.y);                                // a strip of a list ends with the list
}
