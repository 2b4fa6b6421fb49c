// Washes a part of the interface to white, 0 to 1.
name Vorel Works/Unify Color Slider
with picture
number _ColoredRatio 0

[fragment]
void main() {
    vec4 t = texture(_MainTex, u) * c;
    o = vec4(mix(t.rgb, vec3(t.a), clamp(_ColoredRatio, 0., 1.)), t.a);
}
