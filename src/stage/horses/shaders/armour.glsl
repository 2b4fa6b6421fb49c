// A horse's armour.
name Vorel Works/Character/Armour
with enamel

[fragment]
void main() { o = veiled(enamel()); }
