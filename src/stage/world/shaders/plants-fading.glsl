// The same things while they come out of the distance: after the lights in the sky, before all others.
name Velmora/Plants Fading
with plant
blend straight
depth write
queue 2700

[fragment]
void main() { o = vec4(plant(), _Color.a); }
