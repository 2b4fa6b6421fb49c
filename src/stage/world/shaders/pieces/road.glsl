// The road. Its ten columns lie where the lanes begin and end; opacity 96 of 255 is road, 160 the road of side views, 0 and 255 their cliffs.
// The first texture coordinates are the column and whether it is a lane's rim, the second grow down a bank between lanes and up a cliff;
// the colour warns of drops.
color _Color 1 1 1 1
number _AdditiveRatio 0
number _DesaturationRatio 0
number _Brown 1
number _Fringe 90
texture _MainTex
wet RINGS

[vertex]
out vec3 light, air; out vec4 wall; out vec3 u;
void lay() {
    place();
    float i = floor(uv.x * 9. + .5), side = i < 1.5 ? -6.5 + 2.6 * i : i < 4.5 ? -1.3 : i < 7.5 ? 1.3 : 3.9 + 2.6 * (i - 8.);
    float a = color.a * 255., cliff = step(20., min(abs(a - 96.), abs(a - 160.))), other = step(128., a);
    float bank = i == 3. || i == 6. ? 1. : 0.;      // halfway up the step between two lanes; on a level road it has no area
    vec3 v = normalize(eye.xyz - at);
    vec3 c = mix(vec3(1), color.rgb * 2.008, .8 - .8 * bank) * _Color.rgb * mix(vec3(1), vec3(.93, .97, 1.06), other);
    c = mix(c, vec3(.95 - .35 * uv12.y), cliff * (1. - bank));
    c = mix(c, vec3(dot(c, vec3(.3, .6, .1))), _DesaturationRatio);
    c *= mix(vec3(1), vec3(.84, .92, 1.16), smoothstep(.16, .34, fog.b - fog.r) * _Brown);      // moonlight on brown earth would be grey,
    c *= mix(vec3(1), vec3(1.10, .97, .80), weather.x * _Brown * (1. - cliff));      // and so would wet earth in the light of rain
    float k = fogAt(at), s = weather.y * .66, low = 1. - v.y, wet = weather.x * min((.85 - .6 * cliff) * low * low * low, .47);      // or a hill would be a lake; a wall no more than the land's own
    vec3 l = sqrt(lit(c, mix(vec3(0, 1, 0), vec3(0, .3, -.95), cliff), 1., vec3(0, 1, 0)) + _AdditiveRatio * _Color.rgb) * (1. - k) * (1. - .22 * weather.x) * (1. - wet);
    air = fog.rgb * (k + (1. - k) * wet * 1.05) + s * l * vec3(.86, .89, .98);
    light = l * (1. - s);
    u = vec3(side / 15. + .5, -at.z / 15., uv.y);      // by the place, not by the row: rows stand closer together where the road drops
    wall = vec4(cliff, bank, uv12.y, i > 1. && i < 8. ? uv12.x : 0.);
    gl_Position = seen(at);
}
[fragment]
in vec3 light, air; in vec4 wall; in vec3 u; out vec4 o;
// Its opacity says how much road there is: less than .8 only at the rim. The picture's last quarter holds the banks; where one begins, the place in
// the picture jumps, so the size of a pixel is taken from what does not.
vec4 road() {
    vec4 at = vec4(u.xy, wall.zw), right = dFdx(at), up = dFdy(at);
    float tuft = fract(_Fringe * u.y + .5) - .5, side = abs(u.x - .5), aside = abs(side - .0867), whole = step(side, .265);
    vec2 q = vec2(.75 * u.x, u.y);
    if (wall.x > .97) {      // across the road, and melting into the land's own wall
        q = vec2(1. - .25 * at.z / (at.z + .45), at.x);
        right.xy = vec2(.3 * right.z, right.x);
        up.xy = vec2(.3 * up.z, up.x);
        whole = 8. * (.46 - side);
    }
    else if (wall.y > 0. || u.z > .9 && aside < .013 - .045 * tuft * tuft) {      // also over the rim, on the lane above
        q = vec2(1. + 2.5 * aside - .25 * (at.w < 0. ? at.w / (at.w - .7) : at.w), 3. * at.y);
        right.xy = vec2(.25, 3) * right.wy;
        up.xy = vec2(.25, 3) * up.wy;
    }
    vec4 t = textureGrad(_MainTex, q, right.xy, up.xy);
    float foot = max(at.w, 0.) * (1. - wall.y) * max(1. - 18. * aside, 0.);      // a bank shades the lane below it
    vec4 c = vec4((1. - .4 * foot * foot) / t.a * t.rgb * light + air, max(t.a, whole));
#ifdef RINGS      // drops draw rings on the wet road, not on its walls
    vec2 drop = u.xy * 19., f = fract(drop) - .5;
    float chance = fract(sin(dot(floor(drop), vec2(12.99, 78.23))) * 437.5), age = fract(time * 1.7 + chance);
    float far = length(f - .5 * (vec2(chance, fract(chance * 7.3)) - .5));
    c.rgb += light * (.26 * weather.x * (1. - wall.x) * (1. - age) * smoothstep(.055, 0., abs(far - age * .24)));
#endif
    return c;
}
