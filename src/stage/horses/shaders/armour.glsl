// A horse's armor.
name Vorel Works/Character/Armour
include enamel

[fragment]
void main() { fragColor = withEffects(enamel()); }
