// Letters inside a scrolling window.
name Vorel Works/Clipped Height 3D Text Shader
with letters
with edges

[fragment]
void main() {
    if (isCut(p.y)) discard;
    o = letter() * softness(p.y);
}
