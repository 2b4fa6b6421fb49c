namespace Velmora.Stage;

/// <summary>Eyeball: a unit sphere stretched along three axes. Pupil and lids rotate over it, so the rig needs it too.
/// Right points away from the nose.</summary>
public readonly record struct EyeBall(Vector3 Center, Vector3 Right, Vector3 Up, Vector3 Forward)
{
    /// <summary>x: inner (-1) to outer corner (1); angle: up from the middle; height: 1 is on the eyeball, more is above it.</summary>
    public Vector3 PointAt(float x, float angle, float height)
    {
        float c = MathF.Sqrt(MathF.Max(0, 1 - x * x));
        return Center + (Right * x + (Up * MathF.Sin(angle) + Forward * MathF.Cos(angle)) * c) * height;
    }
}

/// <summary>Eyes: white, outline, pupil on its own bone, two highlights, lids that rotate over the same eyeball, lashes, an eyebrow. Nothing in the
/// game is looked at more.</summary>
sealed partial class HorseModel
{
    public readonly EyeBall[] Eyes = new EyeBall[2];

    void MakeEyes()
    {
        for (int i = 0; i < 2; i++)
        {
            MakeBall(Eyes[i], i);
            MakeLids(Eyes[i], i);
            MakeBrow(Eyes[i]);
        }
        SmallParts.Skin = Bone.Head;
    }

    // The eyeball is flattened and set into the head. It faces slightly further forward than the skin around it.
    EyeBall PlaceEye(int side)
    {
        var f = Breed.Face;
        float size = Breed.HeadSize * f.EyeSize;
        var outward = V(0.37f * side, 0.01f, 0.275f) * Breed.HeadSize;
        var (at, normal) = Body.RayCast(HeadPoint(0.03f * side, 0.092f, 0.170f) + outward, -outward);
        var forward = Vector3.Normalize(V(0.76f * side, 0.07f, 0.65f) + normal * 0.60f);
        Vector3 up = Vector3.Normalize(Vector3.UnitY - forward * forward.Y), right = Vector3.Cross(up, forward) * side;
        var (sin, cos) = MathF.SinCos(f.EyeSlant);
        (right, up) = (right * cos + up * sin, up * cos - right * sin);
        at -= forward * 0.024f * size * MathF.Max(1, f.EyeSize * Breed.HeadSize / 1.08f);  // large eyes sit deeper, or they look like goggles
        return new(at, right * 0.080f * size, up * 0.100f * size * f.EyeHeight, forward * 0.046f * size);
    }

    Vector3 OutlineColor => Mix(Breed.CoatColor, Hex(0x24101E), 0.86f);

    void MakeBall(EyeBall e, int i)
    {
        var b = Breed;
        int sides = Detail.EyeSides;
        float bulge = e.Forward.Length();
        Vector3 n = e.Forward / bulge, dark = Hex(0x1C1024), white = Mix(Vector3.One, b.CoatColor, 0.10f);
        Vector3 right = i == 1 ? -e.Right : e.Right;      // highlights lie on the same side of both eyes
        SmallParts.Skin = Bone.Head;
        SmallParts.Gloss = 0.5f;
        SmallParts.Dome(e.Center, right, e.Up, bulge, [(0.97f, white * 0.86f, white), (1, OutlineColor, OutlineColor)], sides);

        SmallParts.Skin = Bone.EyeL + i;
        SmallParts.Dome(e.Center - e.Right * 0.06f, right * 1.02f, e.Up * 1.02f, bulge * 1.05f,
            [(0.53f, dark, Mix(dark, b.IrisColor, 0.30f)), (0.85f, b.IrisColor * 0.56f, Mix(b.IrisColor, Vector3.One, 0.50f)),
                (0.89f, b.IrisColor * 0.34f, b.IrisColor * 0.5f)], sides);

        SmallParts.Skin = Bone.Head;
        (SmallParts.Glow, SmallParts.Gloss) = (1, 0);
        float side = i == 1 ? 0.22f : -0.22f, inward = right == e.Right ? -0.09f : 0.09f;
        AddHighlight(side + inward, 0.34f, 0.24f, 0.80f);
        AddHighlight(inward - side * 1.2f, -0.40f, 0.11f, 0.74f);
        (SmallParts.Glow, SmallParts.Gloss) = (0, 0.1f);

        // a disc tangent to the pupil, so that no edge cuts it and a closed lid covers it
        void AddHighlight(float x, float y, float size, float white)
        {
            const float height = 1.065f;
            float z = MathF.Sqrt(1 - x * x - y * y);
            Vector3 at = e.Center + (right * x + e.Up * y + n * bulge * z) * height;
            SmallParts.Dome(at, (right - n * (bulge * x / z)) * size, (e.Up - n * (bulge * y / z)) * size * 0.9f,
                0.001f, [(1, new(white), new(white))], Math.Max(10, sides * 2 / 3));
        }
    }

    // Lifts a point that the skin would cover to just above it.
    Vector3 KeepAboveSkin(Vector3 p)
    {
        float above = 0.006f * Breed.HeadSize, d = Body.Distance(p);
        return d < above ? p + Body.Normal(p) * (above - d) : p;
    }

