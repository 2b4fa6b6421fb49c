namespace Engine;

/// <summary>A dazzling light: 1 is a small sun, 60 whites out the picture. Nothing occludes it.</summary>
public sealed class Flare : Renderer
{
    static Material? fallbackMaterial;
    public float Brightness { get; set; } = 1;

    private protected override Material FallbackMaterial => fallbackMaterial is { Exists: true } ? fallbackMaterial : fallbackMaterial = new(Shader.Find("flare")!);

    internal override void Collect(DrawList list)
    {
        if (Brightness <= 0 || list.View.DepthOf(Node.Position) <= 0) return;
        list.Add(this, null, 0, 0, SharedMaterial ?? FallbackMaterial, Matrix4x4.Identity, Node.Position);
    }

    internal override void WriteVertices(DynamicBatch batch, View view, int part)
    {
        var away = Node.Position - view.Eye;
        float depth = Vector3.Dot(away, view.Forward), halfHeight = view.IsOrthographic ? view.HalfHeight : view.HalfHeight * depth;
        float b = MathF.Min(Brightness, 64), reach = 2.2f * MathF.Sqrt(0.02f + b * b * 0.01f);
        Vector3 x = view.Right * (halfHeight * reach), y = view.Up * (halfHeight * reach), p = Node.Position, n = new(b / 64, 0, 0);
        var white = new Color32(255, 255, 255);
        batch.AddQuad(new(p - x - y, n, white, new(-reach, -reach)), new(p - x + y, n, white, new(-reach, reach)),
            new(p + x + y, n, white, new(reach, reach)), new(p + x - y, n, white, new(reach, -reach)));
    }
}
