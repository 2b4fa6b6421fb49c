// An obstacle under thin ice: its own forms, blue and clear, frost on top, sparks that wander as one rides by.
name Velmora/Ice
color _Color 1 1 1 1

[vertex]
out vec3 c, p, n;
void main() {
    place();
    float foot = smoothstep(0., .55, color.r), frost = smoothstep(.25, .85, facing.y);
    vec3 v = normalize(eye.xyz - at), own = uv12.rgb;
    vec3 ink = mix(vec3(.34, .62, .88), own, .16) * mix(vec3(.66, .66, .82), vec3(1.06), foot);
    ink = mix(ink, vec3(.95, .98, 1), frost * .75);
    vec3 r = lit(ink, facing, .85, v);
    float f = 1. - max(dot(v, facing), 0.), s = max(dot(normalize(sun.xyz + v), facing), 0.); s *= s; s *= s; s *= s;
    r += vec3(.55, .85, 1.05) * f * f * .55 + key.rgb * s * .55;
    c = shown(r, at); p = at; n = facing;
    gl_Position = seen(at);
}
[fragment]
in vec3 c, p, n; out vec4 o;
void main() {
    if (!isThere(_Color.a)) discard;
    vec3 q = floor(p * 7.), v = normalize(eye.xyz - p);
    float h = fract(sin(dot(q, vec3(12.9, 78.2, 37.7))) * 437.5), spark = smoothstep(.94, 1., sin(h * 40. + dot(v, vec3(9, 5, 7)) * 2.)) * step(.72, h);
    o = vec4(c + spark * .45, 1);
}
