// A flat picture in a colour. Pictures hold their colours multiplied by opacity already; vertex colours are plain, c is not.
color _Color 1 1 1 1
fades _Color
texture _MainTex
corners _Color
blend premultiplied
cull none

[vertex]
out vec4 c; out vec2 u; out vec3 p;
void main() {
    place();
    c = color * _Color;
    c.rgb *= c.a;
    u = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    p = at;
    gl_Position = seen(at);
}
[fragment]
in vec4 c; in vec2 u; in vec3 p; out vec4 o;
