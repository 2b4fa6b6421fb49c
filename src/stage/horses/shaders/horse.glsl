// The horse's skin with eyes and ornaments. _Color2 says how dirty body, legs and head are (red, green, blue, each up to alpha), _Color3 is the mud.
// _MudTex: splashes, the brightest places come first and go last. _Parts: where the legs end, where the head begins (height, depth). _Smear: on the nose.
name horse
with coat
color _Color2 0 0 0 0.706
color _Color3 0.56 0.43 0.30 1
vector _Parts 0.95 1.62 0.55 0
vector _Smear 0 1.9 1.2 0.1
texture _MudTex
when SPECIAL _Color2

[fragment]
void main() {
    vec3 a = c.rgb * _Color.rgb; float gloss = shine.x;
#ifdef SPECIAL
    vec3 dirt = _Color2.rgb / max(_Color2.a, .01);
    if (dirt != vec3(0) && shine.y < .5 && gloss < .45) {
        float legs = smoothstep(_Parts.x, _Parts.x * .8, q.y), head = smoothstep(_Parts.y, _Parts.y + .16, q.y) * smoothstep(_Parts.z, _Parts.z + .15, q.z);
        float d = dot(dirt, vec3(1. - legs - head, legs, head)), h = q.y / _Parts.x, 
            t = min(.62 * (texture(_MudTex, q.zy * .8).r + texture(_MudTex, q.xy * .8 + .37).r), 1.);      // from two sides, so that nothing is drawn out
        // up from the hooves, thrown over the belly, dust on the back, one smear on the nose
        float least = 1.02 - d * mix(1.5 - 1.1 * h, .50 - .20 * h, clamp(h * 1.6 - .9, 0., 1.)) * (1. - smoothstep(0., .4, head));
        float smear = dirt.b * 1.15 - length((q - _Smear.xyz) * vec3(1., 1.7, .9)) / _Smear.w - .3 * t + .15;
        float k = max(smoothstep(least, least + .07, t + .02), smoothstep(0., .18, smear)), dry = 4. * k * (1. - k);
        a = mix(a, _Color3.rgb * .5 + .42, .5 * dirt.r * (1. - head) * smoothstep(.35, 1., normalize(n).y) * (.5 + t));
        a = mix(a, _Color3.rgb * (.86 + .22 * t + .35 * dry), .93 * k);
        gloss *= 1. - k;
    }
#endif
    o = veiled(coat(a, c.rgb, gloss, shine.y));
}
