// The image of a small camera in a round frame.
name Velmora/Portrait
include quad
color _Color 1 1 1 1
texture _MainTex

[fragment]
void main() {
    float r = length(texCoord * 2. - 1.), soft = fwidth(r);
    float a = (1. - smoothstep(1. - 2. * soft, 1., r)) * _Color.a;
    fragColor = vec4(texture(_MainTex, texCoord).rgb * (1. - .18 * smoothstep(.6, 1., r)) * a, a);
}
