// Everything beside the road.
name Velmora/Plants
with plant

[fragment]
void main() { o = vec4(plant(), 1); }
