// The road's rim melts into the ground, which is there by now. It lies in the outermost columns; all others vanish behind the eye.
// A hair's breadth behind the road itself, it costs nothing where that one is.
name Velmora/Road Rim
with road
blend straight
depth write
queue 2015

[vertex]
void main() {
    lay();
    gl_Position.z += 1e-5 * gl_Position.w;
    if (abs(uv.x - .5) < .35) gl_Position.z = -1e6 * (1. + abs(gl_Position.w));
}
[fragment]
void main() {
    o = road();
    if (o.a < .1 || o.a >= .8) discard;
    o.a = smoothstep(.2, .8, o.a);
}
