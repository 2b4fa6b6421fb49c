// Pickups on the road: glossy, and glowing enough to be bright at any time of day.
// _FaceCamera 1: rocks in front of the camera instead of spinning, since a coin cannot be recognized from its edge.
// Missed pickups fly past the camera: they shrink before they could hide the road.
name Velmora/Gift
color _Color 1 1 1 1
float _Emission 0.45
float _FaceCamera 0
float _Fog 1
texture _MainTex

[vertex]
out vec3 light, highlight, rimGlow; out vec2 texCoord; out float fogAmount;
void main() {
    transformVertex();
    vec2 center = vec2(instanceRow0.w, instanceRow2.w), toCenter = center - eye.xz;
    float angle = atan(instanceRow0.z, instanceRow2.z), correction = _FaceCamera * (.44 * sin(angle) - angle + atan(toCenter.x, toCenter.y));
    mat2 rotation = mat2(cos(correction), -sin(correction), sin(correction), cos(correction));
    worldPosition.xz = center + rotation * (worldPosition.xz - center); worldNormal.xz = rotation * worldNormal.xz;
    vec3 pivot = vec3(center.x, instanceRow1.w, center.y);
    worldPosition = mix(pivot, worldPosition, smoothstep(2.4, 5.6, distance(pivot, eye.xyz)));
    vec3 v = normalize(eye.xyz - worldPosition), c = color.rgb * _Color.rgb, rimHighlight = lighting(vec3(0), worldNormal, color.a, v);
    light = c * c * mix(lighting(vec3(1), worldNormal, color.a, v) - rimHighlight, vec3(1.45), _Emission);
    float s = max(dot(normalize(sunDirection.xyz + v), worldNormal), 0.); s *= s; s *= s; s *= s;
    float f = 1. - max(dot(worldNormal, v), 0.);
    highlight = rimHighlight * (1. - _Emission) + sunLight.rgb * (s * .16 + s * s * s * s * .9);
    rimGlow = c * f * f * .6;
    fogAmount = thinFogFactor(worldPosition) * _Fog; texCoord = uv;
    gl_Position = _Color.a < .5 ? vec4(0, 0, 2, 1) : toClipSpace(worldPosition);
}
[fragment]
in vec3 light, highlight, rimGlow; in vec2 texCoord; in float fogAmount; out vec4 fragColor;
void main() {
    vec3 t = texture(_MainTex, texCoord).rgb;
    fragColor = vec4(displayColor(t * (t * light + rimGlow) + highlight, fogAmount), 1);
}
