// A picture inside a window that scrolls sideways. A scrolling view names its edges top and bottom, a mask left and right.
name Vorel Works/Clip Width Alpha
with picture
with edges
number _PositionLeft -1000000
number _PositionRight 1000000

[fragment]
void main() {
    if (isCut(p.x) || p.x < _PositionLeft || p.x > _PositionRight) discard;
    o = texture(_MainTex, u) * c;
}
