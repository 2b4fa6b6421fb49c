// Text inside a scroll view.
name Vorel Works/Clipped Height 3D Text Shader
include text
include clip

[fragment]
void main() {
    if (isClipped(fragPosition.y)) discard;
    fragColor = glyph() * edgeFade(fragPosition.y);
}
