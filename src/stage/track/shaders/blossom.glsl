// Petals look at the rider whatever way they turn: their turning becomes that of a pinwheel.
// In the dark their tips shine: pink on a blue road is one grey to who cannot tell red from green.
name Velmora/Blossom
color _Color 1 1 1 1
number _Warmth 0.42

[vertex]
out vec3 c;
void main() {
    vec3 middle = vec3(row0.w, row1.w, row2.w), away = normalize(middle - eye.xyz), side = normalize(cross(vec3(0, 1, 0), away)), up = cross(away, side);
    float size = length(vec3(row0.x, row1.x, row2.x)) * smoothstep(2.4, 5.6, distance(middle, eye.xyz)), turn = atan(row0.z, row2.z), s = sin(turn), k = cos(turn);
    vec3 q = vec3(point.x * k - point.y * s, point.x * s + point.y * k, point.z), m = vec3(normal.x * k - normal.y * s, normal.x * s + normal.y * k, normal.z);
    at = middle + (side * q.x + up * q.y + away * q.z) * size;
    facing = side * m.x + up * m.y + away * m.z;
    float dark = 1. - smoothstep(.45, .85, key.r);
    vec3 ink = mix(color.rgb, vec3(1, .95, .98), dark * .8 * smoothstep(.5, .78, color.b)) * _Color.rgb, v = normalize(eye.xyz - at);
    c = shown(mix(lit(ink, normalize(facing), color.a, v), ink * ink * 1.7, mix(_Warmth, .8, dark)), clearAt(at));
    gl_Position = _Color.a < .5 ? vec4(0, 0, 2, 1) : seen(at);
}
[fragment]
in vec3 c; out vec4 o;
void main() { o = vec4(c, 1); }
