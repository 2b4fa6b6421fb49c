// A game's picture with the shape of a mask.
name Vorel Works/Tray Icon
color _Color 1 1 1 1
texture _MainTex
texture _SrcTex
blend premultiplied
cull none

[vertex]
out vec4 c; out vec2 u;
void main() {
    place();
    c = color * _Color;
    c.rgb *= c.a;
    u = uv;
    gl_Position = seen(at);
}
[fragment]
in vec4 c; in vec2 u; out vec4 o;
void main() { o = texture(_MainTex, u) * texture(_SrcTex, u).a * c; }
