// A painted sky that goes round: front, left and right are one panorama. It turns with the view as a backdrop does, so a pixel costs one look.
// _Ratio blends from one sky to the next.
name Velmora/Heaven
texture _FrontTex
texture _LeftTex
texture _RightTex
color _TopCol 1 1 1 1
color _BotCol 1 1 1 1
texture _FrontTex2
texture _LeftTex2
texture _RightTex2
color _TopCol2 1 1 1 1
color _BotCol2 1 1 1 1
number _Ratio 1
when CHANGING _Ratio
cull none
depth read

[vertex]
out vec2 u; out vec3 a, b; out float clear_, foot;
void main() {
    const float third = 2.0944, horizon = .12, high = .80;        // the panorama shows 120 degrees a picture; the horizon's place in it
    float turn = atan(ahead.x, ahead.z), wide = atan(length(raySide.xyz));
    vec2 q = point.xy * 2.;
    float flat_ = max(length(ahead.xz), .05), rise = ahead.y / flat_ + q.y * length(rayUp.xyz);
    u = vec2((turn + q.x * wide) / third + .5, horizon + rise * high);
    float t = clamp(u.y, 0., 1.);
    a = mix(_BotCol.rgb, _TopCol.rgb, t); b = mix(_BotCol2.rgb, _TopCol2.rgb, t);
    clear_ = 1. - .85 * smoothstep(.0095, .017, abs(fog.w));      // thick air hides the sky too, and mist its foot
    foot = (u.y - .115) / (.085 + .26 * smoothstep(.0088, .0125, abs(fog.w)));
    gl_Position = vec4(q, 1, 1);
}
[fragment]
in vec2 u; in vec3 a, b; in float clear_, foot; out vec4 o;
void main() {
    vec2 p = vec2(u.x, clamp(u.y, .004, .996));
    vec3 c = texture(_FrontTex2, p).rgb * b;
#ifdef CHANGING
    c = mix(texture(_FrontTex, p).rgb * a, c, _Ratio);
    c = mix(vec3(dot(c, vec3(.333))), c, 1. + 1.1 * _Ratio * (1. - _Ratio));      // rose and blue would meet in grey
#endif
    o = vec4(mix(fog.rgb, c, smoothstep(0., 1., foot) * clear_), 1);      // at its foot the sky is air
}
