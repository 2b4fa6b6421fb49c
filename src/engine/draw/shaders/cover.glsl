// One picture over the whole target.
name cover
color _Color 1 1 1 1
fades _Color
texture _MainTex
blend premultiplied
cull none
depth ignore

[vertex]
out vec2 u;
void main() {
    u = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = vec4(point.xy * 2., 0, 1);
}
[fragment]
in vec2 u; out vec4 o;
void main() { o = texture(_MainTex, u) * vec4(_Color.rgb * _Color.a, _Color.a); }
