// Curtains of light in the northern sky: they wave, and are seen only when _Color lets them.
name Velmora/Aurora
color _Color 1 1 1 1
blend add
cull none
depth read
queue 2600

[vertex]
out vec3 c; out float up;
void main() {
    vec3 q = point;
    q.y += 9. * sin(time * .21 + point.x * .011) * uv.y;
    place(q);
    float wave = .55 + .45 * sin(point.x * .034 + time * .35 + uv.x) * sin(point.x * .013 - time * .17);
    c = color.rgb * _Color.rgb * _Color.a * wave * (1. - smoothstep(230., 370., abs(point.x)));     // no curtain ends as if it were cut
    up = uv.y;
    gl_Position = seen(at);
}
[fragment]
in vec3 c; in float up; out vec4 o;
void main() { o = vec4(c * smoothstep(0., .18, up) * (1. - up) * (1. - up), 0); }
