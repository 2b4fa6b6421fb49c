namespace Velmora.Stage;

/// <summary>Which bones hold a corner of a skin, and how firmly.</summary>
public readonly record struct Hold(Vector4 Bones, Vector4 Weights)
{
    public static Hold On(int bone) => new(new(bone, 0, 0, 0), new(1, 0, 0, 0));

    /// <summary>From one bone (t = 0) to the next (t = 1).</summary>
    public static Hold Between(int a, int b, float t) => new(new(a, b, 0, 0), new(1 - t, t, 0, 0));

    public static implicit operator Hold(int bone) => On(bone);
}
