// Colours as they are, see-through.
name Vorel Works/Unlit Transparent
with picture

[fragment]
void main() { o = texture(_MainTex, u) * c; }
