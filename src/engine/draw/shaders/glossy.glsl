// Things seen near: light for each pixel, a broad sheen and a small spark. _Veil is laid over all.
name glossy
color _Color 1 1 1 1
texture _MainTex
number _Gloss 0.5
vector _Veil 0 0 0 0

[vertex]
out vec3 p, n; out vec4 c; out vec2 u;
void main() {
    place();
    p = at; n = facing; c = vec4(color.rgb * _Color.rgb, color.a);
    u = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = seen(at);
}
[fragment]
in vec3 p, n; in vec4 c; in vec2 u; out vec4 o;
void main() {
    vec3 m = normalize(n), v = normalize(eye.xyz - p), r = lit(c.rgb * texture(_MainTex, u).rgb, m, c.a, v);
    float s = max(dot(normalize(sun.xyz + v), m), 0.); s *= s; s *= s; s *= s; s *= s;
    float w = s * s * s * s;
    r += key.rgb * _Gloss * (s * .16 + w * w * .9);
    o = vec4(mix(shown(r, p), _Veil.rgb, _Veil.a), 1);
}
