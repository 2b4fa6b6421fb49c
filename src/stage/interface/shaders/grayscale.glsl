// Colors a gray texture: dark becomes the outline color, medium the base, light the highlight.
name grayscale
texture _MainTex
color _GrayscaleBaseColor 1 1 1 1
color _GrayscaleHighlightColor 1 1 1 1
color _GrayscaleOutlineColor 1 1 1 1
keyword USE_GRAYSCALE_COLORING USE_VERTEX_COLORS
blend premultiplied
cull none

[vertex]
out vec4 tint; out vec2 texCoord;
void main() {
    transformVertex();
    tint = vec4(1);
#ifdef USE_VERTEX_COLORS
    tint = color;
#endif
    texCoord = uv;
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec4 tint; in vec2 texCoord; out vec4 fragColor;
void main() {
    vec4 texel = texture(_MainTex, texCoord);
    vec3 color = texel.a > 0. ? texel.rgb / texel.a : vec3(0);
#ifdef USE_GRAYSCALE_COLORING
    float gray = dot(color, vec3(.21, .71, .08));
    color = gray < .5 ? mix(_GrayscaleOutlineColor.rgb, _GrayscaleBaseColor.rgb, gray * 2.)
        : mix(_GrayscaleBaseColor.rgb, _GrayscaleHighlightColor.rgb, gray * 2. - 1.);
#endif
    float a = texel.a * tint.a;
    fragColor = vec4(color * tint.rgb * a, a);
}
