// Invisible, but writes depth: keeps the horse's shadow off what another camera has drawn before.
name shadow stop
blend straight
depth write
queue 2899

[vertex]
void main() {
    transformVertex();
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
out vec4 fragColor;
void main() { fragColor = vec4(0); }
