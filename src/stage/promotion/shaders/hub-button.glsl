// A game's picture seen through a mask, with a ring round it; it can flash white.
name Vorel Works/Hub Button
with picture
texture _MaskTex
texture _OutlineTex
number _FlashAmount 0

[fragment]
void main() {
    vec4 picture = texture(_MainTex, u) * texture(_MaskTex, u).a, ring = texture(_OutlineTex, u);
    o = picture * (1 - ring.a) + ring;
    o.rgb = mix(o.rgb, vec3(o.a), _FlashAmount);
    o *= c;
}
