// A veil with a soft window.
name Velmora/LessonLight
with square
color _Color 0 0 0 1
vector _Window 0 0 0 0

[fragment]
void main() {
    float far = length((u - _Window.xy) / max(_Window.zw, vec2(0.0001)));
    float a = _Color.a * smoothstep(0.7, 1.15, far);
    o = vec4(_Color.rgb * a, a);
}
