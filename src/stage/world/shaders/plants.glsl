// Everything beside the road.
name Velmora/Plants
include plant
alternate Velmora/Plants Fading

[fragment]
void main() { fragColor = vec4(plant(), 1); }
