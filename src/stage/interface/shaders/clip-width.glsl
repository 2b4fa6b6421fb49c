// A sprite inside a horizontal scroll view, which sets its edges as top and bottom, or inside a mask, which sets left and right.
name Vorel Works/Clip Width Alpha
include sprite
include clip
float _PositionLeft -1000000
float _PositionRight 1000000

[fragment]
void main() {
    if (isClipped(fragPosition.x) || fragPosition.x < _PositionLeft || fragPosition.x > _PositionRight) discard;
    fragColor = texture(_MainTex, texCoord) * tint;
}
