// Like "lit", without a picture: nothing but a colour per pixel.
name painted
color _Color 1 1 1 1

[vertex]
out vec3 c;
void main() {
    place();
    c = shown(lit(color.rgb * _Color.rgb, facing, color.a, normalize(eye.xyz - at)), at);
    gl_Position = seen(at);
}
[fragment]
in vec3 c; out vec4 o;
void main() { o = vec4(c, 1); }
