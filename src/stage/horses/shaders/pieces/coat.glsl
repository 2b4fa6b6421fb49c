// Everything on a horse: light for each pixel, and what a hit does to it. _Veil: paleness, light round the edges, w: how much of the horse is there.
color _Color 1 1 1 1
vector _Veil 0 0 0 1
vector _Aura 1 1 1 1
when SPECIAL _Veil

[vertex]
out vec3 p, n, q; out vec4 c; out vec2 u, shine; out float far;
void main() {
    place();
    p = at; n = facing; q = point; c = color; u = uv; shine = uv12.xy; far = fogAt(at);
    gl_Position = seen(at);
}
[fragment]
in vec3 p, n, q; in vec4 c; in vec2 u, shine; in float far; out vec4 o;
// A broad sheen, a small bright spark; what glows keeps its own colour.
vec3 coat(vec3 a, vec3 own, float gloss, float glow) {
    vec3 m = normalize(n), v = normalize(eye.xyz - p), r = lit(a, m, c.a, v);
    float s = max(dot(normalize(sun.xyz + v), m), 0.); s *= s; s *= s; s *= s;
    float w = s * s * s * s;
    r += key.rgb * gloss * (s * .16 + w * w * .9);
    return sqrt(mix(tone(mix(r, own * own * 1.6, glow)), fog.rgb * fog.rgb, far));
}
vec4 veiled(vec3 r) {
#ifdef SPECIAL
    if (!isThere(_Veil.w)) discard;
    r = mix(r, vec3(1, .88, .92), _Veil.x);
    float f = 1. - abs(dot(normalize(n), normalize(eye.xyz - p)));
    r = mix(r, _Aura.rgb, _Veil.y * (.06 + .85 * f * f));
#endif
    return vec4(r, 1);
}
