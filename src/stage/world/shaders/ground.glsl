// The ground: a painted tile under soft patches of colour. It is bent anew all the time and has no normals: the second texture
// coordinates are its slopes. The colour's opacity is the light that the trees leave. Where the tile has holes, small flowers show.
name Velmora/Ground
color _Color 1 1 1 1
number _AdditiveRatio 0
number _DesaturationRatio 0
color _Low 0.435 0.682 0.306 1
color _High 0.663 0.824 0.392 1
color _Cliff 0.604 0.541 0.369 1
color _Earth 0.5 0.38 0.28 1
number _Strata 0
number _Dapple 0.2
number _Fields 0
color _Bloom 1 1 1 1
color _OtherBloom 1 1 1 1
texture _MainTex
queue 2010

[vertex]
out vec3 light, air, bloom; out vec2 u;
vec3 ink(float i) {
    return i < 1. ? vec3(.94, .31, .43) : i < 2. ? vec3(1, .80, .23) : i < 3. ? vec3(.66, .47, .94) : i < 4. ? vec3(1, .60, .75) : i < 5. ? vec3(1, .95, .85) : vec3(1, .56, .27);
}
void main() {
    place();
    float bed = step(4., uv12.x);                                             // beside the road
    vec3 n = normalize(vec3(8. * bed - uv12.x, 1, -uv12.y)), v = normalize(eye.xyz - at);
    float x = at.x, z = at.z;
    float soft = .5 + .27 * sin(x * .071 + 1.9 * sin(z * .043)) + .23 * sin(z * .093 + 2.3 * sin(x * .057));
    vec3 c = mix(_Low.rgb, _High.rgb, smoothstep(.2, .8, soft + at.y * .02));
    if (_Fields > 0.) {                                                       // bands of flowers, as far as one can see
        float a = x + 5. * sin(z * .021), k = fract(a / 15.), f = floor(a / 15.) + 3. * floor(z / 90. + .3 * sin(x * .05));
        c = mix(c, ink(mod(f * 1.7 + 60., 6.)), _Fields * (1. - bed) * smoothstep(0., .16, k) * smoothstep(.84, .68, k));
    }
    c = mix(c, _Cliff.rgb * (1. + _Strata * sin(at.y * 1.15 + 1.5 * sin(x * .05))), smoothstep(.90, .62, n.y));
    float cut = bed * smoothstep(.55, 1., abs(uv12.y));                      // where a gap is cut for the road: bare earth; hills are green on all sides
    c = mix(c, _Earth.rgb, cut);
    c *= 1. - _Dapple * smoothstep(.55, .9, .5 + .5 * sin(x * .37 + 2. * sin(z * .29)) * sin(z * .31));
    c *= mix(vec3(.50, .48, .74), vec3(1), color.a) * _Color.rgb;
    c = mix(c, vec3(dot(c, vec3(.3, .6, .1))), _DesaturationRatio);
    c *= mix(vec3(1), vec3(.80, .82, 1.5), smoothstep(.16, .34, fog.b - fog.r) * smoothstep(.04, .22, c.r - c.g));      // moonlight on orange sand would be brown
    float k = fogAt(at), s = weather.y * .88, low = 1. - v.y, wet = weather.x * .25 * low * low * low;
    vec3 l = sqrt(lit(c, n, 1., vec3(0, 1, 0)) + _AdditiveRatio * _Color.rgb) * (1. - k) * (1. - .22 * weather.x) * (1. - wet);
    air = fog.rgb * (k + (1. - k) * wet) + s * l / max(c, vec3(.10)) * mix(vec3(.78, .82, .97), vec3(.95, .955, 1), smoothstep(.2, .8, soft));
    light = l * (1. - s);
    // meadows come and go in drifts; between them the holes have the ground's own colour
    float drift = .5 + .5 * sin(x * .17 + 2.1 * sin(z * .061)) * sin(z * .19 + 1.7 * sin(x * .083));
    vec3 petals = min(mix(_Bloom.rgb, _OtherBloom.rgb, step(.5, fract(drift * 1.7 + x * .021))) * l / max(c, vec3(.10)), vec3(1) * (1. - k));
    bloom = mix(light * .9, petals * (1. - s), _Bloom.a * smoothstep(.28, .62, drift) * smoothstep(.7, .92, n.y));
    bloom = mix(bloom, light * .94, cut);
    u = uv * _MainTex_ST.xy + _MainTex_ST.zw + vec2(0, at.y * .05);
    gl_Position = seen(at);
}
[fragment]
in vec3 light, air, bloom; in vec2 u; out vec4 o;
void main() { vec4 t = texture(_MainTex, u); o = vec4(t.rgb * light + (1. - t.a) * bloom + air, 1); }
