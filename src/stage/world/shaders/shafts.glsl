// Light between trees: fades out in the distance and near the eye, and along its rims.
name Velmora/Shafts
color _Color 1 1 1 0
blend screen
cull none
depth read
queue 2650

[vertex]
out vec3 c; out vec2 u;
void main() {
    place();
    float cell = floor(at.z / 34. + .1), chance = fract(sin(cell * 12.99) * 437.5);
    at.x += (chance - .5) * 46. + point.y * clamp(sun.x / sun.y, -.6, .6);      // toward the sun
    float far = at.z - eye.z, here = smoothstep(6., 26., far) * smoothstep(136., 90., far);
    c = _Color.rgb * (_Color.a * here * (.55 + .45 * sin(time * .4 + cell * 2.)));
    u = vec2(uv.x, point.y / 30.);
    gl_Position = seen(at);
}
[fragment]
in vec3 c; in vec2 u; out vec4 o;
void main() { float f = 1. - u.x * u.x; o = vec4(c * (f * f * smoothstep(0., .25, u.y) * smoothstep(1., .55, u.y)), 0); }
