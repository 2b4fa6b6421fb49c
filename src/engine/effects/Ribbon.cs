namespace Engine;

/// <summary>A ribbon through points that always faces the viewer.</summary>
static class Ribbon
{
    internal readonly record struct Point(Vector3 Position, float Width, Color32 Color);

    static Material? fallbackMaterial;
    internal static Material FallbackMaterial => fallbackMaterial is { Exists: true } ? fallbackMaterial : fallbackMaterial = new(Shader.Find("ribbon")!);

    internal static void Write(DynamicBatch batch, View view, ReadOnlySpan<Point> knots)
    {
        if (knots.Length < 2 || !batch.HasRoom(knots.Length * 2)) return;
        var vertices = batch.AddVertices(knots.Length * 2, out int first);
        var side = Vector3.Zero;
        for (int i = 0; i < knots.Length; i++)
        {
            var along = knots[Math.Min(i + 1, knots.Length - 1)].Position - knots[Math.Max(i - 1, 0)].Position;
            var viewRay = view.IsOrthographic ? view.Forward : knots[i].Position - view.Eye;
            var across = Vector3.Cross(along, viewRay).Normalized();
            if (across.LengthSquared() > 0) side = across;
            var half = side * (knots[i].Width / 2);
            float t = i / (float)(knots.Length - 1);
            vertices[i * 2] = new(knots[i].Position - half, -view.Forward, knots[i].Color, new(t, 0));
            vertices[i * 2 + 1] = new(knots[i].Position + half, -view.Forward, knots[i].Color, new(t, 1));
        }
        var indices = batch.AddIndices((knots.Length - 1) * 6);
        for (int i = 0; i < knots.Length - 1; i++)
        {
            int a = first + i * 2;
            var t = indices.Slice(i * 6, 6);
            t[0] = (ushort)a;
            t[1] = (ushort)(a + 1);
            t[2] = (ushort)(a + 3);
            t[3] = (ushort)a;
            t[4] = (ushort)(a + 3);
            t[5] = (ushort)(a + 2);
        }
    }
}
