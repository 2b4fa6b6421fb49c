// Darkens everything but a soft ellipse.
name Velmora/Spotlight
include quad
color _Color 0 0 0 1
vector _Window 0 0 0 0

[fragment]
void main() {
    float d = length((texCoord - _Window.xy) / max(_Window.zw, vec2(0.0001)));
    float a = _Color.a * smoothstep(0.7, 1.15, d);
    fragColor = vec4(_Color.rgb * a, a);
}
