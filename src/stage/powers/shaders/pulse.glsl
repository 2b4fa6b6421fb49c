// A ring of light that spreads over the ground. The texture offset is its radius: -0.04 in the middle, -0.86 at the rim.
name Velmora/Pulse
color _Color 1 1 1 1
color _RimColor 1 1 1 1
texture _MainTex
blend premultiplied
cull none
queue 2996

[vertex]
out vec2 texCoord; out float offset;
void main() {
    transformVertex();
    texCoord = uv;
    offset = -_MainTex_ST.w;
    gl_Position = toClipSpace(worldPosition);
    vec4 nearer = toClipSpace(mix(worldPosition, eye.xyz, .35 * uv.y));      // a hill must not cut off the ring
    gl_Position.z = nearer.z / nearer.w * gl_Position.w;
}
[fragment]
in vec2 texCoord; in float offset; out vec4 fragColor;
void main() {
    float ring = offset > .001 ? offset : .8, d = texCoord.y - ring, petal = .5 + .5 * cos(texCoord.x * 6.2832 * 12.);
    float front = smoothstep(.07, 0., d) * smoothstep(-.34, 0., d), line = smoothstep(.05, 0., abs(d + .03));
    float second = ring > .3 ? smoothstep(.04, 0., abs(texCoord.y - ring + .3)) * .5 : 0.;        // a second ring follows close behind
    float k = (front * (.35 + .35 * petal) + line * .6 + second) * _Color.a * smoothstep(1., .86, texCoord.y);
    vec3 c = mix(_Color.rgb, _RimColor.rgb, clamp(line + petal * .3 * front, 0., 1.));
    fragColor = vec4(c * k, k * .95);
}
