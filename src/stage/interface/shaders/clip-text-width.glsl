// Text inside a horizontal scroll view.
name Vorel Works/Clipped Width 3D Text Shader
include text
include clip

[fragment]
void main() {
    if (isClipped(fragPosition.x)) discard;
    fragColor = glyph();
}
