// A green stem whose core glows up to _Cutoff. The edges stay green, to stand out from any crown.
name Velmora/Vine
include quad
color _Color 1 1 1 1
color _Glow 1 0.9 0.6 1
float _Cutoff 0

[fragment]
void main() {
    float across = abs(texCoord.y - .5) * 2.;
    vec3 green = mix(vec3(.61, .80, .42), vec3(.25, .42, .20), smoothstep(.3, .9, across));
    float glow = smoothstep(_Cutoff + .004, _Cutoff - .004, texCoord.x) * step(.001, _Cutoff) * smoothstep(.8, .45, across);
    float head = glow * smoothstep(.10, 0., _Cutoff - texCoord.x);
    vec3 c = mix(green, _Glow.rgb * (1.15 - .35 * across), glow) + head * .35;
    float a = smoothstep(1., .75, across) * _Color.a;
    fragColor = vec4(c * a, a);
}
