// For the weakest machines: the same light and leaves.
name Vorel Works/Unlit Transparent Cutout Color
with plant
queue 2450

[fragment]
void main() { o = vec4(plant(), 1); }
