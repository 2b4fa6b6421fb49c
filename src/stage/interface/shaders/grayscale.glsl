// Grey pictures in three colours: dark is the outline, the middle the base, light the highlight.
name grayscale
texture _MainTex
color _GrayscaleBaseColor 1 1 1 1
color _GrayscaleHighlightColor 1 1 1 1
color _GrayscaleOutlineColor 1 1 1 1
keyword USE_GRAYSCALE_COLORING USE_VERTEX_COLORS USE_CANVAS
blend premultiplied
cull none

[vertex]
out vec4 c; out vec2 u;
void main() {
    place();
    c = vec4(1);
#ifdef USE_VERTEX_COLORS
    c = color;
#endif
    u = uv;
    gl_Position = seen(at);
}
[fragment]
in vec4 c; in vec2 u; out vec4 o;
void main() {
    vec4 t = texture(_MainTex, u);
    vec3 k = t.a > 0. ? t.rgb / t.a : vec3(0);
#ifdef USE_GRAYSCALE_COLORING
    float g = dot(k, vec3(.21, .71, .08));
    k = g < .5 ? mix(_GrayscaleOutlineColor.rgb, _GrayscaleBaseColor.rgb, g * 2.) : mix(_GrayscaleBaseColor.rgb, _GrayscaleHighlightColor.rgb, g * 2. - 1.);
#endif
    float a = t.a * c.a;
    o = vec4(k * c.rgb * a, a);
}
