// Light without a body: the veil in a gate, sparks, a shimmer. Rings of it run to the middle.
name Velmora/Veil
color _Color 1 0.92 0.7 1
fades _Color
color _Rim 1 0.6 0.8 1
blend premultiplied
cull none

[vertex]
out vec2 u; out float k;
void main() {
    place();
    u = uv;
    k = .9 * _Color.a * (1. - fogAt(at) * .5);
    gl_Position = seen(at);
}
[fragment]
in vec2 u; in float k; out vec4 o;
void main() {
    float d = length(u), wave = .5 + .5 * sin(d * 13. - time * 3.2 + sin(atan(u.y, u.x) * 3. + time) * 1.2);
    float f = smoothstep(1.02, .82, d) * k;
    vec3 c = mix(_Color.rgb, _Rim.rgb, smoothstep(.25, 1., d) * .8);
    c = mix(c, vec3(1, 1, .94), (1. - smoothstep(0., .7, d)) * .65 + wave * .16);
    o = vec4(c * f, f * .92);
}
