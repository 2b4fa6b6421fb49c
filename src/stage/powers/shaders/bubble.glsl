// A thin bubble in front of the horse: clear in the middle, bright at the rim, with petals of light that drift over it.
name Velmora/Bubble
color _Color 0.4 0.7 1 1
color _RimColor 0.9 1 1 1
blend premultiplied
cull none
queue 3010

[vertex]
out vec2 texCoord; out float fresnel;
void main() {
    transformVertex();
    texCoord = uv;
    fresnel = 1. - abs(dot(worldNormal, normalize(eye.xyz - worldPosition)));
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec2 texCoord; in float fresnel; out vec4 fragColor;
void main() {
    float angle = texCoord.x * 6.2832, petal = abs(sin(angle * 3. + texCoord.y * 2.4 - time * .8)), wave = .5 + .5 * sin(texCoord.y * 13. - time * 3.4);
    float edge = smoothstep(.72, .97, texCoord.y) * smoothstep(1., .985, texCoord.y);
    float k = .20 + .40 * fresnel * fresnel + .26 * smoothstep(.80, .98, petal) * texCoord.y + .12 * wave * texCoord.y + .50 * edge;
    vec3 c = mix(_Color.rgb, _RimColor.rgb, clamp(fresnel * .25 + edge * .75 + smoothstep(.8, 1., petal) * .35, 0., 1.));
    k = min(k, .9) * _Color.a;
    fragColor = vec4(c * k, k * .96);
}
