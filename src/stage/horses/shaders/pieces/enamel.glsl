// Enamel with golden hems: the picture brings the colours, the corners the shade.
with coat
texture _MainTex
number _Ratio 1
number _UnifyRatio 0

[vertex]
void main() { wear(); }
[fragment]
vec3 enamel() {
    vec3 a = mix(texture(_MainTex, u).rgb, vec3(1, .84, .42), _UnifyRatio) * c.rgb * _Color.rgb;
    return coat(a, a, shine.x, shine.y);
}
