// Soft round lights and puffs. _Glow 0 covers what is behind, 1 adds to it; _Lit 1 is dust, which is dark at night, _Leaf 1 a leaf. For pictures take "sprite" or "glow".
name particles
color _Color 1 1 1 1
fades _Color
number _Glow 0
number _Lit 0
number _Near 2
number _Leaf 0
corners _Color _Glow
blend premultiplied
cull none

[vertex]
out vec4 c; out vec2 u;
void main() {
    place();
    c = color * _Color;
    c.rgb *= mix(vec3(1), min(vec3(1), sqrt(tone(lit(vec3(1), vec3(0, 1, 0), 1., vec3(0, 1, 0))))), _Lit);
    gl_Position = seen(at);
    c.a *= max(eye.w, smoothstep(_Near * .25, _Near, gl_Position.w));       // what flies into the eye would fill the picture
    c = vec4(c.rgb, 1. - _Glow - ownGlow) * (c.a * (1. - fogAt(at) * .7));
    u = uv * 2. - 1.;
    vec4 nearer = seen(mix(at, eye.xyz, min(.5, .6 / distance(at, eye.xyz)) * _Lit));        // or the road would cut dust off along a straight line
    gl_Position.z = nearer.z / nearer.w * gl_Position.w;
}
[fragment]
in vec4 c; in vec2 u; out vec4 o;
void main() {
    float f = max(0., 1. - dot(u, u)); f *= f;
    if (_Leaf > 0.) f = smoothstep(0., .15, .5 * (1. - u.y * u.y) - abs(u.x));
    o = c * f;
}
