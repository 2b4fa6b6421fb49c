// Part of every shader: the camera, light and fog, vertex attributes and their transformation.
layout(std140) uniform View {       // filled by ViewUniforms
    mat4 viewProjection;
    vec4 eye;                       // w: 1 for orthographic cameras
    vec4 viewForward;
    vec4 viewRight, viewUp;         // half the visible width and height at a distance of one unit
    vec4 sunDirection;
    vec4 sunLight, ambientLight, skyLight, rimLight;
    vec4 fog;                       // w: density; 0 for none, negative for linear fog
    vec4 fogRange;                  // x: start, y: 1 / length; z: time, w: duration of the frame
    vec4 weather;                   // x: wetness, y: snow; zw: size of the view in pixels
};
#define time fogRange.z

float fogFactor(vec3 p) {
    float d = distance(p, eye.xyz);
    if (fog.w < 0.) return clamp((d - fogRange.x) * fogRange.y, 0., 1.);
    d *= fog.w;
    return 1. - exp(-d * d);
}
vec3 toneMap(vec3 c) { return c * 3.1 / (c + 2.35); }       // compresses highlights

// Returns linear light. Colors are converted with c * c and back with sqrt, which is close enough to sRGB.
// Warm sunlight, colored ambient light, a red glow between the two, light from the sky, and a rim light.
vec3 lighting(vec3 albedo, vec3 n, float ao, vec3 v) {
    float k = smoothstep(-.35, .85, dot(n, sunDirection.xyz));
    albedo *= albedo;
    vec3 c = albedo * (mix(ambientLight.rgb, sunLight.rgb, k) + vec3(.42, .10, .05) * k * (1. - k) + skyLight.rgb * max(n.y, 0.));
    c *= mix(vec3(.42, .30, .40), vec3(1), ao);
    float f = 1. - max(dot(n, v), 0.);
    return c + (albedo + .12) * rimLight.rgb * f * f * f * smoothstep(-.5, .7, n.y + .2) * ao;
}
// Converts linear light to the color on the screen, with fog.
vec3 displayColor(vec3 c, float fogAmount) { return sqrt(mix(toneMap(c), fog.rgb * fog.rgb, fogAmount)); }
vec3 displayColor(vec3 c, vec3 p) { return displayColor(c, fogFactor(p)); }
// For everything on the road: it emerges from the fog before the land around it.
float thinFogFactor(vec3 p) { float k = fogFactor(p); return k * k; }

#ifdef VERTEX
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 color;
layout(location = 3) in vec2 uv;
layout(location = 4) in vec4 uv12;              // the second and third pair
layout(location = 5) in vec4 uv34;              // the fourth and fifth
layout(location = 6) in vec4 boneIndices;
layout(location = 7) in vec4 boneWeights;
layout(location = 8) in vec4 instanceRow0;      // object to world, of this instance
layout(location = 9) in vec4 instanceRow1;
layout(location = 10) in vec4 instanceRow2;
layout(location = 11) in float vertexGlow;      // in batches, instead of the material's _Glow

vec3 worldPosition, worldNormal;                // set by transformVertex()

#ifdef SKINNED
layout(std140) uniform Bones { vec4 bones[384]; };
#endif
// Takes a position in object space, for shaders that deform it first.
void transformVertex(vec3 localPosition) {
    vec4 p = vec4(localPosition, 1), x = instanceRow0, y = instanceRow1, z = instanceRow2;
#ifdef SKINNED
    x = y = z = vec4(0);
    for (int i = 0; i < SKINNED; i++) {
        int k = int(boneIndices[i] + .5) * 3;
        x += bones[k] * boneWeights[i]; y += bones[k + 1] * boneWeights[i]; z += bones[k + 2] * boneWeights[i];
    }
#endif
    worldPosition = vec3(dot(x, p), dot(y, p), dot(z, p));
    worldNormal = normalize(vec3(dot(x.xyz, normal), dot(y.xyz, normal), dot(z.xyz, normal)));
}
void transformVertex() { transformVertex(position); }
vec4 toClipSpace(vec3 p) { return viewProjection * vec4(p, 1); }
#else
// Transparency without blending: false for pixels to discard, in a 4 x 4 pattern.
bool passesDither(float alpha) {
    vec2 g = floor(mod(gl_FragCoord.xy, 4.));
    return alpha >= 1. || fract(g.x * .5 + g.y * .25 + floor(g.x * .5) * .125 + floor(g.y * .5) * .0625 + .03) <= alpha;
}
#endif
