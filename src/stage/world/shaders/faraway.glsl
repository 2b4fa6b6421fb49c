// Hills and monuments on the horizon. The air thickens below _FogHeight; the colour's opacity says how much air lies before a place anyway.
// What stands _Beside the road, among its trees, has their air.
name VelMora/Scenery/Monuments
color _Color 1 1 1 1
texture _MainTex
keyword LEAFY
number _FogHeight 0
number _Gradient 12
number _Beside 0
queue 2040

[vertex]
out vec3 c;
#ifdef LEAFY
out vec3 u;
#endif
void main() {
    place();
    vec3 r = .72 * lit(color.rgb * _Color.rgb, facing, 1., normalize(eye.xyz - at));
    r *= mix(vec3(1), fog.rgb / dot(fog.rgb, vec3(.333)), .6);      // far hills take the hour's hue, or they turn grey
    r = mix(r, dot(r, vec3(.333)) * vec3(1.42, .72, .88), .8 * smoothstep(.05, .25, fog.r - fog.b));      // and rosy under a low sun
    float mist = clamp(1. - (at.y - _FogHeight) / max(_Gradient, .01), 0., 1.);
    float away = min(1., length(eye.xz - at.xz) / 280.);      // side monuments come near
    float thick = fog.w * fog.w * 11000.;      // in mist, far hills are no clearer than the trees before them
    float before = (1. - exp(-thick * thick)) * (1. - .5 * weather.x);
    before *= 1. - .7 * smoothstep(.05, .25, (at.y - eye.y) / length(eye.xz - at.xz));      // it lies low: a giant stands out of it, as the sky does
    float air = max(max(mix(color.a, 1., .4 * weather.x), before), mist * mist * .85) * away * away;
    air = max(air, _Beside * .8 * fogAt(at));
    c = sqrt(mix(tone(r), fog.rgb * fog.rgb, air));
#ifdef LEAFY
    float code = floor((uv.x + 8.) / 16.);
    u = vec3(uv.x - 16. * code, uv.y, floor(code / 256.) / 3. * (1. - air));
#endif
    gl_Position = seen(at);
}
[fragment]
in vec3 c; out vec4 o;
#ifdef LEAFY
in vec3 u;
void main() { o = vec4(c * mix(vec3(1), texture(_MainTex, u.xy).rgb * 1.62, u.z), 1); }
#else
void main() { o = vec4(c, 1); }
#endif
