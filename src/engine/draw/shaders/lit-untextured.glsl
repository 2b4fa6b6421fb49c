// Like "lit", without a texture: the fragment shader only writes the vertex color.
name lit untextured
color _Color 1 1 1 1

[vertex]
out vec3 litColor;
void main() {
    transformVertex();
    litColor = displayColor(lighting(color.rgb * _Color.rgb, worldNormal, color.a, normalize(eye.xyz - worldPosition)), worldPosition);
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec3 litColor; out vec4 fragColor;
void main() { fragColor = vec4(litColor, 1); }
