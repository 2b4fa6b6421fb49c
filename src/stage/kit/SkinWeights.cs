namespace Velmora.Stage;

/// <summary>The bones that move a vertex, and their weights.</summary>
public readonly record struct SkinWeights(Vector4 Bones, Vector4 Weights)
{
    public static SkinWeights On(int bone) => new(new(bone, 0, 0, 0), new(1, 0, 0, 0));

    /// <summary>Blends from bone a (t = 0) to bone b (t = 1).</summary>
    public static SkinWeights Between(int a, int b, float t) => new(new(a, b, 0, 0), new(1 - t, t, 0, 0));

    public static implicit operator SkinWeights(int bone) => On(bone);
}
