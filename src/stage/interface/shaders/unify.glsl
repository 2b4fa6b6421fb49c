// Washes a part of the interface to white, 0 to 1; the last bit of the way it melts, so that nothing stands in the light.
name Vorel Works/Unify Color Slider
with picture
number _ColoredRatio 0

[fragment]
void main() {
    vec4 t = texture(_MainTex, u) * c;
    float white = clamp(_ColoredRatio, 0., 1.);
    o = vec4(mix(t.rgb, vec3(t.a), white), t.a) * min(1., 5. - 5. * white);
}
