// Shows only what lies under a mask that is fixed in the world.
name Vorel Works/World Space Mask
with picture
texture _MaskTex
vector _MaskCenter 0 0 0 0
vector _MaskSize 1 1 0 0
matrix _MaskRotationMatrix

[fragment]
void main() {
    vec2 m = (transpose(mat3(_MaskRotationMatrix)) * (p - _MaskCenter.xyz)).xy / _MaskSize.xy + .5;
    float shown = all(greaterThanEqual(m, vec2(0))) && all(lessThanEqual(m, vec2(1))) ? texture(_MaskTex, m).a : 0.;
    o = texture(_MainTex, u) * c * shown;
}
