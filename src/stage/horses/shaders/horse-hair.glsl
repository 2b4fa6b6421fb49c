// Mane, forelock and tail. _Dirt: how dirty, _SrcTex: where it sticks.
name horse hair
with coat
number _Dirt 0
texture _SrcTex
when SPECIAL _Dirt

[vertex]
#ifdef SPECIAL
out vec3 dusty;
#endif
void main() {
    wear();
#ifdef SPECIAL
    dusty = aired(worn(vec3(.56, .43, .30), 0.));
#endif
}
[fragment]
#ifdef SPECIAL
in vec3 dusty;
#endif
void main() {
    o = vec4(clean, 1);
#ifdef SPECIAL
    float b = texture(_SrcTex, u).r, k = (smoothstep(.75 - _Dirt * .5, 1.15 - _Dirt * .2, b) * .5 + .2) * _Dirt;
    o = veiled(mix(clean, dusty * (.75 + .3 * b), k));
#endif
}
