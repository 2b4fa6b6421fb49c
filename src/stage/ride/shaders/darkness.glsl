// A flat colour before everything, however near that is to the eye.
name Velmora/Darkness
with picture
depth ignore

[fragment]
void main() { o = texture(_MainTex, u) * c; }
