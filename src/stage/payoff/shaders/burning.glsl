// A sprite that burns away from right to left behind a glowing edge.
name Velmora/Burning
include sprite
include clip
float _Ratio 0.55

[fragment]
float wave(vec2 p) { return sin(p.x * 31. + sin(p.y * 17.) * 2.) * .5 + sin(p.y * 43. + p.x * 11.) * .5; }
void main() {
    if (isClipped(fragPosition.y)) discard;
    vec4 color = texture(_MainTex, texCoord) * tint.a;
    float edge = _Ratio / .5 - texCoord.x - .05 - wave(texCoord * vec2(1., .6)) * .03;
    float unburnt = smoothstep(0., .012, edge), heat = unburnt * (1. - smoothstep(.012, .10, edge)) * color.a;
    heat *= smoothstep(0., .01, .55 - _Ratio);         // starts to glow gradually
    fragColor = color * unburnt;
    fragColor.rgb = mix(fragColor.rgb, vec3(1., .62, .14) * color.a, heat * .9) + vec3(1., .85, .4) * heat * heat * .7;
    fragColor *= edgeFade(fragPosition.y);             // clipped like the list that it belongs to
}
