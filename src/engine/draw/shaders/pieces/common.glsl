// Known to every shader: the view, the light and air of the place, and how a vertex finds its place.
layout(std140) uniform View {
    mat4 toClip;
    vec4 eye;           // w: 1 for flat cameras
    vec4 ahead;
    vec4 raySide, rayUp;        // half the picture's width and height, one unit ahead
    vec4 sun;
    vec4 key, shade, skyLight, rim;
    vec4 fog;           // w: density; 0 is none, below 0 linear
    vec4 haze;          // start, 1 / length; z: time, w: frame's length
    vec4 weather;       // wet, snow; width and height of the picture
};
#define time haze.z

float fogAt(vec3 p) {
    float d = distance(p, eye.xyz);
    if (fog.w < 0.) return clamp((d - haze.x) * haze.y, 0., 1.);
    d *= fog.w;
    return 1. - exp(-d * d);
}
vec3 tone(vec3 r) { return r * 3.1 / (r + 2.35); }      // keeps white from burning out

// Colours come in as painted; c * c makes them linear enough, sqrt brings them back.
// Warm light, coloured shade, a red glow where they meet, sky from above, a rim against the light.
vec3 lit(vec3 c, vec3 n, float open, vec3 v) {
    float k = smoothstep(-.35, .85, dot(n, sun.xyz));
    c *= c;
    vec3 r = c * (mix(shade.rgb, key.rgb, k) + vec3(.42, .10, .05) * k * (1. - k) + skyLight.rgb * max(n.y, 0.));
    r *= mix(vec3(.42, .30, .40), vec3(1), open);
    float f = 1. - max(dot(n, v), 0.);
    return r + (c + .12) * rim.rgb * f * f * f * smoothstep(-.5, .7, n.y + .2) * open;
}
// Linear light to the colour on the screen, with fog.
vec3 shown(vec3 r, float far) { return sqrt(mix(tone(r), fog.rgb * fog.rgb, far)); }
vec3 shown(vec3 r, vec3 p) { return shown(r, fogAt(p)); }
// For what one rides toward: it comes out of the mist before the land around it.
float clearAt(vec3 p) { float far = fogAt(p); return far * far; }

#ifdef VERTEX
layout(location = 0) in vec3 point;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 color;
layout(location = 3) in vec2 uv;
layout(location = 4) in vec4 uv12;      // second and third pair
layout(location = 5) in vec4 uv34;      // fourth and fifth
layout(location = 6) in vec4 boneIndex;
layout(location = 7) in vec4 boneWeight;
layout(location = 8) in vec4 row0;      // where this copy stands
layout(location = 9) in vec4 row1;
layout(location = 10) in vec4 row2;
layout(location = 11) in float ownGlow; // of corners that say themselves what their material would say

vec3 at, facing;        // in the world, after place()

#ifdef SKINNED
layout(std140) uniform Bones { vec4 bones[384]; };
#endif
// q: the point before it is placed, for shaders that bend or sway it
void place(vec3 q) {
    vec4 p = vec4(q, 1), x = row0, y = row1, z = row2;
#ifdef SKINNED
    x = y = z = vec4(0);
    for (int i = 0; i < SKINNED; i++) {
        int k = int(boneIndex[i] + .5) * 3;
        x += bones[k] * boneWeight[i]; y += bones[k + 1] * boneWeight[i]; z += bones[k + 2] * boneWeight[i];
    }
#endif
    at = vec3(dot(x, p), dot(y, p), dot(z, p));
    facing = normalize(vec3(dot(x.xyz, normal), dot(y.xyz, normal), dot(z.xyz, normal)));
}
void place() { place(point); }
vec4 seen(vec3 p) { return toClip * vec4(p, 1); }
#else
// Seen through without blending: of four by four pixels only some are there.
bool isThere(float part) {
    vec2 g = floor(mod(gl_FragCoord.xy, 4.));
    return part >= 1. || fract(g.x * .5 + g.y * .25 + floor(g.x * .5) * .125 + floor(g.y * .5) * .0625 + .03) <= part;
}
#endif
