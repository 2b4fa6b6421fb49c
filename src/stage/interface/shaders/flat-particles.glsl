// Soft particles that all lie at one depth of the interface.
name Vorel Works/Flat Particle Alpha Blended
color _Color 1 1 1 1
float _WorldDepth 0
blend premultiplied
cull none

[vertex]
out vec4 tint; out vec2 texCoord;
void main() {
    transformVertex();
    worldPosition.z = _WorldDepth;
    tint = color * _Color;
    texCoord = uv;
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec4 tint; in vec2 texCoord; out vec4 fragColor;
void main() {
    vec2 q = texCoord * 2. - 1.;
    float f = max(0., 1. - dot(q, q)); f *= f;
    fragColor = vec4(tint.rgb, 1) * (tint.a * f);
}
