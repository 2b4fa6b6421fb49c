// The road's rim melts into the ground, which is there by now. Only the outermost columns come here.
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
}
[fragment]
void main() {
    o = road();
    if (o.a < .1 || o.a >= .8) discard;
    o.a = smoothstep(.2, .8, o.a);
}
