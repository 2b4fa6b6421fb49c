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
#ifdef SPECIAL
// How thick, and how much its surface looks up to the light.
vec2 mud(vec2 p) {
    vec2 t = texture(_MudTex, p * .8).rg;
    return vec2(t.x, t.x - t.y);
}
#endif
void main() {
    o = vec4(clean, 1);
#ifdef SPECIAL
    vec3 a = c.rgb * _Color.rgb; float gloss = shine.x;
    vec3 dirt = _Color2.rgb / max(_Color2.a, .01);
    dirt += vec3(.15, .06, .45) * (1. - dirt) * smoothstep(0., .05, dirt);      // the last spots are still worth a stroke of the brush
    if (dirt != vec3(0) && shine.y < .5 && gloss < .45) {
        float legs = smoothstep(_Parts.x, _Parts.x * .8, q.y), head = smoothstep(_Parts.y, _Parts.y + .16, q.y) * smoothstep(_Parts.z, _Parts.z + .15, q.z);
        float d = dot(dirt, vec3(1. - legs - head, legs, head)), h = q.y / _Parts.x;
        vec2 t = mix(mud(q.xy + .37), mud(q.zy), side);
        // boots of mud up from the hooves, thrown at chest, belly and haunches, one smear on the nose, dust all round
        float most = d * max(2.1 - 1.9 * h, 1.95 - 1.5 * h);
        float smear = dirt.b * 1.45 - .9 * length((q - _Smear.xyz) * vec3(1., 1.6, .8)) / _Smear.w + .9 * (mud(vec2(q.z, q.y + q.x) * 2.3).x - .5);
        float over = max(most + t.x - 1., smear * .4), k = smoothstep(0., .05, over);
        float dust = d * (1. - head) * (.4 * smoothstep(-.4, 0., over) + .35 * smoothstep(1.6, .3, h));
        a = mix(a, _Color3.rgb * .6 + .3, dust);
        a = mix(a, _Color3.rgb * clamp(.95 + 2.4 * t.y * smoothstep(.7, .1, over), .7, 1.5), k);
        gloss = mix(gloss, .3, k);
    }
    o = veiled(coat(a, c.rgb, gloss, shine.y));
#endif
}
