// A flat shape that is drawn by its formula alone: u runs from 0 to 1 over it.
blend premultiplied
cull none

[vertex]
out vec2 u;
void main() {
    place();
    u = uv;
    gl_Position = seen(at);
}
[fragment]
in vec2 u; out vec4 o;
