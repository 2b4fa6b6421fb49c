// A frozen obstacle: its own shape in clear blue, frost on top, and sparks that change with the view.
name Velmora/Ice
color _Color 1 1 1 1

[vertex]
out vec3 litColor, fragPosition, fragNormal;
void main() {
    transformVertex();
    float foot = smoothstep(0., .55, color.r), frost = smoothstep(.25, .85, worldNormal.y);
    vec3 v = normalize(eye.xyz - worldPosition), baseColor = uv12.rgb;
    vec3 albedo = mix(vec3(.34, .62, .88), baseColor, .16) * mix(vec3(.66, .66, .82), vec3(1.06), foot);
    albedo = mix(albedo, vec3(.95, .98, 1), frost * .75);
    vec3 r = lighting(albedo, worldNormal, .85, v);
    float f = 1. - max(dot(v, worldNormal), 0.), s = max(dot(normalize(sunDirection.xyz + v), worldNormal), 0.); s *= s; s *= s; s *= s;
    r += vec3(.55, .85, 1.05) * f * f * .55 + sunLight.rgb * s * .55;
    litColor = displayColor(r, worldPosition); fragPosition = worldPosition; fragNormal = worldNormal;
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec3 litColor, fragPosition, fragNormal; out vec4 fragColor;
void main() {
    if (!passesDither(_Color.a)) discard;
    vec3 q = floor(fragPosition * 7.), v = normalize(eye.xyz - fragPosition);
    float h = fract(sin(dot(q, vec3(12.9, 78.2, 37.7))) * 437.5), spark = smoothstep(.94, 1., sin(h * 40. + dot(v, vec3(9, 5, 7)) * 2.)) * step(.72, h);
    fragColor = vec4(litColor + spark * .45, 1);
}
