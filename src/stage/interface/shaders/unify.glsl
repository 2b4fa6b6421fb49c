// Fades a part of the interface to white, from 0 to 1. It turns transparent at the very end, so that no white shape remains.
name Vorel Works/Unify Color Slider
include sprite
float _ColoredRatio 0

[fragment]
void main() {
    vec4 color = texture(_MainTex, texCoord) * tint;
    float white = clamp(_ColoredRatio, 0., 1.);
    fragColor = vec4(mix(color.rgb, vec3(color.a), white), color.a) * min(1., 5. - 5. * white);
}
