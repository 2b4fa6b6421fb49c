// The horse's skin with eyes and ornaments. _Color2 says how dirty body, legs and head are (red, green, blue, each up to alpha), _Color3 is the dust.
// _Parts: where the legs end, where the head begins (height, depth). _Veil: paleness after a hit; w: how much of the horse is there.
name horse
color _Color 1 1 1 1
color _Color2 0 0 0 0.706
color _Color3 0.56 0.43 0.30 1
vector _Parts 0.95 1.62 0.55 0
vector _Veil 0 0 0 1
when SPECIAL _Veil _Color2

[vertex]
out vec3 p, n, q; out vec4 c; out vec2 shine;
void main() {
    place();
    p = at; n = facing; q = point; c = color; shine = uv12.xy;
    gl_Position = seen(at);
}
[fragment]
in vec3 p, n, q; in vec4 c; in vec2 shine; out vec4 o;
// Light for each pixel: a broad sheen, a small bright spark; what glows keeps its own colour.
vec3 coat(vec3 a, vec3 own, float gloss, float glow, float open, vec3 p, vec3 n) {
    vec3 m = normalize(n), v = normalize(eye.xyz - p), r = lit(a, m, open, v);
    float s = max(dot(normalize(sun.xyz + v), m), 0.); s *= s; s *= s; s *= s;
    float w = s * s * s * s;
    r += key.rgb * gloss * (s * .16 + w * w * .9);
    return shown(mix(r, own * own * 1.6, glow), p);
}
// A ghost after a hit; below that a sieve of pixels that lets the world through.
vec3 veiled(vec3 r) {
#ifdef SPECIAL
    vec2 g = floor(mod(gl_FragCoord.xy, 4.));
    float sieve = fract(g.x * .5 + g.y * .25 + floor(g.x * .5) * .125 + floor(g.y * .5) * .0625 + .03);
    if (_Veil.w < 1. && sieve > _Veil.w) discard;
    r = mix(r, vec3(1, .88, .92), _Veil.x);
#endif
    return r;
}
void main() {
    vec3 a = c.rgb * _Color.rgb; float gloss = shine.x;
#ifdef SPECIAL
    vec3 dirt = _Color2.rgb / max(_Color2.a, .01);
    if (dirt != vec3(0) && shine.y < .5 && gloss < .45) {       // soft blotches, more toward the hooves; the eyes stay clean
        float legs = smoothstep(_Parts.x, _Parts.x * .8, q.y), head = smoothstep(_Parts.y, _Parts.y + .16, q.y) * smoothstep(_Parts.z, _Parts.z + .15, q.z);
        float d = dot(dirt, vec3(1. - legs - head, legs, head));
        vec3 u = q * 12. + sin(q.yzx * 7.) * 1.4, w = u * 2.7 + 1.;
        float b = .5 + .5 * sin(u.x) * sin(u.y) * sin(u.z), e = .5 + .5 * sin(w.x) * sin(w.y) * sin(w.z);
        float edge = mix(1.02, .56, d) - .14 * d * smoothstep(_Parts.x * 1.4, _Parts.x * .5, q.y);
        float k = max(smoothstep(edge, edge + .10, b), smoothstep(edge + .1, edge + .2, e)) * .70 + d * .10;
        a = mix(a, _Color3.rgb * (.85 + .25 * b), k); gloss *= 1. - k;
    }
#endif
    o = vec4(veiled(coat(a, c.rgb, gloss, shine.y, c.a, p, n)), 1);
}
