// Hills and monuments on the horizon. The air gets thicker down to _FogHeight; the vertex alpha is the least amount of haze.
// _Roadside 1: has at least the fog of the trees beside the road.
name VelMora/Scenery/Monuments
color _Color 1 1 1 1
texture _MainTex
keyword LEAFY
float _FogHeight 0
float _Gradient 12
float _Roadside 0
queue 2040

[vertex]
out vec3 litColor;
#ifdef LEAFY
out vec3 texCoord;
#endif
void main() {
    transformVertex();
    vec3 r = .72 * lighting(color.rgb * _Color.rgb, worldNormal, 1., normalize(eye.xyz - worldPosition));
    r *= mix(vec3(1), fog.rgb / dot(fog.rgb, vec3(.333)), .6);      // distant hills take on the color of the fog, or they would turn gray
    r = mix(r, dot(r, vec3(.333)) * vec3(1.42, .72, .88), .8 * smoothstep(.05, .25, fog.r - fog.b));      // and rosy under a low sun
    float mist = clamp(1. - (worldPosition.y - _FogHeight) / max(_Gradient, .01), 0., 1.);
    float farness = min(1., length(eye.xz - worldPosition.xz) / 280.);      // monuments beside the road come close
    float density = fog.w * fog.w * 11000.;      // in mist, distant hills are no clearer than the trees in front of them
    float haze = (1. - exp(-density * density)) * (1. - .5 * weather.x);
    // it lies low: giants rise above it, as the sky does
    haze *= 1. - .7 * smoothstep(.05, .25, (worldPosition.y - eye.y) / length(eye.xz - worldPosition.xz));
    float air = max(max(mix(color.a, 1., .4 * weather.x), haze), mist * mist * .85) * farness * farness;
    air = max(air, _Roadside * .8 * fogFactor(worldPosition));
    litColor = displayColor(r, air);
#ifdef LEAFY
    float code = floor((uv.x + 8.) / 16.);
    texCoord = vec3(uv.x - 16. * code, uv.y, floor(code / 256.) / 3. * (1. - air));
#endif
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec3 litColor; out vec4 fragColor;
#ifdef LEAFY
in vec3 texCoord;
void main() { fragColor = vec4(litColor * mix(vec3(1), texture(_MainTex, texCoord.xy).rgb * 1.62, texCoord.z), 1); }
#else
void main() { fragColor = vec4(litColor, 1); }
#endif
