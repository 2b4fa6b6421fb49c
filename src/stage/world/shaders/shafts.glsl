// Light shafts between trees; they fade out at a distance, near the camera and along their edges.
name Velmora/Shafts
color _Color 1 1 1 0
blend screen
cull none
depth read
queue 2650

[vertex]
out vec3 tint; out vec2 texCoord;
void main() {
    transformVertex();
    float cell = floor(worldPosition.z / 34. + .1), chance = fract(sin(cell * 12.99) * 437.5);
    worldPosition.x += (chance - .5) * 46. + position.y * clamp(sunDirection.x / sunDirection.y, -.6, .6);      // slanted toward the sun
    float depth = worldPosition.z - eye.z, fade = smoothstep(6., 26., depth) * smoothstep(136., 90., depth);
    tint = _Color.rgb * (_Color.a * fade * (.55 + .45 * sin(time * .4 + cell * 2.)));
    texCoord = vec2(uv.x, position.y / 30.);
    gl_Position = toClipSpace(worldPosition);
}
[fragment]
in vec3 tint; in vec2 texCoord; out vec4 fragColor;
void main() { float f = 1. - texCoord.x * texCoord.x; fragColor = vec4(tint * (f * f * smoothstep(0., .25, texCoord.y) * smoothstep(1., .55, texCoord.y)), 0); }
