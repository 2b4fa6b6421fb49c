// Things in the sun, lit at their corners: the cheapest way, for scenery. The colour's opacity says how open to the sky a point is.
name lit
color _Color 1 1 1 1
texture _MainTex

[vertex]
out vec3 light, air; out vec2 u;
void main() {
    place();
    float k = fogAt(at);
    vec3 c = color.rgb * _Color.rgb;
    light = sqrt(tone(lit(c, facing, color.a, normalize(eye.xyz - at))) * (1. - k));
    air = fog.rgb * k;
    u = uv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = seen(at);
}
[fragment]
in vec3 light, air; in vec2 u; out vec4 o;
void main() { o = vec4(texture(_MainTex, u).rgb * light + air, 1); }
