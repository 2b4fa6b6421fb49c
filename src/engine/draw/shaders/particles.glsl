// Soft round particles. _Glow 0 is alpha blending, 1 additive. _Lit 1: lit, as dust is, and dark at night. _Leaf 1: the shape of a leaf.
name particles
color _Color 1 1 1 1
opacity _Color
float _Glow 0
float _Lit 0
float _NearFade 2
float _Leaf 0
per-vertex _Color _Glow
blend premultiplied
cull none

[vertex]
out vec4 tint; out vec2 texCoord;
void main() {
    transformVertex();
    tint = color * _Color;
    tint.rgb *= mix(vec3(1), min(vec3(1), sqrt(toneMap(lighting(vec3(1), vec3(0, 1, 0), 1., vec3(0, 1, 0))))), _Lit);
    gl_Position = toClipSpace(worldPosition);
    tint.a *= max(eye.w, smoothstep(_NearFade * .25, _NearFade, gl_Position.w));       // particles at the camera would fill the screen
    tint = vec4(tint.rgb, 1. - _Glow - vertexGlow) * (tint.a * (1. - fogFactor(worldPosition) * .7));
    texCoord = uv * 2. - 1.;
    // nearer, or the road would cut off dust along a straight line
    vec4 nearer = toClipSpace(mix(worldPosition, eye.xyz, min(.5, .6 / distance(worldPosition, eye.xyz)) * _Lit));
    gl_Position.z = nearer.z / nearer.w * gl_Position.w;
}
[fragment]
in vec4 tint; in vec2 texCoord; out vec4 fragColor;
void main() {
    float f = max(0., 1. - dot(texCoord, texCoord)); f *= f;
    if (_Leaf > 0.) f = smoothstep(0., .15, .5 * (1. - texCoord.y * texCoord.y) - abs(texCoord.x));
    fragColor = tint * f;
}
