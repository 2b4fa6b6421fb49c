// The horse's skin with eyes and ornaments. _Color2 says how dirty body, legs and head are (red, green, blue, each up to alpha), _Color3 is the mud.
// _MudTex: splashes, the brightest places come first and go last. _Parts: where the legs end, where the head begins (height, depth). _Smear: on the cheeks.
name horse
with coat
color _Color2 0 0 0 0.706
color _Color3 0.56 0.43 0.30 1
vector _Parts 0.95 1.62 0.55 0
vector _Smear 0 1.9 1.2 0.1
texture _MudTex
when SPECIAL _Color2

[vertex]
#ifdef SPECIAL
out vec3 dusty; out vec4 dirt;      // dirt: how near the splashes are to showing, the same on the cheeks, dust around splashes and everywhere
#endif
void main() {
    wear();
#ifdef SPECIAL
    vec3 d = _Color2.rgb / max(_Color2.a, .01);
    d += vec3(.15, .06, .45) * (1. - d) * smoothstep(0., .05, d);      // the last spots are still worth a stroke of the brush
    float legs = smoothstep(_Parts.x, _Parts.x * .8, q.y), head = smoothstep(_Parts.y, _Parts.y + .16, q.y) * smoothstep(_Parts.z, _Parts.z + .15, q.z);
    float much = dot(d, vec3(1. - legs - head, legs, head)), h = q.y / _Parts.x, dust = much * (1. - head);
    dusty = aired(worn(_Color3.rgb * .6 + .3, .3));
    dirt = vec4(-9, -9, 0, 0);
    if (d != vec3(0) && shine.y < .5 && shine.x < .45)      // not on eyes and ornaments
        // boots of mud up from the hooves, thrown at chest, belly and haunches, a smear on each cheek, dust all round
        dirt = vec4(much * max(2.1 - 1.9 * h, 1.95 - 1.5 * h) - 1., .58 * d.b - .36 * length((vec3(abs(q.x), q.yz) - _Smear.xyz) * vec3(1., 1.6, .8)) / _Smear.w - .18,
            dust * .4, dust * .35 * smoothstep(1.6, .3, h));
#endif
}
[fragment]
#ifdef SPECIAL
in vec3 dusty; in vec4 dirt;
// How thick, and how much its surface looks up to the light.
vec2 mud(vec2 p) {
    vec2 t = texture(_MudTex, p * .8).rg;
    return vec2(t.x, t.x - t.y);
}
#endif
void main() {
    o = vec4(clean, 1);
#ifdef SPECIAL
    vec2 t = mix(mud(q.xy + .37), mud(q.zy), side);
    float smear = dirt.y + .36 * mud(vec2(q.z, q.y + q.x) * 2.3).x, over = max(dirt.x + t.x, smear);
    vec3 r = mix(clean, dusty, dirt.z * smoothstep(-.4, 0., over) + dirt.w);
    vec3 wet = dusty * _Color3.rgb / (_Color3.rgb * .6 + .3) * clamp(.95 + 2.4 * t.y * smoothstep(.7, .1, over), .7, 1.5) * (over > smear ? 1. : 1.4);      // the smear lies in the face's own shade
    o = veiled(mix(r, wet, smoothstep(0., .05, over)));
#endif
}
