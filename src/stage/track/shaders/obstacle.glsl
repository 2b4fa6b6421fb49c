// What stands on the road, lit at its corners. Red tells how high a corner lies: all obstacles have a dark foot and a light edge on top.
// Wide eyes have a negative sway: so deep they hide in the body until the thing is awake.
// The inks are in the second and third texture place, glow, gloss and sway in the fourth and fifth. Below full opacity it goes through a sieve.
name Velmora/Obstacle
color _Color 1 1 1 1
number _AdditiveRatio 0
number _DesaturationRatio 0
number _Awake 0

[vertex]
out vec3 c;
void main() {
    vec3 q = point;
    float glow = uv34.x, sway = max(0., uv34.z);
    q.z -= min(0., uv34.z) * (1. - _Awake);
    q.xz += sway * .10 * vec2(sin(time * 2.1 + q.x * 1.7 + q.y), cos(time * 1.7 + q.z * 1.3 + q.y));
    place(q);
    float foot = smoothstep(0., .55, color.r), edge = smoothstep(.80, 1., color.r) * smoothstep(.35, .95, facing.y);
    vec3 ink = uv12.rgb * _Color.rgb, v = normalize(eye.xyz - at);
    ink = mix(ink * mix(vec3(.50, .42, .56), vec3(1), foot), mix(ink, vec3(1, .98, .92), .5), edge * .55);
    float lies = weather.y * (1. - glow) * smoothstep(.3, .8, facing.y);
    ink = mix(ink, vec3(.94, .96, 1), lies * .85);
    vec3 r = lit(ink, facing, uv12.a * (.55 + .45 * foot), v);
    float s = max(dot(normalize(sun.xyz + v), facing), 0.); s *= s; s *= s; s *= s;
    r += key.rgb * uv34.y * s * (.25 + s * s);
    r = mix(r, uv12.rgb * uv12.rgb * 1.8, glow) + _AdditiveRatio * _Color.rgb;
    r = mix(r, vec3(dot(r, vec3(.3, .6, .1))), _DesaturationRatio);
    c = shown(r, clearAt(at));
    gl_Position = seen(at);
}
[fragment]
in vec3 c; out vec4 o;
void main() {
    if (!isThere(_Color.a)) discard;
    o = vec4(c, 1);
}
