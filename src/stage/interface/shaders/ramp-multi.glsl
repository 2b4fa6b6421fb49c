// Many ramps in one picture, one a row; the sprite's red says which.
name Vorel Works/Color Ramp Alpha Multi
with ramp

[fragment]
void main() {
    vec4 t = texture(_MainTex, u);
    o = vec4(ramp(t, c.r / max(c.a, .004)), 1) * (t.a * c.a);
}
