// Plants on the weakest devices: the same lighting and leaves.
name Vorel Works/Unlit Transparent Cutout Color
include plant
queue 2450

[fragment]
void main() { fragColor = vec4(plant(), 1); }
