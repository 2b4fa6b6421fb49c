// The road: drawn before the ground, which is then skipped below it. Its soft rim is a second pass.
name Velmora/Road
include road
second-pass Velmora/Road Rim
queue 2005

[vertex]
void main() { shadeRoad(); }
[fragment]
void main() {
    fragColor = road();
    if (fragColor.a < .8) discard;
    fragColor.a = 1.;
}
