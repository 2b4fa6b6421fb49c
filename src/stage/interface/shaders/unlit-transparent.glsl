// A transparent sprite without lighting.
name Vorel Works/Unlit Transparent
include sprite

[fragment]
void main() { fragColor = texture(_MainTex, texCoord) * tint; }
