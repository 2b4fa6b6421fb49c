// A soft glow that always faces the camera. All its vertices lie at its center and are spread out here:
// their color is the glow's color, their alpha its size. It pulses slightly, and is visible on bright ground, too.
name Velmora/Halo
color _Color 1 1 1 1
blend premultiplied
cull none
queue 2995

[vertex]
out vec2 texCoord; flat out vec3 tint; flat out float opacity;
void main() {
    transformVertex();
    vec3 forward = normalize(worldPosition - eye.xyz), right = normalize(cross(vec3(0, 1, 0), forward)), up = cross(forward, right);
    float size = color.a * 4. * smoothstep(2.4, 5.6, distance(worldPosition, eye.xyz)) * (1. + .07 * sin(time * 3.1 + worldPosition.z * 1.3 + worldPosition.x));
    bool isAirborne = uv.y < -1.;      // it ends at uv.y + 1, on the road, and its lower half is compressed above that
    texCoord = vec2(uv.x, max(uv.y, -1.));
    tint = color.rgb;
    opacity = _Color.a * .85 * (1. - fogFactor(worldPosition) * .6);
    worldPosition += (right * texCoord.x + up * (isAirborne ? uv.y + 1. : texCoord.y)) * size;
    // It lies behind the object, but leans forward where it meets the ground: the flatter the view, the more.
    gl_Position = toClipSpace(worldPosition);
    float lean = isAirborne ? 0. : texCoord.y < -.9 ? -.15 - size * .8 / max(.12, -forward.y) : texCoord.y < 0. ? .05 : size * .35;
    vec4 nearer = toClipSpace(worldPosition + forward * max(lean, -.7 * distance(worldPosition, eye.xyz)));
    gl_Position.z = nearer.z / nearer.w * gl_Position.w;
}
[fragment]
in vec2 texCoord; flat in vec3 tint; flat in float opacity; out vec4 fragColor;
void main() {
    float f = max(0., 1. - dot(texCoord, texCoord)); f *= f;
    vec3 r = mix(tint, vec3(1, .99, .90), f * f * .6 * step(tint.b, tint.g));
    f *= opacity;
    fragColor = vec4(r * f, f * .5);
}
