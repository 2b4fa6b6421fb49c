// The guardians' armour: enamel with a spark. _UnifyRatio 1 is all light.
name Vorel Works/Character/Armour
color _Color 1 1 1 1
texture _MainTex
number _UnifyRatio 0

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
    o = vec4(k, 1);
}
