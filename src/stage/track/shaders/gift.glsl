// Gifts on the road: light for each pixel, a wet shine, and their own glow, so that they are bright at every hour.
name Velmora/Gift
color _Color 1 1 1 1
number _Warmth 0.45
texture _MainTex

[vertex]
out vec3 p, n, c; out vec2 u; out float open;
void main() {
    place();
    p = at; n = facing; c = color.rgb * _Color.rgb; open = color.a; u = uv;
    gl_Position = seen(at);
}
[fragment]
in vec3 p, n, c; in vec2 u; in float open; out vec4 o;
void main() {
    if (_Color.a < .5) discard;
    vec3 ink = c * texture(_MainTex, u).rgb, m = normalize(n), v = normalize(eye.xyz - p), r = lit(ink, m, open, v);
    float s = max(dot(normalize(sun.xyz + v), m), 0.); s *= s; s *= s; s *= s;
    float f = 1. - max(dot(m, v), 0.);
    r = mix(r, ink * ink * 1.45, _Warmth) + key.rgb * (s * .16 + s * s * s * s * .9) + ink * f * f * .6;
    o = vec4(shown(r, p), 1);
}
