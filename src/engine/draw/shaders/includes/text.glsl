// Text from a signed distance field. Widths are in em; the field reaches 0.15 em beyond a glyph.
color _Color 1 1 1 1
opacity _Color
texture _MainTex
color _OutlineColor 0.243 0.129 0.282 1
float _OutlineWidth 0
color _UnderlayColor 0 0 0 0
keyword OUTLINED when _OutlineWidth _UnderlayColor
per-vertex _Color
blend premultiplied
cull none

[vertex]
out vec4 tint; out vec2 texCoord; out vec3 fragPosition;
void main() {
    transformVertex();
    tint = color * _Color;
    texCoord = uv;
    fragPosition = worldPosition;
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec4 tint; in vec2 texCoord; in vec3 fragPosition; out vec4 fragColor;
// in atlas pixels: 48 per em, distances reach 8
float coverage(vec2 atlasUv, float dilation, float soft) { return smoothstep(-soft, soft, (texture(_MainTex, atlasUv).r - .502) * 16.06 + dilation); }
vec4 blendOver(vec4 top, vec4 bottom) { return top + bottom * (1. - top.a); }
vec4 premultiply(vec4 k, float a) { return vec4(k.rgb, 1) * (k.a * a); }
vec4 glyph() {
    float layer = floor(texCoord.x * .5);      // 1: only the outline, 2: only the face
    vec2 atlasUv = vec2(texCoord.x - 2. * layer, texCoord.y);
    vec2 size = vec2(textureSize(_MainTex, 0)), texels = fwidth(texCoord) * size;
    float soft = clamp(.5 * max(texels.x, texels.y), .08, 4.);
    vec4 r = layer == 1. ? vec4(0) : premultiply(tint, coverage(atlasUv, 0., soft));
#ifdef OUTLINED
    if (layer == 2.) return r;
    if (_OutlineWidth > 0.)
        r = blendOver(r, premultiply(vec4(_OutlineColor.rgb, _OutlineColor.a * tint.a), coverage(atlasUv, _OutlineWidth * 48., soft)));
    if (_UnderlayColor.a > 0.)
        r = blendOver(r, premultiply(vec4(_UnderlayColor.rgb, _UnderlayColor.a * tint.a), coverage(atlasUv, _OutlineWidth * 48., soft * 2.)));
#endif
    return r;
}
