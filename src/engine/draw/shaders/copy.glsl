// Replaces the whole render target with a texture.
name copy
include fullscreen

[fragment]
void main() { fragColor = texture(_MainTex, texCoord); }
