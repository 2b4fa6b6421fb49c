// Everything beside the road, lit per vertex. uv.x also encodes the material of a vertex: see SceneryMesh.
// LEAFY adds a leaf texture. NEEDLES draws needles by formula, which is much cheaper.
color _Color 1 1 1 1
float _AdditiveRatio 0
float _DesaturationRatio 0
float _DepthBias 0
texture _MainTex
keyword LEAFY NEEDLES

[vertex]
out vec3 litColor;
#if defined LEAFY || defined NEEDLES
out vec3 texCoord;
#endif
void main() {
    float code = floor((uv.x + 8.) / 16.);
    float glow = mod(code, 16.) / 15., sway = mod(floor(code / 16.), 16.) / 15.;
    vec3 q = position;
    q.xz += sway * .12 * vec2(sin(time * 1.7 + q.x * .9 + q.z * .6), cos(time * 1.3 + q.z * .8 + q.x * .4));
    transformVertex(q);
    float variation = .96 + .10 * sin(worldPosition.x * .31 + sin(worldPosition.z * .23) * 2.);      // so that no two look the same
    float snow = weather.y * (1. - glow) * smoothstep(.25, .75, worldNormal.y) * (.70 + .22 * sin(worldPosition.x * 3. + worldPosition.z * 2.));
    vec3 albedo = mix(color.rgb * variation, vec3(.94, .96, 1), snow) * _Color.rgb;
    vec3 r = lighting(albedo, worldNormal, color.a, normalize(eye.xyz - worldPosition));
    r = mix(r, color.rgb * color.rgb * 1.7, glow) + _AdditiveRatio * _Color.rgb;
    r = mix(r, vec3(dot(r, vec3(.3, .6, .1))), _DesaturationRatio);
    litColor = displayColor(r, worldPosition);
#if defined LEAFY || defined NEEDLES
    texCoord = vec3(uv.x - 16. * code, uv.y, floor(code / 256.) / 3. * (1. - .6 * snow) * (1. - fogFactor(worldPosition)));
#endif
#ifdef NEEDLES
    texCoord.xy *= vec2(9, 2.4);
#endif
    gl_Position = toClipSpace(worldPosition);
    gl_Position.z -= _DepthBias;      // after a change of LOD, the old mesh fades out over the new one
}
[fragment]
in vec3 litColor; out vec4 fragColor;
#ifdef LEAFY
in vec3 texCoord;
vec3 plant() { return litColor * mix(vec3(1), texture(_MainTex, texCoord.xy).rgb * 1.62, texCoord.z); }
#elif defined NEEDLES
in vec3 texCoord;
// Rows of tufts with dark gaps between their tips.
vec3 plant() {
    float y = texCoord.y + 1.5 * abs(fract(.37 * texCoord.x) - .5), row = floor(y);
    return litColor * (1. - texCoord.z * clamp(2. * abs(fract(texCoord.x + .5 * row) - .5) + row - y + .17, -.08, .30));
}
#else
vec3 plant() { return litColor; }
#endif
