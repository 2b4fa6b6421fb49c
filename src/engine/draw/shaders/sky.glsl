// Three colours from the horizon to the top of the sky, behind everything.
name sky
color _Top 0.227 0.588 0.918 1
color _Middle 0.525 0.808 0.965 1
color _Horizon 0.914 0.933 0.965 1
number _Height 0.35
cull none
depth read

[vertex]
out vec3 d;
void main() {
    d = ahead.xyz + raySide.xyz * point.x * 2. + rayUp.xyz * point.y * 2.;
    gl_Position = vec4(point.xy * 2., 1, 1);
}
[fragment]
in vec3 d; out vec4 o;
void main() {
    float h = normalize(d).y / _Height;
    vec3 c = mix(_Horizon.rgb, _Middle.rgb, smoothstep(0., .45, h));
    o = vec4(mix(c, _Top.rgb, smoothstep(.35, 1., h)), 1);
}
