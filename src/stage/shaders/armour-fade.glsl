// Armour that appears: it grows out of light, from _Ratio 0 to 1.
name Vorel Works/Character/Armour Fade
color _Color 1 1 1 1
texture _MainTex
number _UnifyRatio 0
number _Ratio 1
blend premultiplied
depth write

[vertex]
out vec3 p, n; out vec4 c; out vec2 u;
void main() {
    place();
    p = at; n = facing; c = color; c.rgb *= _Color.rgb;
    u = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = seen(at);
}
[fragment]
in vec3 p, n; in vec4 c; in vec2 u; out vec4 o;
void main() {
    vec3 m = normalize(n), v = normalize(eye.xyz - p), r = lit(c.rgb * texture(_MainTex, u).rgb, m, c.a, v);
    float s = max(dot(normalize(sun.xyz + v), m), 0.); s *= s; s *= s; s *= s; s *= s;
    float w = s * s * s * s;
    r += key.rgb * (s * .12 + w * w * .7);
    vec3 k = mix(shown(r, p), vec3(1, .97, .86), _UnifyRatio);
    k = mix(vec3(1, .97, .86), k, smoothstep(.4, 1., _Ratio));
    o = vec4(k, 1) * smoothstep(0., .5, _Ratio);
}
