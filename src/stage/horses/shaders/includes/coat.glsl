// Everything on a horse, lit per vertex, since its vertices are dense enough.
// _Effects: x whitens it, y is the strength of a rim light in _AuraColor, w is the opacity.
color _Color 1 1 1 1
vector _Effects 0 0 0 1
vector _AuraColor 1 1 1 1
keyword SPECIAL when _Effects

[vertex]
out vec3 litColor, diffuse, rimHighlight, localPosition; out vec4 vertexColor; out vec2 texCoord, glossAndGlow;
out float specular, fresnel, sideWeight, fogAmount;
vec3 lightSurface(vec3 albedo, float gloss) { return albedo * albedo * diffuse + rimHighlight + sunLight.rgb * specular * gloss; }
void shadeHorse() {
    transformVertex();
    vec3 v = normalize(eye.xyz - worldPosition), albedo = color.rgb * _Color.rgb;
    localPosition = position; vertexColor = color; texCoord = uv; glossAndGlow = uv12.xy; fogAmount = fogFactor(worldPosition);
    sideWeight = smoothstep(.35, .65, abs(normal.x) / (abs(normal.x) + abs(normal.z) + 1e-9));
    fresnel = 1. - abs(dot(worldNormal, v));
    rimHighlight = lighting(vec3(0), worldNormal, color.a, v);
    diffuse = lighting(vec3(1), worldNormal, color.a, v) - rimHighlight;
    float s = max(dot(normalize(sunDirection.xyz + v), worldNormal), 0.); s *= s; s *= s; s *= s;
    float w = s * s * s * s;
    specular = s * .16 + w * w * .9;      // a broad sheen and a small highlight
    litColor = displayColor(mix(lightSurface(albedo, glossAndGlow.x), color.rgb * color.rgb * 1.6, glossAndGlow.y), fogAmount);
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec3 litColor, diffuse, rimHighlight, localPosition; in vec4 vertexColor; in vec2 texCoord, glossAndGlow;
in float specular, fresnel, sideWeight, fogAmount; out vec4 fragColor;
// For colors that vary between vertices. Glowing parts keep their own color.
vec3 coat(vec3 albedo, vec3 emission, float gloss, float glow) {
    vec3 r = albedo * albedo * diffuse + rimHighlight + sunLight.rgb * specular * gloss;
    return displayColor(mix(r, emission * emission * 1.6, glow), fogAmount);
}
vec4 withEffects(vec3 r) {
#ifdef SPECIAL
    if (!passesDither(_Effects.w)) discard;
    r = mix(r, vec3(1, .88, .92), _Effects.x);
    r = mix(r, _AuraColor.rgb, _Effects.y * (.06 + .85 * fresnel * fresnel));
#endif
    return vec4(r, 1);
}
