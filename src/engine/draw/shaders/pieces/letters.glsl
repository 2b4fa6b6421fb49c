// Letters from distances to their edges. Widths and offsets are in em; up to 0.15 of it is known around a letter.
color _Color 1 1 1 1
fades _Color
texture _MainTex
color _OutlineColor 0.243 0.129 0.282 1
number _OutlineWidth 0
color _UnderlayColor 0 0 0 0
vector _UnderlayOffset 0 0 0 0
when EDGED _OutlineWidth _UnderlayColor
corners _Color
blend premultiplied
cull none

[vertex]
out vec4 c; out vec2 u; out vec3 p;
void main() {
    place();
    c = color * _Color;
    u = uv;
    p = at;
    gl_Position = seen(at);
}
[fragment]
in vec4 c; in vec2 u; in vec3 p; out vec4 o;
// pixels of the atlas: 48 to the em, distances known for 8
float inside(vec2 at, float wider, float soft) { return smoothstep(-soft, soft, (texture(_MainTex, at).r - .502) * 16.06 + wider); }
vec4 over(vec4 top, vec4 low) { return top + low * (1. - top.a); }
vec4 ink(vec4 k, float a) { return vec4(k.rgb, 1) * (k.a * a); }
vec4 letter() {
    float layer = floor(u.x * .5);      // 1: only edges; 2: only faces
    vec2 at = vec2(u.x - 2. * layer, u.y);
    vec2 size = vec2(textureSize(_MainTex, 0)), step = fwidth(u) * size;
    float soft = clamp(.5 * max(step.x, step.y), .08, 4.);
    vec4 r = layer == 1. ? vec4(0) : ink(c, inside(at, 0., soft));
#ifdef EDGED
    if (layer == 2.) return r;
    if (_OutlineWidth > 0.) r = over(r, ink(vec4(_OutlineColor.rgb, _OutlineColor.a * c.a), inside(at, _OutlineWidth * 48., soft)));
    if (_UnderlayColor.a > 0.) r = over(r, ink(vec4(_UnderlayColor.rgb, _UnderlayColor.a * c.a), inside(at - _UnderlayOffset.xy * 48. / size, _OutlineWidth * 48., soft * 2.)));
#endif
    return r;
}
