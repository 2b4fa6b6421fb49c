// A piece of the ground, dark where round limbs stand before the sun. The nearer they are to the ground, the thinner they are and the sharper their shadow.
// _Trunk, _Thighs, _Shins: four limbs each, from where to where across the light. _Girths: how thick, as 1 / r * r. _Side, _Along: across the light.
// _Dark: how dark. The colour's own opacity belongs to the game, which switches it on and off after a hit: it does not count here.
name horse shadow
color _Color 0.16 0.07 0.28 1
number _Dark 0.36
vector _Side 1 0 0 0
vector _Along 0 0 1 0
matrix _Trunk
matrix _Thighs
matrix _Shins
matrix _Girths
blend premultiplied
cull none
queue 2900

[vertex]
out vec2 q;
void main() {
    place();
    q = vec2(dot(_Side, vec4(at, 1)), dot(_Along, vec4(at, 1)));
    gl_Position = seen(at);
    vec4 nearer = seen(at + normalize(eye.xyz - at) * .07);      // the ground is not quite flat
    gl_Position.z = nearer.z / nearer.w * gl_Position.w;
}
[fragment]
in vec2 q; out vec4 o;
float behind(vec4 limb, float thick) {
    vec2 p = q - limb.xy, way = limb.zw - limb.xy;
    p -= way * clamp(dot(p, way) / (dot(way, way) + 1e-5), 0., 1.);
    return dot(p, p) * thick;
}
void main() {
    float d = 9.;
    for (int i = 0; i < 4; i++)
        d = min(min(d, behind(_Trunk[i], _Girths[0][i])), min(behind(_Thighs[i], _Girths[1][i]), behind(_Shins[i], _Girths[2][i])));
    o = vec4(_Color.rgb, 1) * _Dark * (1. - smoothstep(.55, 1.5, sqrt(d)));
}
