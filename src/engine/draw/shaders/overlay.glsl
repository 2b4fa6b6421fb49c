// Blends a texture over the whole render target.
name overlay
color _Color 1 1 1 1
opacity _Color
include fullscreen
blend premultiplied

[fragment]
void main() { fragColor = texture(_MainTex, texCoord) * vec4(_Color.rgb * _Color.a, _Color.a); }
