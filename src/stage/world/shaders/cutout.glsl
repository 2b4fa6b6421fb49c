// For the weakest machines: colours as they are, holes where the picture has them, nothing that moves.
name Vorel Works/Unlit Transparent Cutout Color
color _Color 1 1 1 1
texture _MainTex
queue 2450

[vertex]
out vec3 c;
void main() {
    place();
    c = sqrt(mix(color.rgb * color.rgb * _Color.rgb * (.55 + .45 * color.a), fog.rgb * fog.rgb, fogAt(at)));
    gl_Position = seen(at);
}
[fragment]
in vec3 c; out vec4 o;
void main() { o = vec4(c, 1); }
