// One blur pass: averages four samples around each pixel, _Spread pixels away. _Ratio 1 moves them all to the center.
// The last pass blends in the sharp image by _SharpAmount, so that there is no jump between the two.
name Vorel Works/Blur Effect
include fullscreen
float _Spread 1
float _Ratio 0
texture _SharpTex
float _SharpAmount 0

[fragment]
void main() {
    vec2 s = _Spread * (1. - _Ratio) / vec2(textureSize(_MainTex, 0)), t = vec2(s.x, -s.y);
    fragColor = (texture(_MainTex, texCoord + s) + texture(_MainTex, texCoord - s) + texture(_MainTex, texCoord + t) + texture(_MainTex, texCoord - t)) * .25;
    if (_SharpAmount > 0.) fragColor = mix(fragColor, texture(_SharpTex, texCoord), _SharpAmount);
}
