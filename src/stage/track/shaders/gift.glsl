// Gifts on the road: a wet shine, and their own glow, so that they are bright at every hour.
// Some turn on themselves: they look at the rider and only rock, for from its edge a coin could be anything.
// One that was missed flies past the eye: it shrinks before it could hide the road.
name Velmora/Gift
color _Color 1 1 1 1
number _Warmth 0.45
number _Rocks 0
texture _MainTex

[vertex]
out vec3 light, glance, rise; out vec2 u; out float far;
void main() {
    place();
    vec2 middle = vec2(row0.w, row2.w), away = middle - eye.xz;
    float turn = atan(row0.z, row2.z), by = _Rocks * (.44 * sin(turn) - turn + atan(away.x, away.y));
    mat2 rock = mat2(cos(by), -sin(by), sin(by), cos(by));
    at.xz = middle + rock * (at.xz - middle); facing.xz = rock * facing.xz;
    vec3 heart = vec3(middle.x, row1.w, middle.y);
    at = mix(heart, at, smoothstep(2.4, 5.6, distance(heart, eye.xyz)));
    vec3 v = normalize(eye.xyz - at), c = color.rgb * _Color.rgb, over = lit(vec3(0), facing, color.a, v);
    light = c * c * mix(lit(vec3(1), facing, color.a, v) - over, vec3(1.45), _Warmth);
    float s = max(dot(normalize(sun.xyz + v), facing), 0.); s *= s; s *= s; s *= s;
    float f = 1. - max(dot(facing, v), 0.);
    glance = over * (1. - _Warmth) + key.rgb * (s * .16 + s * s * s * s * .9);
    rise = c * f * f * .6;
    far = clearAt(at); u = uv;
    gl_Position = _Color.a < .5 ? vec4(0, 0, 2, 1) : seen(at);
}
[fragment]
in vec3 light, glance, rise; in vec2 u; in float far; out vec4 o;
void main() {
    vec3 t = texture(_MainTex, u).rgb;
    o = vec4(shown(t * (t * light + rise) + glance, far), 1);
}
