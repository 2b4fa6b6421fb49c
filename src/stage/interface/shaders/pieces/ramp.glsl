// A grey picture takes its colours from a ramp.
with picture
texture _RampTex

[fragment]
vec3 plain(vec4 t) { return t.rgb / max(t.a, .004); }
vec3 ramp(vec4 t, float row) { return texture(_RampTex, vec2(clamp(dot(plain(t), vec3(.299, .587, .114)), .004, .996), row)).rgb; }
