// A faded sprite: its grays colored through a ramp, mixed with its own colors.
name Vorel Works/Color Ramp Desaturated Simple
include ramp
float _DesaturationRatio 0.65

[fragment]
void main() {
    vec4 texel = texture(_MainTex, texCoord);
    fragColor = vec4(mix(unpremultiply(texel), ramp(texel, .5), _DesaturationRatio), 1) * tint * texel.a;
}
