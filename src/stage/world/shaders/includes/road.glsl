// The road. Its ten columns of vertices lie at the edges of the lanes. Alpha 96 (of 255) is road, 160 the road of side views, 0 and 255 are
// their cliffs. uv is the column and whether it is the upper edge of a bank between lanes. uv12 grows downward: x on a bank, y on a cliff.
// The color warns of drops.
color _Color 1 1 1 1
float _AdditiveRatio 0
float _DesaturationRatio 0
float _Brown 1
float _TuftFrequency 90
texture _MainTex
keyword RIPPLES when raining

[vertex]
out vec3 light, fogColor; out vec4 wall; out vec3 texCoord;
void shadeRoad() {
    transformVertex();
    float i = floor(uv.x * 9. + .5), columnX = i < 1.5 ? -6.5 + 2.6 * i : i < 4.5 ? -1.3 : i < 7.5 ? 1.3 : 3.9 + 2.6 * (i - 8.);
    float a = color.a * 255., cliff = step(20., min(abs(a - 96.), abs(a - 160.))), sideView = step(128., a);
    float bank = i == 3. || i == 6. ? 1. : 0.;      // halfway up the step between two lanes; has no area on a level road
    vec3 v = normalize(eye.xyz - worldPosition);
    vec3 c = mix(vec3(1), color.rgb * 2.008, .8 - .8 * bank) * _Color.rgb * mix(vec3(1), vec3(.93, .97, 1.06), sideView);
    c = mix(c, vec3(.95 - .35 * uv12.y), cliff * (1. - bank));
    c = mix(c, vec3(dot(c, vec3(.3, .6, .1))), _DesaturationRatio);
    c *= mix(vec3(1), vec3(.84, .92, 1.16), smoothstep(.16, .34, fog.b - fog.r) * _Brown);      // moonlight would turn brown earth gray,
    c *= mix(vec3(1), vec3(1.10, .97, .80), weather.x * _Brown * (1. - cliff));      // and so would the light of rain
    float k = fogFactor(worldPosition), snow = weather.y * .66, low = 1. - v.y;
    // limited, or a hill would look like a lake; a wall is no wetter than the land
    float wet = weather.x * min((.85 - .6 * cliff) * low * low * low, .47);
    vec3 n = mix(vec3(0, 1, 0), vec3(0, .3, -.95), cliff);
    vec3 diffuse = sqrt(lighting(c, n, 1., vec3(0, 1, 0)) + _AdditiveRatio * _Color.rgb) * (1. - k) * (1. - .22 * weather.x) * (1. - wet);
    fogColor = fog.rgb * (k + (1. - k) * wet * 1.05) + snow * diffuse * vec3(.86, .89, .98);
    light = diffuse * (1. - snow);
    texCoord = vec3(columnX / 15. + .5, -worldPosition.z / 15., uv.y);      // by position, not by row: rows are closer together where the road drops
    wall = vec4(cliff, bank, uv12.y, i > 1. && i < 8. ? uv12.x : 0.);
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec3 light, fogColor; in vec4 wall; in vec3 texCoord; out vec4 fragColor;
// Alpha is how much road there is: less than .8 only at its rim. The last quarter of the texture shows the banks. Texture coordinates
// jump where a bank begins, so the gradients come from continuous values.
vec4 road() {
    vec4 coord = vec4(texCoord.xy, wall.zw), right = dFdx(coord), up = dFdy(coord);
    float tuft = fract(_TuftFrequency * texCoord.y + .5) - .5, side = abs(texCoord.x - .5), aside = abs(side - .0867), whole = step(side, .265);
    vec2 q = vec2(.75 * texCoord.x, texCoord.y);
    if (wall.x > .97) {      // across the road, blending into the cliffs of the land
        q = vec2(1. - .25 * coord.z / (coord.z + .45), coord.x);
        right.xy = vec2(.3 * right.z, right.x);
        up.xy = vec2(.3 * up.z, up.x);
        whole = 8. * (.46 - side);
    }
    else if (wall.y > 0. || texCoord.z > .9 && aside < .013 - .045 * tuft * tuft) {      // also over the edge, on the upper lane
        q = vec2(1. + 2.5 * aside - .25 * (coord.w < 0. ? coord.w / (coord.w - .7) : coord.w), 3. * coord.y);
        right.xy = vec2(.25, 3) * right.wy;
        up.xy = vec2(.25, 3) * up.wy;
    }
    vec4 t = textureGrad(_MainTex, q, right.xy, up.xy);
    float foot = max(coord.w, 0.) * (1. - wall.y) * max(1. - 18. * aside, 0.);      // a bank shades the lane below it
    vec4 c = vec4((1. - .4 * foot * foot) / t.a * t.rgb * light + fogColor, max(t.a, whole));
#ifdef RIPPLES      // raindrops draw ripples on the wet road, not on its walls
    vec2 drop = texCoord.xy * 19., f = fract(drop) - .5;
    float chance = fract(sin(dot(floor(drop), vec2(12.99, 78.23))) * 437.5), age = fract(time * 1.7 + chance);
    float radius = length(f - .5 * (vec2(chance, fract(chance * 7.3)) - .5));
    c.rgb += light * (.26 * weather.x * (1. - wall.x) * (1. - age) * smoothstep(.055, 0., abs(radius - age * .24)));
#endif
    return c;
}
