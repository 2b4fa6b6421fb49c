// A bar of light that is filled up to a part of its length. _Round is its length against its height; without it the ends are cut straight.
name Velmora/Filled Bar
with square
color _Color 1 1 1 1
number _Ratio 1
number _Round 0

[fragment]
void main() {
    float edge = 1. - smoothstep(_Ratio - 0.006, _Ratio + 0.006, u.x);
    if (_Round > 0.) {
        vec2 p = vec2(u.x * _Round, u.y);
        float nearest = clamp(p.x, .5, max(.5, _Ratio * _Round - .5));
        edge = (1. - smoothstep(.46, .5, length(p - vec2(nearest, .5)))) * step(.01, _Ratio);
    }
    vec3 low = vec3(0.96, 0.36, 0.42), mid = vec3(1.0, 0.78, 0.26), high = vec3(0.48, 0.85, 0.36);
    vec3 ink = _Ratio < 0.5 ? mix(low, mid, _Ratio * 2.0) : mix(mid, high, _Ratio * 2.0 - 1.0);
    ink *= 0.86 + 0.28 * smoothstep(0.0, 1.0, u.y);
    float a = edge * _Color.a;
    o = vec4(ink * _Color.rgb * a, a);
}
