// A progress bar. _Aspect is its length divided by its height, for round ends; 0 cuts them straight.
name Velmora/Filled Bar
include quad
color _Color 1 1 1 1
float _Ratio 1
float _Aspect 0

[fragment]
void main() {
    float edge = 1. - smoothstep(_Ratio - 0.006, _Ratio + 0.006, texCoord.x);
    if (_Aspect > 0.) {
        vec2 p = vec2(texCoord.x * _Aspect, texCoord.y);
        float nearest = clamp(p.x, .5, max(.5, _Ratio * _Aspect - .5));
        edge = (1. - smoothstep(.46, .5, length(p - vec2(nearest, .5)))) * step(.01, _Ratio);
    }
    vec3 low = vec3(0.96, 0.36, 0.42), mid = vec3(1.0, 0.78, 0.26), high = vec3(0.48, 0.85, 0.36);
    vec3 color = _Ratio < 0.5 ? mix(low, mid, _Ratio * 2.0) : mix(mid, high, _Ratio * 2.0 - 1.0);
    color *= 0.86 + 0.28 * smoothstep(0.0, 1.0, texCoord.y);
    float a = edge * _Color.a;
    fragColor = vec4(color * _Color.rgb * a, a);
}
