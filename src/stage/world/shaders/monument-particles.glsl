// Lights and dust around monuments, thinner toward the mist at their feet.
name VelMora/Scenery/Particles
color _Color 1 1 1 1
texture _MainTex
number _FogHeight 0
number _Gradient 12
blend premultiplied
cull none

[vertex]
out vec4 c; out vec2 u;
void main() {
    place();
    c = color * _Color;
    c.a *= clamp((at.y - _FogHeight) / max(_Gradient, .01) + .4, 0., 1.);
    u = uv * 2. - 1.;
    gl_Position = seen(at);
}
[fragment]
in vec4 c; in vec2 u; out vec4 o;
void main() { float f = max(0., 1. - dot(u, u)); f *= f * c.a; o = vec4(c.rgb * f, f * .5); }
