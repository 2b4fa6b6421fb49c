// The same things while they come out of the distance.
name Velmora/Plants Fading
with plant
blend straight
depth write

[fragment]
void main() { o = vec4(plant(), _Color.a); }
