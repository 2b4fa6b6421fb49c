// Colors a gray texture through a color ramp.
include sprite
texture _RampTex

[fragment]
vec3 unpremultiply(vec4 texel) { return texel.rgb / max(texel.a, .004); }
vec3 ramp(vec4 texel, float row) { return texture(_RampTex, vec2(clamp(dot(unpremultiply(texel), vec3(.299, .587, .114)), .004, .996), row)).rgb; }
