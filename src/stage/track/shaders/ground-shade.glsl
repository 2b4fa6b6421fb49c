// The soft dark disc below an object: plum, never black. "Cutout" in its name keeps it from being frozen with the object.
name Velmora/Ground Shade Cutout
color _Color 0.20 0.10 0.26 1
float _Strength 0.5
blend premultiplied
cull none
queue 2990

[vertex]
out vec2 texCoord; out float opacity;
void main() {
    transformVertex();
    texCoord = uv;
    opacity = _Color.a * _Strength * (1. - fogFactor(worldPosition));
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec2 texCoord; in float opacity; out vec4 fragColor;
void main() {
    float f = max(0., 1. - dot(texCoord, texCoord)); f *= opacity;
    fragColor = vec4(_Color.rgb * f, f);
}
