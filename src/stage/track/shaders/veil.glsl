// Light without a surface: the veil in a portal, the mark where a star rock will land. Rings spread from its center.
name Velmora/Veil
color _Color 1 0.92 0.7 1
opacity _Color
color _RimColor 1 0.6 0.8 1
blend premultiplied
cull none

[vertex]
out vec2 texCoord; out float opacity;
void main() {
    transformVertex();
    texCoord = uv;
    opacity = .9 * _Color.a * (1. - fogFactor(worldPosition) * .5);
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec2 texCoord; in float opacity; out vec4 fragColor;
void main() {
    float d = length(texCoord), wave = .5 + .5 * sin(d * 13. - time * 3.2 + sin(atan(texCoord.y, texCoord.x) * 3. + time) * 1.2);
    float f = smoothstep(1.02, .82, d) * opacity;
    vec3 c = mix(_Color.rgb, _RimColor.rgb, smoothstep(.25, 1., d) * .8);
    c = mix(c, vec3(1, 1, .94), (1. - smoothstep(0., .7, d)) * .65 + wave * .16);
    fragColor = vec4(c * f, f * .92);
}
