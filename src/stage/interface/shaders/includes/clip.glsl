// Clips to the range between two world coordinates, given in either order.
float _PositionTop 1000000
float _PositionBottom -1000000

[fragment]
bool isClipped(float position) { return position < min(_PositionTop, _PositionBottom) || position > max(_PositionTop, _PositionBottom); }
// Lists have no frame, so their ends fade out instead of being cut off.
float edgeFade(float position) {
    return clamp(min(position - min(_PositionTop, _PositionBottom), max(_PositionTop, _PositionBottom) - position) / 18., 0., 1.);
}
