// A thin film before the horse: clear in its middle, bright at the rim, with petals of light that wander over it.
name Velmora/Bubble
color _Color 0.4 0.7 1 1
color _Rim 0.9 1 1 1
blend premultiplied
cull none
queue 3010

[vertex]
out vec2 u; out float slant;
void main() {
    place();
    u = uv;
    slant = 1. - abs(dot(facing, normalize(eye.xyz - at)));
    gl_Position = seen(at);
}
[fragment]
in vec2 u; in float slant; out vec4 o;
void main() {
    float turn = u.x * 6.2832, leaf = abs(sin(turn * 3. + u.y * 2.4 - time * .8)), wave = .5 + .5 * sin(u.y * 13. - time * 3.4);
    float edge = smoothstep(.72, .97, u.y) * smoothstep(1., .985, u.y);
    float k = .20 + .40 * slant * slant + .26 * smoothstep(.80, .98, leaf) * u.y + .12 * wave * u.y + .50 * edge;
    vec3 c = mix(_Color.rgb, _Rim.rgb, clamp(slant * .25 + edge * .75 + smoothstep(.8, 1., leaf) * .35, 0., 1.));
    k = min(k, .9) * _Color.a;
    o = vec4(c * k, k * .96);
}
