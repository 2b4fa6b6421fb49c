// Lit per vertex: the cheapest lighting, for scenery. The vertex alpha is ambient occlusion.
name lit
color _Color 1 1 1 1
texture _MainTex

[vertex]
out vec3 light, fogColor; out vec2 texCoord;
void main() {
    transformVertex();
    float k = fogFactor(worldPosition);
    vec3 c = color.rgb * _Color.rgb;
    light = sqrt(toneMap(lighting(c, worldNormal, color.a, normalize(eye.xyz - worldPosition))) * (1. - k));
    fogColor = fog.rgb * k;
    texCoord = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec3 light, fogColor; in vec2 texCoord; out vec4 fragColor;
void main() { fragColor = vec4(texture(_MainTex, texCoord).rgb * light + fogColor, 1); }
