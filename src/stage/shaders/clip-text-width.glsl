// Letters inside a window that scrolls sideways.
name Vorel Works/Clipped Width 3D Text Shader
color _Color 1 1 1 1
texture _MainTex
number _PositionTop -1000000
number _PositionBottom 1000000
color _OutlineColor 0.243 0.129 0.282 1
number _OutlineWidth 0
blend premultiplied
cull none

[vertex]
out vec4 c; out vec2 u; out vec3 p;
void main() {
    place();
    c = color * _Color;
    u = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    p = at;
    gl_Position = seen(at);
}
[fragment]
in vec4 c; in vec2 u; in vec3 p; out vec4 o;
vec4 ink(vec4 k, float a) { return vec4(k.rgb, 1) * (k.a * a); }
void main() {
    if (p.x < min(_PositionTop, _PositionBottom) || p.x > max(_PositionTop, _PositionBottom)) discard;
    vec2 size = vec2(textureSize(_MainTex, 0)), step = fwidth(u) * size;
    float soft = clamp(.5 * max(step.x, step.y), .08, 4.), d = (texture(_MainTex, u).r - .502) * 16.06;
    o = ink(c, smoothstep(-soft, soft, d));
    if (_OutlineWidth > 0.) o += ink(vec4(_OutlineColor.rgb, _OutlineColor.a * c.a), smoothstep(-soft, soft, d + _OutlineWidth * 48.)) * (1. - o.a);
}
