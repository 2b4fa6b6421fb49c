// Blends the rim of the road into the ground, which has been drawn by now. Only the outermost columns are drawn.
// Lies slightly behind the road, so that it costs nothing where the road is.
name Velmora/Road Rim
include road
blend straight
depth write
queue 2015

[vertex]
void main() {
    shadeRoad();
    gl_Position.z += 1e-5 * gl_Position.w;
}
[fragment]
void main() {
    fragColor = road();
    if (fragColor.a < .1 || fragColor.a >= .8) discard;
    fragColor.a = smoothstep(.2, .8, fragColor.a);
}
