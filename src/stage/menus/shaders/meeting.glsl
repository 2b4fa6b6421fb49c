// A filmed horse before rays of light, in a window with round corners.
name Velmora/Meeting
with square
color _Color 1 1 1 1
color _Air 0.7 0.95 0.95 1
texture _MainTex
number _Shape 0.9
number _Turn 0

[fragment]
void main() {
    vec2 p = (u - .5) * vec2(_Shape, 1.), sun = p - vec2(0., -.06);
    float ray = smoothstep(-.12, .12, sin(atan(sun.y, sun.x) * 14. + _Turn)), r = length(sun);
    vec3 air = mix(mix(vec3(1., 1., .94), _Air.rgb, smoothstep(.05, .75, r)), vec3(1.), ray * .30 * smoothstep(.02, .2, r));
    air = mix(air, vec3(.62, .84, .50), smoothstep(-.22, -.28, p.y + .015 * sin(p.x * 9.)));
    vec4 film = texture(_MainTex, u);
    vec3 c = film.rgb + air * (1. - film.a);
    vec2 q = abs(p) - vec2(_Shape, 1.) * .5 + .10;
    float edge = length(max(q, 0.)) - .10, soft = fwidth(edge);
    float a = (1. - smoothstep(-soft, soft, edge)) * _Color.a;
    o = vec4(c * a, a);
}
