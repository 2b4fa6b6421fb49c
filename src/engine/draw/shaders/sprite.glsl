// Flat pictures with soft edges. Pictures hold their colours multiplied by opacity already; vertex colours are plain.
name sprite
color _Color 1 1 1 1
fades _Color
texture _MainTex
blend premultiplied
cull none

[vertex]
out vec4 c; out vec2 u;
void main() {
    place();
    c = color * _Color;
    c.rgb *= c.a;
    u = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = seen(at);
}
[fragment]
in vec4 c; in vec2 u; out vec4 o;
void main() { o = texture(_MainTex, u) * c; }