    void MakeLids(EyeBall e, int i)
    {
        var (b, f) = (Breed, Breed.Face);
        // a deeper coat with a hint of the mane's color; a white mane has its color at the tips
        var shadow = Mix(b.CoatColor, MathF.Min(b.HairColor.X, MathF.Min(b.HairColor.Y, b.HairColor.Z)) > 0.9f ? b.HairTipColor : b.HairColor,
            0.14f) * V(0.91f, 0.87f, 0.91f);
        float Edge(float x) => 0.98f - 1.05f * f.LidDroop + f.Stern * x * 0.55f;
        SmallParts.Skin = Bone.LidL + i;
        AddLid(e, 2.9f, 1.13f, Detail.IsNear ? 5 : 4, Mix(shadow, OutlineColor, 0.25f), shadow, Edge);

        var arc = new Vector3[7];
        for (int k = 0; k < 7; k++)
        {
            float x = 0.99f - 1.96f * k / 6f;
            arc[k] = KeepAboveSkin(e.PointAt(x, Edge(x) - 0.03f, 1.16f));
        }
        float size = b.HeadSize * f.EyeSize, thick = f.Lashes > 1 ? 0.0135f : 0.0115f;
        SmallParts.Loft(arc, t => thick * size * MathF.Sin(MathF.PI * (0.14f + t * 0.78f)) * (1.5f - t), _ => OutlineColor,
            Detail.IsNear ? 8 : 6, 4, rootOcclusion: 1);
        Vector3 right = Vector3.Normalize(e.Right), up = Vector3.Normalize(e.Up), forward = Vector3.Normalize(e.Forward);
        for (int k = 0; k < f.Lashes; k++)
        {
            var root = arc[k];
            var tip = root + (right * (0.062f - k * 0.013f) + up * (0.020f + k * 0.021f) + forward * 0.022f) * b.HeadSize * (f.Lashes > 1 ? 1 : 0.6f);
            SmallParts.Loft([root, (root + tip) / 2 - up * 0.008f, tip], t => 0.0095f * b.HeadSize * (1 - t), _ => OutlineColor,
                Detail.IsNear ? 3 : 2, 3, rootOcclusion: 1);
        }
        SmallParts.Skin = Bone.Head;
        AddLid(e, -1.75f, 1.12f, 3, Mix(b.CoatColor, OutlineColor, 0.22f), b.CoatColor, x => -1.12f + 0.75f * f.Cheer * (1 - x * x * 0.6f));
    }

    // Adds a lid: part of a shell over the eyeball, from the lid's edge up or down to where the skin takes over.
    void AddLid(EyeBall e, float to, float height, int rows, Vector3 rim, Vector3 color, Func<float, float> edge)
    {
        int columns = Detail.IsNear ? 12 : 8, first = SmallParts.Vertices.Count;
        var cheek = Vector3.Normalize(e.Forward) * 1.6f;    // shades the lower lid like the cheek
        for (int i = 0; i <= columns; i++)
            for (int k = 0; k <= rows; k++)
            {
                float x = -0.985f + 1.97f * i / columns, row = (to - edge(x)) / rows;
                // a lid is flat between two rows and must still cover the highlights
                var at = e.PointAt(x, edge(x) + row * k, k == 0 ? height : height / MathF.Cos(row / 2));
                SmallParts.AddVertex(at, Vector3.Normalize(Vector3.Normalize(at - e.Center) + (to < 0 ? cheek : default)), k == 0 ? rim : color, 0.95f);
            }
        bool isFlipped = Vector3.Dot(Vector3.Cross(e.Up, e.Right), e.Forward) > 0 == to > 0;
        for (int i = 0; i < columns; i++)
            for (int k = 0; k < rows; k++)
            {
                int a = first + i * (rows + 1) + k, right = a + rows + 1;
                if (isFlipped) SmallParts.AddQuad(a, a + 1, right + 1, right);
                else SmallParts.AddQuad(a, right, right + 1, a + 1);
            }
    }

    void MakeBrow(EyeBall e)
    {
        var f = Breed.Face;
        if (f.Brow <= 0) return;
        var forward = Vector3.Normalize(e.Forward);
        var stroke = new Vector3[5];
        for (int i = 0; i < 5; i++)
        {
            float x = -0.85f + 1.75f * i / 4f, y = 1.52f + 0.16f * (1 - x * x) + f.Stern * x * 0.30f - f.LidDroop * 0.14f;
            var from = e.Center + e.Right * x + e.Up * y + forward * 0.2f;
            var (at, n) = Body.RayCast(from, HeadPoint(0, 0.10f, 0.04f) - from);
            stroke[i] = at + n * 0.005f;
        }
        SmallParts.Loft(stroke, t => 0.0125f * Breed.HeadSize * f.Brow * MathF.Sin(MathF.PI * (0.18f + 0.80f * t)) * (1.4f - t * 0.7f),
            _ => Mix(Breed.HairColor, OutlineColor, 0.45f),
            Detail.IsNear ? 6 : 4, 4, 0.7f, rootOcclusion: 1);
    }
}
