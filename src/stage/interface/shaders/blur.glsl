// One of the passes of a blur: four places around each point, _Spread pixels away. _Ratio 1 takes them from one place.
// The last pass lays so much of the sharp picture over it as _Part says: the way from one to the other is no leap.
name Vorel Works/Blur Effect
with whole
number _Spread 1
number _Ratio 0
texture _Sharp
number _Part 0

[fragment]
void main() {
    vec2 s = _Spread * (1. - _Ratio) / vec2(textureSize(_MainTex, 0)), t = vec2(s.x, -s.y);
    o = (texture(_MainTex, u + s) + texture(_MainTex, u - s) + texture(_MainTex, u + t) + texture(_MainTex, u - t)) * .25;
    if (_Part > 0.) o = mix(o, texture(_Sharp, u), _Part);
}
