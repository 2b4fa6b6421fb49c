// Nothing is seen of it, but where it stands the horse's shadow ends: for what another camera has drawn before the horse.
name shadow stop
blend straight
depth write
queue 2899

[vertex]
void main() {
    place();
    gl_Position = seen(at);
}
[fragment]
out vec4 o;
void main() { o = vec4(0); }
