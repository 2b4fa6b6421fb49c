// Armour that dissolves into sparks of gold: _Ratio 1 is whole, 0 is gone.
name Vorel Works/Character/Armour Fade
with enamel

[fragment]
void main() {
    float grain = fract(sin(dot(floor(u * 40.), vec2(12.9898, 78.233))) * 43758.5453) * .75 + .25 * fract(u.x * 3. + u.y);
    if (grain >= _Ratio) discard;
    o = veiled(mix(enamel(), vec3(1, .93, .62), smoothstep(_Ratio - .12, _Ratio, grain) * step(_Ratio, .999)));
}
