// Text in the world and on canvases.
name text
include text

[fragment]
void main() { fragColor = glyph(); }
