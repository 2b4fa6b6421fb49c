// The ground: a painted tile, tinted in soft patches. Its mesh is deformed all the time and has no normals: uv12.xy is the slope instead,
// with 8 added to x next to the road. The vertex alpha is the light that trees let through. Small flowers show through holes in the tile.
name Velmora/Ground
color _Color 1 1 1 1
float _AdditiveRatio 0
float _DesaturationRatio 0
color _Low 0.435 0.682 0.306 1
color _High 0.663 0.824 0.392 1
color _Cliff 0.604 0.541 0.369 1
color _Earth 0.5 0.38 0.28 1
float _Strata 0
float _Dapple 0.2
float _Fields 0
color _Bloom 1 1 1 1
color _Bloom2 1 1 1 1
texture _MainTex
queue 2010

[vertex]
out vec3 light, fogColor, flowers; out vec2 texCoord;
vec3 flowerColor(float i) {
    return i < 1. ? vec3(.94, .31, .43) : i < 2. ? vec3(1, .80, .23) : i < 3. ? vec3(.66, .47, .94)
        : i < 4. ? vec3(1, .60, .75) : i < 5. ? vec3(1, .95, .85) : vec3(1, .56, .27);
}
void main() {
    transformVertex();
    float roadside = step(4., uv12.x);                                        // 1 beside the road
    vec3 n = normalize(vec3(8. * roadside - uv12.x, 1, -uv12.y)), v = normalize(eye.xyz - worldPosition);
    float x = worldPosition.x, z = worldPosition.z;
    float patches = .5 + .27 * sin(x * .071 + 1.9 * sin(z * .043)) + .23 * sin(z * .093 + 2.3 * sin(x * .057));
    vec3 c = mix(_Low.rgb, _High.rgb, smoothstep(.2, .8, patches + worldPosition.y * .02));
    if (_Fields > 0.) {                                                       // bands of flowers, up to the horizon
        float a = x + 5. * sin(z * .021), k = fract(a / 15.), f = floor(a / 15.) + 3. * floor(z / 90. + .3 * sin(x * .05));
        c = mix(c, flowerColor(mod(f * 1.7 + 60., 6.)), _Fields * (1. - roadside) * smoothstep(0., .16, k) * smoothstep(.84, .68, k));
    }
    c = mix(c, _Cliff.rgb * (1. + _Strata * sin(worldPosition.y * 1.15 + 1.5 * sin(x * .05))), smoothstep(.90, .62, n.y));
    float cut = roadside * smoothstep(.55, 1., abs(uv12.y));                  // bare earth where the road cuts through a hill, which stays green
    c = mix(c, _Earth.rgb, cut);
    c *= 1. - _Dapple * smoothstep(.55, .9, .5 + .5 * sin(x * .37 + 2. * sin(z * .29)) * sin(z * .31));
    c *= mix(vec3(.50, .48, .74), vec3(1), color.a) * _Color.rgb;
    c = mix(c, vec3(dot(c, vec3(.3, .6, .1))), _DesaturationRatio);
    // moonlight would turn orange sand brown
    c *= mix(vec3(1), vec3(.80, .82, 1.5), smoothstep(.16, .34, fog.b - fog.r) * smoothstep(.04, .22, c.r - c.g));
    float k = fogFactor(worldPosition), snow = weather.y * .88, low = 1. - v.y, wet = weather.x * .25 * low * low * low;
    vec3 diffuse = sqrt(lighting(c, n, 1., vec3(0, 1, 0)) + _AdditiveRatio * _Color.rgb) * (1. - k) * (1. - .22 * weather.x) * (1. - wet);
    fogColor = fog.rgb * (k + (1. - k) * wet)
        + snow * diffuse / max(c, vec3(.10)) * mix(vec3(.78, .82, .97), vec3(.95, .955, 1), smoothstep(.2, .8, patches));
    light = diffuse * (1. - snow);
    // flowers grow in patches; elsewhere the holes have the color of the ground
    float drift = .5 + .5 * sin(x * .17 + 2.1 * sin(z * .061)) * sin(z * .19 + 1.7 * sin(x * .083));
    vec3 petals = min(mix(_Bloom.rgb, _Bloom2.rgb, step(.5, fract(drift * 1.7 + x * .021))) * diffuse / max(c, vec3(.10)), vec3(1) * (1. - k));
    flowers = mix(light * .9, petals * (1. - snow), _Bloom.a * smoothstep(.28, .62, drift) * smoothstep(.7, .92, n.y));
    flowers = mix(flowers, light * .94, cut);
    texCoord = uv * _MainTex_ST.xy + _MainTex_ST.zw + vec2(0, worldPosition.y * .05);
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec3 light, fogColor, flowers; in vec2 texCoord; out vec4 fragColor;
void main() { vec4 t = texture(_MainTex, texCoord); fragColor = vec4(t.rgb * light + (1. - t.a) * flowers + fogColor, 1); }
