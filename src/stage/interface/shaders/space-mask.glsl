// Visible only below a mask that is fixed in the world.
name Vorel Works/World Space Mask
include sprite
texture _MaskTex
vector _MaskCenter 0 0 0 0
vector _MaskSize 1 1 0 0
matrix _MaskRotationMatrix

[fragment]
void main() {
    vec2 maskUv = (transpose(mat3(_MaskRotationMatrix)) * (fragPosition - _MaskCenter.xyz)).xy / _MaskSize.xy + .5;
    float mask = all(greaterThanEqual(maskUv, vec2(0))) && all(lessThanEqual(maskUv, vec2(1))) ? texture(_MaskTex, maskUv).a : 0.;
    fragColor = texture(_MainTex, texCoord) * tint * mask;
}
