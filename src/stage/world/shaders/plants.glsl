// Everything beside the road.
name Velmora/Plants
with plant
later Velmora/Plants Fading

[fragment]
void main() { o = vec4(plant(), 1); }
