// What has no material must be seen at once.
name missing
cull none

[vertex]
void main() { place(); gl_Position = seen(at); }
[fragment]
out vec4 o;
void main() { o = vec4(1, 0, 1, 1); }
