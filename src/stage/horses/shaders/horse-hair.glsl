// Mane, forelock and tail. _Dirt is how dirty they are, _SrcTex where dirt sticks.
name horse hair
include coat
float _Dirt 0
texture _SrcTex
keyword SPECIAL when _Dirt

[vertex]
#ifdef SPECIAL
out vec3 dustColor;
#endif
void main() {
    shadeHorse();
#ifdef SPECIAL
    dustColor = displayColor(lightSurface(vec3(.56, .43, .30), 0.), fogAmount);
#endif
}
[fragment]
#ifdef SPECIAL
in vec3 dustColor;
#endif
void main() {
    fragColor = vec4(litColor, 1);
#ifdef SPECIAL
    float b = texture(_SrcTex, texCoord).r, k = (smoothstep(.75 - _Dirt * .5, 1.15 - _Dirt * .2, b) * .5 + .2) * _Dirt;
    fragColor = withEffects(mix(litColor, dustColor * (.75 + .3 * b), k));
#endif
}
