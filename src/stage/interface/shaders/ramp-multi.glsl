// One texture with many ramps, one per row; the red of the sprite's color selects the row.
name Vorel Works/Color Ramp Alpha Multi
include ramp

[fragment]
void main() {
    vec4 texel = texture(_MainTex, texCoord);
    fragColor = vec4(ramp(texel, tint.r / max(tint.a, .004)), 1) * (texel.a * tint.a);
}
