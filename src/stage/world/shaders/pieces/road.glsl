// The road. Its ten columns lie where the lanes begin and end; opacity 96 of 255 is road, 160 the road of side views, 0 and 255 their cliffs.
// The second texture coordinate grows up a cliff, the colour warns of drops.
color _Color 1 1 1 1
number _AdditiveRatio 0
number _DesaturationRatio 0
color _Cliff 0.56 0.42 0.32 1
texture _MainTex
wet RINGS

[vertex]
out vec3 light, air; out vec4 wall; out vec2 u;
void lay() {
    place();
    float i = floor(uv.x * 9. + .5), side = i < 1.5 ? -6.5 + 2.6 * i : i < 4.5 ? -1.3 : i < 7.5 ? 1.3 : 3.9 + 2.6 * (i - 8.);
    float a = color.a * 255., cliff = step(20., min(abs(a - 96.), abs(a - 160.))), other = step(128., a);
    float bank = i == 3. || i == 6. ? 1. : 0.;      // halfway up the step between two lanes; on a level road it has no area
    vec3 v = normalize(eye.xyz - at);
    vec3 c = mix(vec3(1), color.rgb * 2.008, .8 - .8 * bank) * _Color.rgb * mix(vec3(1), vec3(.93, .97, 1.06), other);
    c = mix(c, _Cliff.rgb * (.75 + .5 * uv12.y), cliff * (1. - bank));
    c = mix(c, vec3(dot(c, vec3(.3, .6, .1))), _DesaturationRatio);
    c *= mix(vec3(1), vec3(.84, .92, 1.16), smoothstep(.16, .34, fog.b - fog.r) * step(_Cliff.b, _Cliff.r));      // moonlight on brown earth would be grey
    float k = fogAt(at), s = weather.y * .66, low = 1. - v.y, wet = weather.x * .85 * low * low * low;
    vec3 l = sqrt(lit(c, mix(vec3(0, 1, 0), vec3(0, .3, -.95), cliff), 1., vec3(0, 1, 0)) + _AdditiveRatio * _Color.rgb) * (1. - k) * (1. - .22 * weather.x) * (1. - wet);
    air = fog.rgb * (k + (1. - k) * wet * 1.05) + s * l * vec3(.86, .89, .98);
    light = l * (1. - s);
    u = vec2(side / 15. + .5, -at.z / 15.);      // by the place, not by the row: rows stand closer together where the road drops
    wall = vec4(cliff, bank, at.y / 15., bank * color.r);
    gl_Position = seen(at);
}
[fragment]
in vec3 light, air; in vec4 wall; in vec2 u; out vec4 o;
// Its opacity says how much road there is: less than .8 only at the rim.
vec4 road() {
    vec2 q = u;
    vec3 shade = light;
    if (wall.x > .97) q.y += wall.z;      // up a wall the picture goes on, or it would run down in streaks
    if (wall.y > 0.) {
        q.x = .42 + .16 * abs(2. * fract(3. * wall.z) - 1.);
        shade *= mix(vec3(1), sqrt(_Cliff.rgb * .6), smoothstep(0., .12, wall.y) * wall.w / wall.y);
    }
    vec4 t = texture(_MainTex, q);
    vec4 c = vec4(t.rgb / t.a * shade + air, max(t.a, step(abs(q.x - .5), .265)));
#ifdef RINGS      // drops draw rings on the wet road
    vec2 drop = u * 19., f = fract(drop) - .5;
    float chance = fract(sin(dot(floor(drop), vec2(12.99, 78.23))) * 437.5), age = fract(time * 1.7 + chance);
    float far = length(f - .5 * (vec2(chance, fract(chance * 7.3)) - .5));
    c.rgb += light * (.26 * weather.x * (1. - age) * smoothstep(.055, 0., abs(far - age * .24)));
#endif
    return c;
}
