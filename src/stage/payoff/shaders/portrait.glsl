// What a small camera films, in a round window.
name Velmora/Portrait
with square
color _Color 1 1 1 1
texture _MainTex

[fragment]
void main() {
    float r = length(u * 2. - 1.), soft = fwidth(r);
    float a = (1. - smoothstep(1. - 2. * soft, 1., r)) * _Color.a;
    o = vec4(texture(_MainTex, u).rgb * (1. - .18 * smoothstep(.6, 1., r)) * a, a);
}
