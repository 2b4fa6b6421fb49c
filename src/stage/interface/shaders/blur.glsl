// One of the passes of a blur: four places around each point, _Spread pixels away. _Ratio 1 is the sharp picture.
name Vorel Works/Blur Effect
texture _MainTex
number _Spread 1
number _Ratio 0
cull none
depth ignore

[vertex]
out vec2 u;
void main() {
    u = uv;
    gl_Position = vec4(point.xy * 2., 0, 1);
}
[fragment]
in vec2 u; out vec4 o;
void main() {
    vec2 s = _Spread * (1. - _Ratio) / vec2(textureSize(_MainTex, 0)), t = vec2(s.x, -s.y);
    o = (texture(_MainTex, u + s) + texture(_MainTex, u - s) + texture(_MainTex, u + t) + texture(_MainTex, u - t)) * .25;
}
