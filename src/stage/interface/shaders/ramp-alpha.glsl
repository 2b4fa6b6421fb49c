// One ramp for the whole picture.
name Vorel Works/Color Ramp Alpha
with ramp

[fragment]
void main() {
    vec4 t = texture(_MainTex, u);
    o = vec4(ramp(t, .5), 1) * c * t.a;
}
