// Words in the world and on canvases.
name text
with letters

[fragment]
void main() { o = letter(); }
