// Like "sprite", but adds its light to what is behind.
name glow
color _Color 1 1 1 1
fades _Color
texture _MainTex
corners _Color
blend add
cull none

[vertex]
out vec4 c; out vec2 u;
void main() {
    place();
    c = color * _Color;
    c.rgb *= c.a * (1. - fogAt(at) * .7);
    u = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = seen(at);
}
[fragment]
in vec4 c; in vec2 u; out vec4 o;
void main() { o = vec4((texture(_MainTex, u) * c).rgb, 0); }
