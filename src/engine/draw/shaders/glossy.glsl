// Objects seen up close: lit per pixel, with a broad sheen and a small highlight. _Overlay is blended over everything.
name glossy
color _Color 1 1 1 1
texture _MainTex
float _Gloss 0.5
vector _Overlay 0 0 0 0

[vertex]
out vec3 fragPosition, fragNormal; out vec4 tint; out vec2 texCoord;
void main() {
    transformVertex();
    fragPosition = worldPosition; fragNormal = worldNormal; tint = vec4(color.rgb * _Color.rgb, color.a);
    texCoord = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec3 fragPosition, fragNormal; in vec4 tint; in vec2 texCoord; out vec4 fragColor;
void main() {
    vec3 n = normalize(fragNormal), v = normalize(eye.xyz - fragPosition), r = lighting(tint.rgb * texture(_MainTex, texCoord).rgb, n, tint.a, v);
    float s = max(dot(normalize(sunDirection.xyz + v), n), 0.); s *= s; s *= s; s *= s; s *= s;
    float w = s * s * s * s;
    r += sunLight.rgb * _Gloss * (s * .16 + w * w * .9);
    fragColor = vec4(mix(displayColor(r, fragPosition), _Overlay.rgb, _Overlay.a), 1);
}
