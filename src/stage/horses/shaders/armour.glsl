// A horse's armour.
name Vorel Works/Character/Armour
include enamel

[fragment]
void main() { fragColor = withEffects(enamel()); }
