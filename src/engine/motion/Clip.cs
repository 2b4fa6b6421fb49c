using System.Numerics;

namespace Engine;

public sealed class Clip : EngineObject
{
    public Clip(string name, float length, bool loops) { }
    public float Length { get; }
    public bool HasEvent(string method) => default!;
    public void Turn(string bone, params (float time, Vector3 angles)[] keys) { }
    public void Move(string bone, params (float time, Vector3 position)[] keys) { }
    public void Scale(string bone, params (float time, Vector3 scale)[] keys) { }
    public void Pose(Action<Func<string, Node?>, float> pose) { }                         // a formula instead of keys
    public void Value<T>(string node, Action<T, float> set, Curve curve) where T : Component { }  // any float of a component
    public void Event(float time, string method, float number = 0, string? text = null) { }
}
