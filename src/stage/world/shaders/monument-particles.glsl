// Lights and dust around monuments, thinner toward the mist at their feet.
name VelMora/Scenery/Particles
color _Color 1 1 1 1
float _FogHeight 0
float _Gradient 12
blend premultiplied
cull none

[vertex]
out vec4 tint; out vec2 texCoord;
void main() {
    transformVertex();
    tint = color * _Color;
    tint.a *= clamp((worldPosition.y - _FogHeight) / max(_Gradient, .01) + .4, 0., 1.);
    texCoord = uv * 2. - 1.;
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec4 tint; in vec2 texCoord; out vec4 fragColor;
void main() { float f = max(0., 1. - dot(texCoord, texCoord)); f *= f * tint.a; fragColor = vec4(tint.rgb * f, f * .5); }
