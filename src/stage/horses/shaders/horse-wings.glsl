// Wings of light: slightly transparent, never dark. Visible from takeoff until the horse has landed.
name horse wings
color _Color 1 1 1 1
blend premultiplied
cull none
depth write

[vertex]
out vec3 litColor; out float opacity;
void main() {
    transformVertex();
    vec3 v = normalize(eye.xyz - worldPosition), n = dot(worldNormal, v) < 0. ? -worldNormal : worldNormal;
    litColor = mix(displayColor(lighting(color.rgb * _Color.rgb, n, 1., v), worldPosition), color.rgb, .30 + .5 * uv12.y);
    opacity = color.a;
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec3 litColor; in float opacity; out vec4 fragColor;
void main() { float a = min(_Color.a * 6., 1.) * opacity; if (a < .02) discard; fragColor = vec4(litColor * a, a); }
