// A countdown ring; its groove stays visible.
name Velmora/TimeRing
include quad
color _Color 0.72 0.63 0.85 1
float _Ratio 1

[fragment]
void main() {
    vec2 d = texCoord * 2. - 1.;
    float r = length(d), soft = fwidth(r), angle = atan(-d.x, d.y) / 6.2831853;
    angle = angle < 0. ? angle + 1. : angle;
    float ring = smoothstep(.82 - soft, .82 + soft, r) * (1. - smoothstep(1. - soft, 1. + soft, r));
    float filled = 1. - smoothstep(_Ratio - .004, _Ratio + .004, angle);
    float a = ring * mix(.28, 1., filled) * _Color.a;
    fragColor = vec4(mix(vec3(.42, .29, .43), _Color.rgb, filled) * a, a);
}
