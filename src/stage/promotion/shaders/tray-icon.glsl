// A game's picture with the shape of a mask.
name Vorel Works/Tray Icon
with picture
texture _SrcTex

[fragment]
void main() { o = texture(_MainTex, u) * texture(_SrcTex, u).a * c; }
