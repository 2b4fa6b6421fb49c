namespace Engine;

/// <summary>A ribbon through points that always turns its broad side to the viewer.</summary>
static class Strip
{
    internal readonly record struct Knot(Vector3 Place, float Width, Color32 Color);

    static Material? plain;
    internal static Material Plain => plain is { Exists: true } ? plain : plain = new(Shader.Find("strip")!);

    internal static void Write(Soup soup, View view, ReadOnlySpan<Knot> knots)
    {
        if (knots.Length < 2 || !soup.HasRoom(knots.Length * 2)) return;
        var to = soup.Take(knots.Length * 2, out int first);
        var side = Vector3.Zero;
        for (int i = 0; i < knots.Length; i++)
        {
            var along = knots[Math.Min(i + 1, knots.Length - 1)].Place - knots[Math.Max(i - 1, 0)].Place;
            var seen = view.IsFlat ? view.Ahead : knots[i].Place - view.Eye;
            var across = Vector3.Cross(along, seen).Unit();
            if (across.LengthSquared() > 0) side = across;
            var half = side * (knots[i].Width / 2);
            float t = i / (float)(knots.Length - 1);
            to[i * 2] = new(knots[i].Place - half, -view.Ahead, knots[i].Color, new(t, 0));
            to[i * 2 + 1] = new(knots[i].Place + half, -view.Ahead, knots[i].Color, new(t, 1));
        }
        var corners = soup.TakeTriangles((knots.Length - 1) * 6);
        for (int i = 0; i < knots.Length - 1; i++)
        {
            int a = first + i * 2;
            var t = corners.Slice(i * 6, 6);
            t[0] = (ushort)a;
            t[1] = (ushort)(a + 1);
            t[2] = (ushort)(a + 3);
            t[3] = (ushort)a;
            t[4] = (ushort)(a + 3);
            t[5] = (ushort)(a + 2);
        }
    }
}
