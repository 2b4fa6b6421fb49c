// Waving curtains of light in the northern sky; _Color fades them in and out.
name Velmora/Aurora
color _Color 1 1 1 1
blend add
cull none
depth read
queue 2600

[vertex]
out vec3 tint; out float height;
void main() {
    vec3 q = position;
    q.y += 9. * sin(time * .21 + position.x * .011) * uv.y;
    transformVertex(q);
    float wave = .55 + .45 * sin(position.x * .034 + time * .35 + uv.x) * sin(position.x * .013 - time * .17);
    tint = color.rgb * _Color.rgb * _Color.a * wave * (1. - smoothstep(230., 370., abs(position.x)));     // no visible ends
    height = uv.y;
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec3 tint; in float height; out vec4 fragColor;
void main() { fragColor = vec4(tint * smoothstep(0., .18, height) * (1. - height) * (1. - height), 0); }
