// A small picture grows: each point is the mean of four places, and a grain finer than one sees dissolves the steps of a wide sky.
name Velmora/Growing
with whole

[fragment]
void main() {
    vec2 s = .5 / vec2(textureSize(_MainTex, 0)), t = vec2(s.x, -s.y);
    vec3 grain = fract(sin(dot(gl_FragCoord.xy, vec2(12.9898, 78.233)) + vec3(0, 2.1, 4.3)) * 43758.5453) - .5;
    o = (texture(_MainTex, u + s) + texture(_MainTex, u - s) + texture(_MainTex, u + t) + texture(_MainTex, u - t)) * .25 + vec4(grain / 255., 0);
}
