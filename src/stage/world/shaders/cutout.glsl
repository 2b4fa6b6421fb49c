// For the weakest machines: lit and painted like all plants, but nothing that moves.
name Vorel Works/Unlit Transparent Cutout Color
color _Color 1 1 1 1
texture _MainTex
queue 2450
keyword LEAFY

[vertex]
out vec3 c;
#ifdef LEAFY
out vec3 u;
#endif
void main() {
    float code = floor((uv.x + 8.) / 16.), glow = mod(code, 16.) / 15.;
    place();
    float lies = weather.y * (1. - glow) * smoothstep(.25, .75, facing.y) * .8;
    vec3 ink = mix(color.rgb * (.96 + .10 * sin(at.x * .31 + at.z * .2)), vec3(.94, .96, 1), lies) * _Color.rgb;
    c = shown(mix(lit(ink, facing, color.a, normalize(eye.xyz - at)), color.rgb * color.rgb * 1.7, glow), at);
#ifdef LEAFY
    u = vec3(uv.x - 16. * code, uv.y, floor(code / 256.) / 3. * (1. - .6 * lies) * (1. - fogAt(at)));
#endif
    gl_Position = seen(at);
}
[fragment]
in vec3 c; out vec4 o;
#ifdef LEAFY
in vec3 u;
void main() { o = vec4(c * mix(vec3(1), texture(_MainTex, u.xy).rgb * 1.62, u.z), 1); }
#else
void main() { o = vec4(c, 1); }
#endif
