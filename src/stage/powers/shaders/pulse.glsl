// A ring of light that runs outward over the ground. The picture's offset says where it is: -0.04 at the middle, -0.86 at the rim.
name Velmora/Pulse
color _Color 1 1 1 1
color _Rim 1 1 1 1
texture _MainTex
blend premultiplied
cull none
queue 2996

[vertex]
out vec2 u; out float off;
void main() {
    place();
    u = uv;
    off = -_MainTex_ST.w;
    gl_Position = seen(at);
    vec4 deep = seen(mix(at, eye.xyz, .35 * uv.y));      // a hill that rises through the ring does not cut it off
    gl_Position.z = deep.z / deep.w * gl_Position.w;
}
[fragment]
in vec2 u; in float off; out vec4 o;
void main() {
    float ring = off > .001 ? off : .8, d = u.y - ring, petal = .5 + .5 * cos(u.x * 6.2832 * 12.);
    float front = smoothstep(.07, 0., d) * smoothstep(-.34, 0., d), line = smoothstep(.05, 0., abs(d + .03));
    float second = ring > .3 ? smoothstep(.04, 0., abs(u.y - ring + .3)) * .5 : 0.;        // the next one follows close behind
    float k = (front * (.35 + .35 * petal) + line * .6 + second) * _Color.a * smoothstep(1., .86, u.y);
    vec3 c = mix(_Color.rgb, _Rim.rgb, clamp(line + petal * .3 * front, 0., 1.));
    o = vec4(c * k, k * .95);
}
