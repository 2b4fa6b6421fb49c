// A rendered horse in front of light rays, in a frame with rounded corners.
name Velmora/Horse Portrait
include quad
color _Color 1 1 1 1
color _BackgroundColor 0.7 0.95 0.95 1
texture _MainTex
float _Aspect 0.9
float _RayAngle 0

[fragment]
void main() {
    vec2 p = (texCoord - .5) * vec2(_Aspect, 1.), fromCenter = p - vec2(0., -.06);
    float ray = smoothstep(-.12, .12, sin(atan(fromCenter.y, fromCenter.x) * 14. + _RayAngle)), r = length(fromCenter);
    vec3 background = mix(mix(vec3(1., 1., .94), _BackgroundColor.rgb, smoothstep(.05, .75, r)), vec3(1.), ray * .30 * smoothstep(.02, .2, r));
    background = mix(background, vec3(.62, .84, .50), smoothstep(-.22, -.28, p.y + .015 * sin(p.x * 9.)));
    vec4 horse = texture(_MainTex, texCoord);
    vec3 c = horse.rgb + background * (1. - horse.a);
    vec2 q = abs(p) - vec2(_Aspect, 1.) * .5 + .10;
    float edge = length(max(q, 0.)) - .10, soft = fwidth(edge);
    float a = (1. - smoothstep(-soft, soft, edge)) * _Color.a;
    fragColor = vec4(c * a, a);
}
