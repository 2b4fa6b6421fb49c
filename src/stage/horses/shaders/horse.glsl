// The horse's skin with eyes and ornaments. _Color2 says how dirty body, legs and head are (red, green, blue, each up to alpha), _Color3 is the dust.
// _Parts: where the legs end, where the head begins (height, depth).
name horse
with coat
color _Color2 0 0 0 0.706
color _Color3 0.56 0.43 0.30 1
vector _Parts 0.95 1.62 0.55 0
when SPECIAL _Color2

[fragment]
void main() {
    vec3 a = c.rgb * _Color.rgb; float gloss = shine.x;
#ifdef SPECIAL
    vec3 dirt = _Color2.rgb / max(_Color2.a, .01);
    if (dirt != vec3(0) && shine.y < .5 && gloss < .45) {       // soft blotches, more toward the hooves; the last of them stay to be seen until all is clean
        float legs = smoothstep(_Parts.x, _Parts.x * .8, q.y), head = smoothstep(_Parts.y, _Parts.y + .16, q.y) * smoothstep(_Parts.z, _Parts.z + .15, q.z);
        float d = dot(dirt, vec3(1. - legs - head, legs, head));
        vec3 u = q * 12. + sin(q.yzx * 7.) * 1.4, w = u * 2.7 + 1.;
        float b = .5 + .5 * sin(u.x) * sin(u.y) * sin(u.z), e = .5 + .5 * sin(w.x) * sin(w.y) * sin(w.z);
        float edge = .86 - .30 * d * d - .14 * d * smoothstep(_Parts.x * 1.4, _Parts.x * .5, q.y);
        float k = max(smoothstep(edge, edge + .10, b), smoothstep(edge + .1 - .14 * head, edge + .2 - .14 * head, e)) * .70 + d * .10;
        a = mix(a, _Color3.rgb * (.85 + .25 * b), k); gloss *= 1. - k;
    }
#endif
    o = veiled(coat(a, c.rgb, gloss, shine.y));
}
