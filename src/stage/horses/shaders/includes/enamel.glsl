// Enamel with golden hems: colors from the texture, shading from the vertices.
include coat
texture _MainTex
float _Ratio 1
float _UnifyRatio 0

[vertex]
void main() { shadeHorse(); }
[fragment]
vec3 enamel() {
    vec3 albedo = mix(texture(_MainTex, texCoord).rgb, vec3(1, .84, .42), _UnifyRatio) * vertexColor.rgb * _Color.rgb;
    return coat(albedo, albedo, glossAndGlow.x, glossAndGlow.y);
}
