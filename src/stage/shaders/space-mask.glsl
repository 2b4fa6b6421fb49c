// Shows only what lies under a mask that is fixed in the world.
name Vorel Works/World Space Mask
color _Color 1 1 1 1
texture _MainTex
texture _MaskTex
vector _MaskCenter 0 0 0 0
vector _MaskSize 1 1 0 0
matrix _MaskRotationMatrix
blend premultiplied
cull none

[vertex]
out vec4 c; out vec2 u; out vec3 p;
void main() {
    place();
    c = color * _Color;
    u = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    p = at;
    gl_Position = seen(at);
}
[fragment]
in vec4 c; in vec2 u; in vec3 p; out vec4 o;
void main() {
    vec2 m = (transpose(mat3(_MaskRotationMatrix)) * (p - _MaskCenter.xyz)).xy / _MaskSize.xy + .5;
    float shown = all(greaterThanEqual(m, vec2(0))) && all(lessThanEqual(m, vec2(1))) ? texture(_MaskTex, m).a : 0.;
    o = vec4(c.rgb * c.a, c.a) * texture(_MainTex, u) * shown;
}
