// Sun and moon: a disc with a halo, behind everything on the horizon. The alpha of _Color fades it.
name Velmora/Sun And Moon
include quad
color _Color 1 1 1 1
color _Halo 1 0.95 0.8 1
float _Disc 0.16
blend screen
depth read
queue 2600

[fragment]
void main() {
    float d = length(texCoord * 2. - 1.), h = max(0., 1. - d);
    vec3 c = _Halo.rgb * h * h * (.30 + .55 * h * h) + _Color.rgb * smoothstep(_Disc * 1.06, _Disc * .82, d);
    fragColor = vec4(min(c, vec3(1)) * _Color.a, 0);
}
