// Plants that fade in at a distance: drawn after the lights in the sky, before all other transparent objects.
name Velmora/Plants Fading
include plant
blend straight
depth write
queue 2700

[fragment]
void main() { fragColor = vec4(plant(), _Color.a); }
