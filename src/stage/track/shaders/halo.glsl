// A soft light that always looks at the viewer, whatever the thing in it does. All its corners lie in its middle and are spread here:
// the colour tells its ink, the opacity its size. It breathes a little; on bright ground it still covers.
name Velmora/Halo
color _Color 1 1 1 1
number _Cover 0.5
blend premultiplied
cull none
queue 2995

[vertex]
out vec2 u; flat out vec3 c; flat out float k;
void main() {
    place();
    vec3 away = normalize(at - eye.xyz), side = normalize(cross(vec3(0, 1, 0), away)), up = cross(away, side);
    float size = color.a * 4. * smoothstep(2.4, 5.6, distance(at, eye.xyz)) * (1. + .07 * sin(time * 3.1 + at.z * 1.3 + at.x));
    bool flies = uv.y < -1.;      // its foot lies that much lower than -1, and its lower half is pressed together above
    u = vec2(uv.x, max(uv.y, -1.));
    c = color.rgb;
    k = _Color.a * .85 * (1. - fogAt(at) * .6);
    at += (side * u.x + up * (flies ? uv.y + 1. : u.y)) * size;
    // it lies behind the thing, but from where it meets the ground it leans forward, the more the flatter one looks
    gl_Position = seen(at);
    float lean = flies ? 0. : u.y < -.9 ? -.15 - size * .8 / max(.12, -away.y) : u.y < 0. ? .05 : size * .35;
    vec4 deep = seen(at + away * max(lean, -.7 * distance(at, eye.xyz)));
    gl_Position.z = deep.z / deep.w * gl_Position.w;
}
[fragment]
in vec2 u; flat in vec3 c; flat in float k; out vec4 o;
void main() {
    float f = max(0., 1. - dot(u, u)); f *= f;
    vec3 r = mix(c, vec3(1, .99, .90), f * f * .6 * step(c.b, c.g));
    f *= k;
    o = vec4(r * f, f * _Cover);
}
