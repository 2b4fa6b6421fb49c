// One picture instead of the whole target.
name copy
texture _MainTex
cull none
depth ignore

[vertex]
out vec2 u;
void main() {
    u = uv;
    gl_Position = vec4(point.xy * 2., 0, 1);
}
[fragment]
in vec2 u; out vec4 o;
void main() { o = texture(_MainTex, u); }
