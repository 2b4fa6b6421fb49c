// The horse's skin with eyes and ornaments. _Color2.rgb is the dirt on body, legs and head, from 0 to alpha; _Color3 is the color of mud.
// _MudTex: splashes; its brightest spots appear first and vanish last. _DirtZones: where the legs end and the head begins (height, depth).
name horse
include coat
color _Color2 0 0 0 0.706
color _Color3 0.56 0.43 0.30 1
vector _DirtZones 0.95 1.62 0.55 0
vector _CheekSmear 0 1.9 1.2 0.1
texture _MudTex
keyword SPECIAL when _Color2

[vertex]
#ifdef SPECIAL
out vec3 dustColor; out vec4 dirt;      // dirt: thresholds for splashes and cheek smears, dust around splashes, dust everywhere
#endif
void main() {
    shadeHorse();
#ifdef SPECIAL
    vec3 d = _Color2.rgb / max(_Color2.a, .01);
    d += vec3(.15, .06, .45) * (1. - d) * smoothstep(0., .05, d);      // the last spots must stay visible enough to be brushed
    float legs = smoothstep(_DirtZones.x, _DirtZones.x * .8, localPosition.y);
    float head = smoothstep(_DirtZones.y, _DirtZones.y + .16, localPosition.y) * smoothstep(_DirtZones.z, _DirtZones.z + .15, localPosition.z);
    float dirtiness = dot(d, vec3(1. - legs - head, legs, head)), h = localPosition.y / _DirtZones.x, dust = dirtiness * (1. - head);
    dustColor = displayColor(lightSurface(_Color3.rgb * .6 + .3, .3), fogAmount);
    dirt = vec4(-9, -9, 0, 0);
    if (d != vec3(0) && glossAndGlow.y < .5 && glossAndGlow.x < .45)      // not on eyes and ornaments
        // mud up from the hooves and on chest, belly and haunches, a smear on each cheek, dust all over
        dirt = vec4(dirtiness * max(2.1 - 1.9 * h, 1.95 - 1.5 * h) - 1.,
            .58 * d.b - .36 * length((vec3(abs(localPosition.x), localPosition.yz) - _CheekSmear.xyz) * vec3(1., 1.6, .8)) / _CheekSmear.w - .18,
            dust * .4, dust * .35 * smoothstep(1.6, .3, h));
#endif
}
[fragment]
#ifdef SPECIAL
in vec3 dustColor; in vec4 dirt;
// Thickness, and how far the surface faces the light from above.
vec2 mud(vec2 p) {
    vec2 t = texture(_MudTex, p * .8).rg;
    return vec2(t.x, t.x - t.y);
}
#endif
void main() {
    fragColor = vec4(litColor, 1);
#ifdef SPECIAL
    vec2 t = mix(mud(localPosition.xy + .37), mud(localPosition.zy), sideWeight);
    float smear = dirt.y + .36 * mud(vec2(localPosition.z, localPosition.y + localPosition.x) * 2.3).x, over = max(dirt.x + t.x, smear);
    vec3 r = mix(litColor, dustColor, dirt.z * smoothstep(-.4, 0., over) + dirt.w);
    vec3 wet = dustColor * _Color3.rgb / (_Color3.rgb * .6 + .3) * clamp(.95 + 2.4 * t.y * smoothstep(.7, .1, over), .7, 1.5);
    wet *= over > smear ? 1. : 1.4;      // the smear lies in the face's own shade
    fragColor = withEffects(mix(r, wet, smoothstep(0., .05, over)));
#endif
}
