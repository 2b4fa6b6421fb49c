using System.Numerics;

namespace Engine;

public sealed class Tween : IWait
{
    public static Tween Move(Node it, Vector3 to, float seconds, bool local = false) => default!;
    public static Tween Scale(Node it, Vector3 to, float seconds) => default!;
    public static Tween Turn(Node it, Vector3 angles, float seconds) => default!;         // adds angles: 1460 degrees are four turns
    public static Tween Along(Node it, IReadOnlyList<Vector3> points, float seconds) => default!;  // straight segments, even pace
    public static Tween Value(object owner, Func<float> get, Action<float> set, float to, float seconds) => default!;
    public static Tween Punch(Node it, Vector3 strength, float seconds, bool scale, int swings = 10, float elasticity = 1) => default!;
    public static Tween Shake(Node it, float strength, float seconds, int swings = 10, float randomness = 90) => default!;
    public static Tween Row(params Tween[] steps) => default!;
    public Tween With(Ease ease) => default!;
    public Tween After(float delay) => default!;
    public Tween AtSpeed() => default!;                                                   // "seconds" then means units a second
    public Tween Unscaled() => default!;
    public Tween Repeat(int times) => default!;
    public Tween OnStep(Action step) => default!;
    public Tween OnDone(Action done) => default!;
    public Tween OnBegun(Action begun) => default!;
    public bool IsOver { get; }
    public void Kill(bool finish = false) { }
    public static void KillAll(object owner) { }                                          // nodes and components own their tweens
}
