// A sprite in front of everything, however close to the camera that is.
name Velmora/Sprite On Top
include sprite
depth ignore

[fragment]
void main() { fragColor = texture(_MainTex, texCoord) * tint; }
