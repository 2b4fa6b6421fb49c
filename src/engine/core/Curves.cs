namespace Engine;

[Record]
public sealed class Gradient
{
    public Gradient(params (float at, Color color)[] keys) { }
    public Color At(float t) => default!;
}

[Record]
public sealed class Curve
{
    public Curve(params (float at, float value)[] keys) { }
    public float At(float t) => default!;
}
