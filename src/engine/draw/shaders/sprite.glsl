// Flat pictures with soft edges.
name sprite
with picture

[fragment]
void main() { o = texture(_MainTex, u) * c; }
