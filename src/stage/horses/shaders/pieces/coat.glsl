// Everything on a horse: lit at its corners, which lie close enough, and what a hit does to it. _Veil: paleness, light round the edges, w: how much of the horse is there.
color _Color 1 1 1 1
vector _Veil 0 0 0 1
vector _Aura 1 1 1 1
when SPECIAL _Veil

[vertex]
out vec3 clean, light, glance, q; out vec4 c; out vec2 u, shine; out float spark, edge, side, far;
vec3 worn(vec3 a, float gloss) { return a * a * light + glance + key.rgb * spark * gloss; }
vec3 aired(vec3 r) { return sqrt(mix(tone(r), fog.rgb * fog.rgb, far)); }
void wear() {
    place();
    vec3 v = normalize(eye.xyz - at), a = color.rgb * _Color.rgb;
    q = point; c = color; u = uv; shine = uv12.xy; side = smoothstep(.35, .65, abs(normal.x) / (abs(normal.x) + abs(normal.z) + 1e-9)); far = fogAt(at);
    edge = 1. - abs(dot(facing, v));
    glance = lit(vec3(0), facing, color.a, v);
    light = lit(vec3(1), facing, color.a, v) - glance;
    float s = max(dot(normalize(sun.xyz + v), facing), 0.); s *= s; s *= s; s *= s;
    float w = s * s * s * s;
    spark = s * .16 + w * w * .9;      // a broad sheen, a small bright spark
    clean = aired(mix(worn(a, shine.x), color.rgb * color.rgb * 1.6, shine.y));
    gl_Position = seen(at);
}
[fragment]
in vec3 clean, light, glance, q; in vec4 c; in vec2 u, shine; in float spark, edge, side, far; out vec4 o;
// For colours that change between the corners. What glows keeps its own.
vec3 coat(vec3 a, vec3 own, float gloss, float glow) {
    vec3 r = a * a * light + glance + key.rgb * spark * gloss;
    return sqrt(mix(tone(mix(r, own * own * 1.6, glow)), fog.rgb * fog.rgb, far));
}
vec4 veiled(vec3 r) {
#ifdef SPECIAL
    if (!isThere(_Veil.w)) discard;
    r = mix(r, vec3(1, .88, .92), _Veil.x);
    r = mix(r, _Aura.rgb, _Veil.y * (.06 + .85 * edge * edge));
#endif
    return vec4(r, 1);
}
