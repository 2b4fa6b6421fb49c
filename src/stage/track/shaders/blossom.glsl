// Petals always face the camera: their rotation about the vertical axis becomes a spin, like that of a pinwheel.
// Their tips are bright in the dark: to color-blind players, pink on a blue road is a single gray.
name Velmora/Blossom
color _Color 1 1 1 1
float _Emission 0.42

[vertex]
out vec3 litColor;
void main() {
    vec3 center = vec3(instanceRow0.w, instanceRow1.w, instanceRow2.w), forward = normalize(center - eye.xyz);
    vec3 right = normalize(cross(vec3(0, 1, 0), forward)), up = cross(forward, right);
    float size = length(vec3(instanceRow0.x, instanceRow1.x, instanceRow2.x)) * smoothstep(2.4, 5.6, distance(center, eye.xyz));
    float angle = atan(instanceRow0.z, instanceRow2.z), s = sin(angle), k = cos(angle);
    vec3 q = vec3(position.x * k - position.y * s, position.x * s + position.y * k, position.z);
    vec3 m = vec3(normal.x * k - normal.y * s, normal.x * s + normal.y * k, normal.z);
    worldPosition = center + (right * q.x + up * q.y + forward * q.z) * size;
    worldNormal = right * m.x + up * m.y + forward * m.z;
    float darkness = 1. - smoothstep(.45, .85, sunLight.r);
    vec3 albedo = mix(color.rgb, vec3(1, .95, .98), darkness * .8 * smoothstep(.5, .78, color.b)) * _Color.rgb, v = normalize(eye.xyz - worldPosition);
    vec3 r = mix(lighting(albedo, normalize(worldNormal), color.a, v), albedo * albedo * 1.7, mix(_Emission, .8, darkness));
    litColor = displayColor(r, thinFogFactor(worldPosition));
    gl_Position = _Color.a < .5 ? vec4(0, 0, 2, 1) : toClipSpace(worldPosition);
}
[fragment]
in vec3 litColor; out vec4 fragColor;
void main() { fragColor = vec4(litColor, 1); }
