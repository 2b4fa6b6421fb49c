namespace Velmora.Stage;

/// <summary>Turns a shape into a mesh for things beside the road. They are joined by the dozen, and only one texture place survives that: so its whole
/// numbers carry how much a corner glows and sways and how leafy it is, its fraction where the painted leaves lie.</summary>
static class SceneryMesh
{
    const float Leaves = 0.30f;      // leaf pictures a unit

    /// <summary>isWhole: without simpler forms. What is joined cannot use them, and what never comes nearer needs none.
    /// isFront: of many crowns side by side, and never seen from elsewhere.</summary>
    public static Mesh ToSceneryMesh(this Shape shape, bool isWhole = false, bool isFront = false)
    {
        shape.FaceOutward();
        shape.Dressed(isFront);
        int count = shape.Corners.Count;
        var mesh = new Mesh { Points = new Vector3[count], Normals = new Vector3[count], Colors = new Color32[count], Triangles = [.. shape.Triangles] };
        var made = new Vector2[count];
        for (int i = 0; i < count; i++)
        {
            var c = shape.Corners[i];
            mesh.Points[i] = c.Place;
            mesh.Normals[i] = c.Normal;
            mesh.Colors[i] = Ink32(c.Ink, c.Open);
            int code = Step(c.Glow, 15) + 16 * Step(c.Sway, 15) + 256 * Step(c.Leaf, 3);
            made[i] = new(code * 16 + Math.Clamp(c.Uv.X, -7.9f, 7.9f), c.Uv.Y);
        }
        mesh.SetUv(0, made);
        mesh.Changed(MeshPart.All);
        if (isWhole) return mesh;
        mesh.Gather();
        shape.Triangles.Clear();
        shape.Triangles.AddRange(mesh.Triangles);                      // the simpler forms keep this order
        mesh.Simpler = shape.Simpler();
        return mesh;
    }

    /// <summary>The picture of leaves goes round a crown like a label round a jar: laid flat on it, it would run in streaks below and at the sides.
    /// Crowns that become one shape are dressed before, each by itself.</summary>
    public static Shape Dressed(this Shape shape, bool isFlat = false)
    {
        Vector3 low = new(float.MaxValue), high = new(float.MinValue);
        foreach (var c in shape.Corners)
            if (IsBare(c)) (low, high) = (Vector3.Min(low, c.Place), Vector3.Max(high, c.Place));
        if (high.X < low.X) return shape;
        Vector3 middle = (low + high) / 2, half = (high - low) / 2;
        isFlat |= half.Y < 0.35f * half.X;
        bool isTall = half.Y > half.X;                             // heap upon heap: only their height tells how far up a leaf is
        float round = MathF.Tau * half.X * Leaves;
        shape.Each((ref Corner c) =>
        {
            if (!IsBare(c)) return;
            var from = c.Place - middle;
            c.Uv = isFlat ? new Vector2(c.Place.X + c.Place.Z * 0.5f, c.Place.Y + c.Place.Z * 0.3f) * Leaves
                : new(MathF.Atan2(from.X, -from.Z) / MathF.Tau * round,
                    (isTall ? from.Y : MathF.Asin(Vector3.Normalize(from / half + V(0, 1e-5f, 0)).Y) * half.Y) * 1.2f * Leaves);
        });
        if (isFlat) return shape;
        for (int i = 0; i < shape.Triangles.Count; i += 3)      // where it meets itself, corners belong to both ends
        {
            float most = float.MinValue;
            for (int k = i; k < i + 3; k++) most = MathF.Max(most, shape.Corners[shape.Triangles[k]].Uv.X);
            for (int k = i; k < i + 3; k++)
            {
                var corner = shape.Corners[shape.Triangles[k]];
                if (corner.Leaf == 0 || corner.Uv.X > most - round / 2) continue;
                shape.Triangles[k] = shape.Corners.Count;
                shape.Corners.Add(corner with { Uv = corner.Uv + new Vector2(round, 0) });
            }
        }
        return shape;

        static bool IsBare(in Corner c) => c.Leaf > 0 && c.Uv == default;
    }

    static int Step(float part, int most) => (int)(Math.Clamp(part, 0, 1) * most + 0.5f);
}
