// Letters inside a window that scrolls sideways.
name Vorel Works/Clipped Width 3D Text Shader
with letters
with edges

[fragment]
void main() {
    if (isCut(p.x)) discard;
    o = letter();
}
