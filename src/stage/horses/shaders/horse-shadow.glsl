// A piece of ground, darkened where capsules block the sun. Near the ground they are thinner and their shadow is sharper.
// _Trunk, _Thighs, _Shins: the ends of four capsules each, projected along the light onto _LightAxisX and _LightAxisY.
// _InverseSquaredRadii: 1 / (r * r) of each.
// _Ground: heights of four rows of the road. _GroundRows: depth of the first, distance between two. Where the road rises, the shadow bends with it.
// The opacity of _Color is ignored: the game toggles it after a hit.
name horse shadow
color _Color 0.16 0.07 0.28 1
float _Strength 0.36
vector _LightAxisX 1 0 0 0
vector _LightAxisY 0 0 1 0
matrix _Trunk
matrix _Thighs
matrix _Shins
matrix _InverseSquaredRadii
vector _Ground -1e6 -1e6 -1e6 -1e6
vector _GroundRows 0 1 0 0
blend premultiplied
cull none
queue 2900

[vertex]
out vec2 shadowPosition;
void main() {
    transformVertex();
    float row = clamp((worldPosition.z - _GroundRows.x) / _GroundRows.y, 0., 2.99);
    worldPosition.y = max(worldPosition.y, mix(_Ground[int(row)], _Ground[int(row) + 1], fract(row)));
    shadowPosition = vec2(dot(_LightAxisX, vec4(worldPosition, 1)), dot(_LightAxisY, vec4(worldPosition, 1)));
    gl_Position = toClipSpace(worldPosition);
    vec4 nearer = toClipSpace(worldPosition + normalize(eye.xyz - worldPosition) * .07);      // the ground is not quite flat
    gl_Position.z = nearer.z / nearer.w * gl_Position.w;
}
[fragment]
in vec2 shadowPosition; out vec4 fragColor;
float squaredDistance(vec4 capsule, float inverseSquaredRadius) {
    vec2 p = shadowPosition - capsule.xy, axis = capsule.zw - capsule.xy;
    p -= axis * clamp(dot(p, axis) / (dot(axis, axis) + 1e-5), 0., 1.);
    return dot(p, p) * inverseSquaredRadius;
}
void main() {
    float d = 9.;
    for (int i = 0; i < 4; i++)
        d = min(min(d, squaredDistance(_Trunk[i], _InverseSquaredRadii[0][i])),
            min(squaredDistance(_Thighs[i], _InverseSquaredRadii[1][i]), squaredDistance(_Shins[i], _InverseSquaredRadii[2][i])));
    fragColor = vec4(_Color.rgb, 1) * _Strength * (1. - smoothstep(.55, 1.5, sqrt(d)));
}
