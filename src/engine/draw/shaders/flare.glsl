// A lens flare over everything. Its brightness comes in the normal, which is more precise than a vertex color.
name flare
color _Color 1 0.97 0.9 1
blend screen
cull none
depth ignore
queue 3900

[vertex]
out vec3 tint; out vec2 texCoord; out float falloff;
void main() {
    transformVertex();
    float brightness = normal.x * 64.;
    tint = _Color.rgb * color.rgb * min(brightness, 1.);
    falloff = .02 + brightness * brightness * .01;
    texCoord = uv;
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec3 tint; in vec2 texCoord; in float falloff; out vec4 fragColor;
void main() { fragColor = vec4(tint * exp(-dot(texCoord, texCoord) / falloff), 0); }
