// A game's icon inside a mask, with a ring around it; it can flash white.
name Vorel Works/Hub Button
include sprite
texture _MaskTex
texture _OutlineTex
float _FlashAmount 0

[fragment]
void main() {
    vec4 icon = texture(_MainTex, texCoord) * texture(_MaskTex, texCoord).a, ring = texture(_OutlineTex, texCoord);
    fragColor = icon * (1 - ring.a) + ring;
    fragColor.rgb = mix(fragColor.rgb, vec3(fragColor.a), _FlashAmount);
    fragColor *= tint;
}
