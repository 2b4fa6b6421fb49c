// A picture that has lost its life: its greys through a ramp, with a rest of its own colours.
name Vorel Works/Color Ramp Desaturated Simple
color _Color 1 1 1 1
texture _MainTex
texture _RampTex
number _DesaturationRatio 0.65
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
void main() {
    vec4 t = texture(_MainTex, u);
    vec3 plain = t.rgb / max(t.a, .004);
    float grey = dot(plain, vec3(.299, .587, .114));
    o = vec4(mix(plain, texture(_RampTex, vec2(clamp(grey, .004, .996), .5)).rgb, _DesaturationRatio) * c.rgb, 1) * (t.a * c.a);
}
