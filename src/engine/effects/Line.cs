namespace Engine;

/// <summary>A ribbon through given points.</summary>
public sealed class Line : Renderer
{
    public Vector3[] Points = [];
    public float StartWidth = 1, EndWidth = 1;
    public Color StartColor = new(1, 1, 1), EndColor = new(1, 1, 1);
    public bool InWorldSpace = true;

    private protected override Bounds ComputeBounds()
    {
        if (Points.Length == 0) return new(Node.Position, default);
        Vector3 low = Points[0], high = low;
        foreach (var p in Points)
        {
            low = Vector3.Min(low, p);
            high = Vector3.Max(high, p);
        }
        var box = new Bounds((low + high) / 2, high - low + new Vector3(MathF.Max(StartWidth, EndWidth)));
        return InWorldSpace ? box : TransformBounds(box, Node.ToWorldMatrix);
    }

    private protected override Material FallbackMaterial => Ribbon.FallbackMaterial;

    internal override void Collect(DrawList list)
    {
        if (Points.Length < 2) return;
        var box = ComputeBounds();
        if (list.IsVisible(box)) list.Add(this, null, 0, 0, SharedMaterial ?? FallbackMaterial, Matrix4x4.Identity, box.Center);
    }

    internal override void WriteVertices(DynamicBatch batch, View view, int part)
    {
        int n = Math.Min(Points.Length, 512);
        Span<Ribbon.Point> knots = stackalloc Ribbon.Point[n];
        var matrix = InWorldSpace ? Matrix4x4.Identity : Node.ToWorldMatrix;
        for (int i = 0; i < n; i++)
        {
            float t = i / (float)(n - 1);
            knots[i] = new(Vector3.Transform(Points[i], matrix), StartWidth + (EndWidth - StartWidth) * t, Color.Lerp(StartColor, EndColor, t));
        }
        Ribbon.Write(batch, view, knots);
    }
}
