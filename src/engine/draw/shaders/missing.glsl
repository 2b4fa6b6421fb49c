// Magenta, so that a missing material is noticed at once.
name missing
cull none

[vertex]
void main() { transformVertex(); gl_Position = toClipSpace(worldPosition); }
[fragment]
out vec4 fragColor;
void main() { fragColor = vec4(1, 0, 1, 1); }
