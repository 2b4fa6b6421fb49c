// A game's picture seen through a mask, with a ring round it; it can flash white.
name Vorel Works/Hub Button
color _Color 1 1 1 1
texture _MainTex
texture _MaskTex
texture _OutlineTex
number _FlashAmount 0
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
void main() {
    vec4 picture = texture(_MainTex, u) * texture(_MaskTex, u).a, ring = texture(_OutlineTex, u);
    o = picture * (1 - ring.a) + ring;
    o.rgb = mix(o.rgb, vec3(o.a), _FlashAmount);
    o *= c;
}
