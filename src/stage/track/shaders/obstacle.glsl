// Obstacles on the road, lit per vertex. Red is the height of a vertex: all obstacles have a dark foot and a light top edge.
// Wide-open eyes have a negative sway, which is how deep they hide in the body until _Awake is 1.
// uv12 holds color and ambient occlusion, uv34 glow, gloss and sway. Transparency is dithered.
name Velmora/Obstacle
color _Color 1 1 1 1
float _AdditiveRatio 0
float _DesaturationRatio 0
float _Awake 0

[vertex]
out vec3 litColor;
void main() {
    vec3 q = position;
    float glow = uv34.x, sway = max(0., uv34.z);
    q.z -= min(0., uv34.z) * (1. - _Awake);
    q.xz += sway * .10 * vec2(sin(time * 2.1 + q.x * 1.7 + q.y), cos(time * 1.7 + q.z * 1.3 + q.y));
    transformVertex(q);
    float height = smoothstep(0., .55, color.r), edge = smoothstep(.80, 1., color.r) * smoothstep(.35, .95, worldNormal.y);
    vec3 albedo = uv12.rgb * _Color.rgb, v = normalize(eye.xyz - worldPosition);
    albedo = mix(albedo * mix(vec3(.50, .42, .56), vec3(1), height), mix(albedo, vec3(1, .98, .92), .5), edge * .55);
    float snow = weather.y * (1. - glow) * smoothstep(.3, .8, worldNormal.y);
    albedo = mix(albedo, vec3(.94, .96, 1), snow * .85);
    vec3 r = lighting(albedo, worldNormal, uv12.a * (.55 + .45 * height), v);
    float s = max(dot(normalize(sunDirection.xyz + v), worldNormal), 0.); s *= s; s *= s; s *= s;
    r += sunLight.rgb * uv34.y * s * (.25 + s * s);
    r = mix(r, uv12.rgb * uv12.rgb * 1.8, glow) + _AdditiveRatio * _Color.rgb;
    r = mix(r, vec3(dot(r, vec3(.3, .6, .1))), _DesaturationRatio);
    litColor = displayColor(r, thinFogFactor(worldPosition));
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec3 litColor; out vec4 fragColor;
void main() {
    if (!passesDither(_Color.a)) discard;
    fragColor = vec4(litColor, 1);
}
