// Colours as they are.
name unlit
color _Color 1 1 1 1
texture _MainTex

[vertex]
out vec4 c; out vec2 u;
void main() {
    place();
    c = color * _Color;
    u = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = seen(at);
}
[fragment]
in vec4 c; in vec2 u; out vec4 o;
void main() { o = vec4(texture(_MainTex, u).rgb * c.rgb, 1); }
