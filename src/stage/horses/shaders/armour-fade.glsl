// Armor that dissolves into golden sparks: _Ratio 1 is complete, 0 is gone.
name Vorel Works/Character/Armour Fade
include enamel

[fragment]
void main() {
    float grain = fract(sin(dot(floor(texCoord * 40.), vec2(12.9898, 78.233))) * 43758.5453) * .75 + .25 * fract(texCoord.x * 3. + texCoord.y);
    if (grain >= _Ratio) discard;
    fragColor = withEffects(mix(enamel(), vec3(1, .93, .62), smoothstep(_Ratio - .12, _Ratio, grain) * step(_Ratio, .999)));
}
