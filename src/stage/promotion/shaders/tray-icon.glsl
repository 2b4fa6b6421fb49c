// A game's icon, cut out by a mask.
name Vorel Works/Tray Icon
include sprite
texture _SrcTex

[fragment]
void main() { fragColor = texture(_MainTex, texCoord) * texture(_SrcTex, texCoord).a * tint; }
