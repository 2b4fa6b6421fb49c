// A ring that fills clockwise from the top; _EmptyOpacity is how visible the empty part is.
name Velmora/Gauge
include quad
color _Color 1 0.37 0.64 1
float _Cutoff 0
float _InnerRadius 0.66
float _EmptyOpacity 0

[fragment]
void main() {
    vec2 d = texCoord * 2. - 1.;
    float r = length(d), soft = fwidth(r), angle = atan(d.x, d.y) / 6.2831853;
    angle = angle < 0. ? angle + 1. : angle;
    float ring = smoothstep(_InnerRadius - soft, _InnerRadius + soft, r) * (1. - smoothstep(1. - soft, 1. + soft, r));
    float filled = step(0.001, _Cutoff) * (1. - smoothstep(_Cutoff - 0.004, _Cutoff + 0.004, angle)), a = ring * mix(_EmptyOpacity, 1., filled) * _Color.a;
    vec3 color = mix(_Color.rgb, vec3(1), 0.42 * smoothstep(0.5, 1., abs(d.y)) + 0.25 * smoothstep(0.9, 0.97, r));
    fragColor = vec4(color * a, a);
}
