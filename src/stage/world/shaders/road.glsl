// The road before the ground, which need not be drawn under it, and once more its soft rim.
name Velmora/Road
with road
again Velmora/Road Rim
queue 2005

[vertex]
void main() { lay(); }
[fragment]
void main() {
    o = road();
    if (o.a < .8) discard;
    o.a = 1.;
}
