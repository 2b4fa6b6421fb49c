// Light that shines into the eye, before everything. The brightness comes with the normal, where it keeps its fractions.
name flare
color _Color 1 0.97 0.9 1
blend screen
cull none
depth ignore
queue 3900

[vertex]
out vec3 c; out vec2 u; out float wide;
void main() {
    place();
    float b = normal.x * 64.;
    c = _Color.rgb * color.rgb * min(b, 1.);
    wide = .02 + b * b * .01;
    u = uv;
    gl_Position = seen(at);
}
[fragment]
in vec3 c; in vec2 u; in float wide; out vec4 o;
void main() { o = vec4(c * exp(-dot(u, u) / wide), 0); }
