// Soft particles that all lie at one depth of the interface.
name Vorel Works/Flat Particle Alpha Blended
color _Color 1 1 1 1
texture _MainTex
number _WorldDepth 0
keyword PICTURE
blend premultiplied
cull none

[vertex]
out vec4 c; out vec2 u;
void main() {
    place();
    at.z = _WorldDepth;
    c = color * _Color;
    u = uv;
    gl_Position = seen(at);
}
[fragment]
in vec4 c; in vec2 u; out vec4 o;
void main() {
#ifdef PICTURE
    o = texture(_MainTex, u) * vec4(c.rgb * c.a, c.a);
#else
    vec2 q = u * 2. - 1.;
    float f = max(0., 1. - dot(q, q)); f *= f;
    o = vec4(c.rgb, 1) * (c.a * f);
#endif
}
