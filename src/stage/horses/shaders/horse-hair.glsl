// Mane, forelock and tail. _Dirt: how dirty, _SrcTex: where it sticks.
name horse hair
with coat
number _Dirt 0
texture _SrcTex
when SPECIAL _Dirt

[fragment]
void main() {
    o = vec4(clean, 1);
#ifdef SPECIAL
    vec3 a = c.rgb * _Color.rgb; float gloss = shine.x, glow = shine.y;
    if (_Dirt > 0.) {
        float b = texture(_SrcTex, u).r, k = (smoothstep(.75 - _Dirt * .5, 1.15 - _Dirt * .2, b) * .5 + .2) * _Dirt;
        a = mix(a, vec3(.56, .43, .30) * (.75 + .3 * b), k); gloss *= 1. - k; glow *= 1. - k;
    }
    o = veiled(coat(a, c.rgb, gloss, glow));
#endif
}
