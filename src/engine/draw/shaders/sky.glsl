// A gradient of three colors from the horizon to the zenith, behind everything.
name sky
color _Top 0.227 0.588 0.918 1
color _Middle 0.525 0.808 0.965 1
color _Horizon 0.914 0.933 0.965 1
cull none
depth read

[vertex]
out vec3 direction;
void main() {
    direction = viewForward.xyz + viewRight.xyz * position.x * 2. + viewUp.xyz * position.y * 2.;
    gl_Position = vec4(position.xy * 2., 1, 1);
}
[fragment]
in vec3 direction; out vec4 fragColor;
void main() {
    float h = normalize(direction).y / .35;
    vec3 c = mix(_Horizon.rgb, _Middle.rgb, smoothstep(0., .45, h));
    fragColor = vec4(mix(c, _Top.rgb, smoothstep(.35, 1., h)), 1);
}
