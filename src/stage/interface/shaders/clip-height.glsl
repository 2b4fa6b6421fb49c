// A sprite inside a scroll view.
name Vorel Works/Clip Height Alpha
include sprite
include clip

[fragment]
void main() {
    if (isClipped(fragPosition.y)) discard;
    fragColor = texture(_MainTex, texCoord) * tint * edgeFade(fragPosition.y);
}
