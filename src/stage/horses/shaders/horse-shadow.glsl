// The horse pressed flat along the light. Every pixel takes the depth of the ground itself, and every triangle lies a hair deeper than the one before: no place darkens twice.
// _Plane: the ground (direction, distance). _Dark: how dark. The colour's own opacity belongs to the game, which switches it on and off after a hit: it does not count here.
name horse shadow
color _Color 0.16 0.07 0.28 1
number _Dark 0.36
vector _Plane 0 1 0 0
blend premultiplied
depth write
queue 2900

[vertex]
void main() {
    place();
    vec3 g = _Plane.xyz, p = at - sun.xyz * ((dot(g, at) - _Plane.w) / max(dot(g, sun.xyz), .2));
    gl_Position = seen(p + g * .02);
}
[fragment]
out vec4 o;
void main() {
    vec2 s = fract(gl_FragCoord.xy / weather.zw) * 2. - 1.;      // also in a part of the window
    vec3 ray = ahead.xyz + raySide.xyz * s.x + rayUp.xyz * s.y;
    float t = (_Plane.w + .02 - dot(_Plane.xyz, eye.xyz)) / dot(_Plane.xyz, ray);
    vec4 h = toClip * vec4(eye.xyz + ray * t, 1);
    gl_FragDepth = clamp(h.z / h.w * .5 + .5 - 1e-4 + float(gl_PrimitiveID) * 6e-8, 0., 1.);
    o = vec4(_Color.rgb, 1) * _Dark;
}
