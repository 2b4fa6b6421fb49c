// One picture over the whole target; its place in the picture is u.
texture _MainTex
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
