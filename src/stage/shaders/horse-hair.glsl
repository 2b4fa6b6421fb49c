// Mane, forelock and tail. _Dirt: how dirty, _SrcTex: where it sticks.
name horse hair
color _Color 1 1 1 1
number _Dirt 0
texture _SrcTex
vector _Veil 0 0 0 1
when SPECIAL _Veil _Dirt

[vertex]
out vec3 p, n; out vec4 c; out vec2 u, shine;
void main() {
    place();
    p = at; n = facing; u = uv; c = color; shine = uv12.xy;
    gl_Position = seen(at);
}
[fragment]
in vec3 p, n; in vec4 c; in vec2 u, shine; out vec4 o;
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
    vec3 a = c.rgb * _Color.rgb; float gloss = shine.x, glow = shine.y;
#ifdef SPECIAL
    if (_Dirt > 0.) {
        float b = texture(_SrcTex, u).r, k = (smoothstep(.75 - _Dirt * .5, 1.15 - _Dirt * .2, b) * .5 + .2) * _Dirt;
        a = mix(a, vec3(.56, .43, .30) * (.75 + .3 * b), k); gloss *= 1. - k; glow *= 1. - k;
    }
#endif
    o = vec4(veiled(coat(a, c.rgb, gloss, glow, c.a, p, n)), 1);
}
