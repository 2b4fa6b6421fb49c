// A picture inside a scrolling window.
name Vorel Works/Clip Height Alpha
with picture
with edges

[fragment]
void main() {
    if (isCut(p.y)) discard;
    o = texture(_MainTex, u) * c * softness(p.y);
}
