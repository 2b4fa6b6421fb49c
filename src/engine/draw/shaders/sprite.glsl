// Textured quads with alpha blending.
name sprite
include sprite

[fragment]
void main() { fragColor = texture(_MainTex, texCoord) * tint; }
