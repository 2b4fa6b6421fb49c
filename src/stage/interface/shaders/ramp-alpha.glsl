// One ramp for the whole sprite.
name Vorel Works/Color Ramp Alpha
include ramp

[fragment]
void main() {
    vec4 texel = texture(_MainTex, texCoord);
    fragColor = vec4(ramp(texel, .5), 1) * tint * texel.a;
}
