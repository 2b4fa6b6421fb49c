// Everything beside the road, lit at its corners. One number carries what a corner is made of: see SceneryMesh.
// LEAFY: painted leaves over it. NEEDLES: drawn ones, which cost far less.
color _Color 1 1 1 1
number _AdditiveRatio 0
number _DesaturationRatio 0
number _Nearer 0
texture _MainTex
keyword LEAFY NEEDLES

[vertex]
out vec3 c;
#if defined LEAFY || defined NEEDLES
out vec3 u;
#endif
void main() {
    float code = floor((uv.x + 8.) / 16.);
    float glow = mod(code, 16.) / 15., sway = mod(floor(code / 16.), 16.) / 15.;
    vec3 q = point;
    q.xz += sway * .12 * vec2(sin(time * 1.7 + q.x * .9 + q.z * .6), cos(time * 1.3 + q.z * .8 + q.x * .4));
    place(q);
    float own = .96 + .10 * sin(at.x * .31 + sin(at.z * .23) * 2.);      // no two quite alike
    float lies = weather.y * (1. - glow) * smoothstep(.25, .75, facing.y) * (.70 + .22 * sin(at.x * 3. + at.z * 2.));
    vec3 ink = mix(color.rgb * own, vec3(.94, .96, 1), lies) * _Color.rgb;
    vec3 r = lit(ink, facing, color.a, normalize(eye.xyz - at));
    r = mix(r, color.rgb * color.rgb * 1.7, glow) + _AdditiveRatio * _Color.rgb;
    r = mix(r, vec3(dot(r, vec3(.3, .6, .1))), _DesaturationRatio);
    c = shown(r, at);
#if defined LEAFY || defined NEEDLES
    u = vec3(uv.x - 16. * code, uv.y, floor(code / 256.) / 3. * (1. - .6 * lies) * (1. - fogAt(at)));
#endif
#ifdef NEEDLES
    u.xy *= vec2(9, 2.4);
#endif
    gl_Position = seen(at);
    gl_Position.z -= _Nearer;      // a form that leaves lies over the one that comes
}
[fragment]
in vec3 c; out vec4 o;
#ifdef LEAFY
in vec3 u;
vec3 plant() { return c * mix(vec3(1), texture(_MainTex, u.xy).rgb * 1.62, u.z); }
#elif defined NEEDLES
in vec3 u;
// Tufts in rows, with dark gaps between their tips.
vec3 plant() {
    float y = u.y + 1.5 * abs(fract(.37 * u.x) - .5), row = floor(y);
    return c * (1. - u.z * clamp(2. * abs(fract(u.x + .5 * row) - .5) + row - y + .17, -.08, .30));
}
#else
vec3 plant() { return c; }
#endif
