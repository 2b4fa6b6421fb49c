// A picture that has lost its life: its greys through a ramp, with a rest of its own colours.
name Vorel Works/Color Ramp Desaturated Simple
with ramp
number _DesaturationRatio 0.65

[fragment]
void main() {
    vec4 t = texture(_MainTex, u);
    o = vec4(mix(plain(t), ramp(t, .5), _DesaturationRatio), 1) * c * t.a;
}
