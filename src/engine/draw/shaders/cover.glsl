// One picture over the whole target.
name cover
color _Color 1 1 1 1
fades _Color
with whole
blend premultiplied

[fragment]
void main() { o = texture(_MainTex, u) * vec4(_Color.rgb * _Color.a, _Color.a); }
