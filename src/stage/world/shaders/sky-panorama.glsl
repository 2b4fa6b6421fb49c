// A painted sky: front, left and right are the same panorama. It scrolls with the view like a backdrop, which takes one sample per pixel.
// _Ratio blends from one sky to the next.
name Velmora/Sky Panorama
texture _FrontTex
color _TopCol 1 1 1 1
color _BotCol 1 1 1 1
texture _FrontTex2
color _TopCol2 1 1 1 1
color _BotCol2 1 1 1 1
float _Ratio 1
keyword BLENDING when _Ratio
cull none
depth read

[vertex]
out vec2 texCoord; out vec3 tint, tint2; out float clarity, horizonFade;
void main() {
    // the panorama repeats every 120 degrees; horizon is its height in the texture
    const float panoramaAngle = 2.0944, horizon = .12, heightScale = .80;
    float heading = atan(viewForward.x, viewForward.z), halfAngle = atan(length(viewRight.xyz));
    vec2 q = position.xy * 2.;
    float horizontal = max(length(viewForward.xz), .05), slope = viewForward.y / horizontal + q.y * length(viewUp.xyz);
    texCoord = vec2((heading + q.x * halfAngle) / panoramaAngle + .5, horizon + slope * heightScale);
    float t = clamp(texCoord.y, 0., 1.);
    tint = mix(_BotCol.rgb, _TopCol.rgb, t); tint2 = mix(_BotCol2.rgb, _TopCol2.rgb, t);
    clarity = 1. - .85 * smoothstep(.0095, .017, abs(fog.w));      // thick fog hides the sky, too, and mist its lower edge
    horizonFade = (texCoord.y - .115) / (.085 + .26 * smoothstep(.0088, .0125, abs(fog.w)));
    gl_Position = vec4(q, 1, 1);
}
[fragment]
in vec2 texCoord; in vec3 tint, tint2; in float clarity, horizonFade; out vec4 fragColor;
void main() {
    vec2 p = vec2(texCoord.x, clamp(texCoord.y, .004, .996));
    vec3 c = texture(_FrontTex2, p).rgb * tint2;
#ifdef BLENDING
    c = mix(texture(_FrontTex, p).rgb * tint, c, _Ratio);
    c = mix(vec3(dot(c, vec3(.333))), c, 1. + 1.1 * _Ratio * (1. - _Ratio));      // pink and blue would mix to gray
#endif
    fragColor = vec4(mix(fog.rgb, c, smoothstep(0., 1., horizonFade) * clarity), 1);      // fades into the fog at the horizon
}
