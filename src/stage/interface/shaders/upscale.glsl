// Enlarges a small image: averages four samples per pixel and adds invisible noise, which prevents banding in a wide sky.
name Velmora/Upscale
include fullscreen

[fragment]
void main() {
    vec2 s = .5 / vec2(textureSize(_MainTex, 0)), t = vec2(s.x, -s.y);
    vec3 grain = fract(sin(dot(gl_FragCoord.xy, vec2(12.9898, 78.233)) + vec3(0, 2.1, 4.3)) * 43758.5453) - .5;
    vec4 sum = texture(_MainTex, texCoord + s) + texture(_MainTex, texCoord - s) + texture(_MainTex, texCoord + t) + texture(_MainTex, texCoord - t);
    fragColor = sum * .25 + vec4(grain / 255., 0);
}
