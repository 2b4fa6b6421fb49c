// Seen only between two edges in the world, whichever of them comes first.
number _PositionTop 1000000
number _PositionBottom -1000000

[fragment]
bool isCut(float w) { return w < min(_PositionTop, _PositionBottom) || w > max(_PositionTop, _PositionBottom); }
// A list hangs in the open air: its ends fade instead of being cut.
float softness(float w) { return clamp(min(w - min(_PositionTop, _PositionBottom), max(_PositionTop, _PositionBottom) - w) / 18., 0., 1.); }
