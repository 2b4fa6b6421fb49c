// Feathers of light: seen through a little, never dark. There as soon as the horse leaves the ground, and until it stands again.
name horse wings
color _Color 1 1 1 1
blend premultiplied
cull none
depth write

[vertex]
out vec3 c; out float there;
void main() {
    place();
    vec3 v = normalize(eye.xyz - at), n = dot(facing, v) < 0. ? -facing : facing;
    c = mix(shown(lit(color.rgb * _Color.rgb, n, 1., v), at), color.rgb, .30 + .5 * uv12.y);
    there = color.a;
    gl_Position = seen(at);
}
[fragment]
in vec3 c; in float there; out vec4 o;
void main() { float a = min(_Color.a * 6., 1.) * there; if (a < .02) discard; o = vec4(c * a, a); }
