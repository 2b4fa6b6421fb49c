namespace Velmora.Stage;

/// <summary>Ears, hooves with their long hair, and the mark on the brow.</summary>
sealed partial class HorseModel
{
    void MakeEars()
    {
        var (b, f) = (Breed, Breed.Face);
        int rows = Detail.IsNear ? 8 : 6, sides = Detail.IsNear ? 10 : 8;
        var inner = Mix(b.PaleColor, Hex(0xF09AA6), 0.45f);
        for (int i = 0; i < 2; i++)
        {
            float s = i * 2 - 1, splay = f.EarSplay, length = f.EarLength;
            Vector3 EarPoint(float x, float y, float z) =>
                HeadPoint((0.10f + x * length + splay * y * 0.75f) * s, 0.20f + y * length * (1 - 0.38f * splay), z * length);
            Vector3[] path =
            [
                EarPoint(0, 0, 0), EarPoint(0.025f, 0.11f, 0), EarPoint(0.05f, 0.22f, 0.02f),
                EarPoint(0.050f - f.EarTipCurl * 0.06f, 0.33f - 0.05f * MathF.Abs(f.EarTipCurl), 0.05f + 0.05f * f.EarTipCurl),
            ];
            (SmallParts.Skin, SmallParts.Gloss) = (Bone.EarL + i, 0.15f);
            int first = SmallParts.Vertices.Count;
            SmallParts.Loft(path, t => 0.080f * b.HeadSize * f.EarWidth * MathF.Pow(1 - t, 0.8f) * (0.62f + 1.25f * t),
                t => Mix(b.CoatColor, Mix(b.CoatColor, b.HairColor, 0.4f), SmoothStep(0.75f, 1, t)),
                rows, sides, 0.40f, V(1, -splay * 1.2f * s, -0.45f * s), rootOcclusion: 0.8f);

            // pink inside
            var opening = Vector3.Normalize(V(0.45f * s, 0.05f, 1));
            int index = 0;
            SmallParts.ForEach((ref Vertex vertex) =>
            {
                float t = index++ / sides / (float)rows;
                vertex.Color = Mix(vertex.Color, inner,
                    SmoothStep(0.30f, 0.62f, Vector3.Dot(vertex.Normal, opening)) * SmoothStep(0, 0.15f, t) * SmoothStep(0.97f, 0.80f, t));
                vertex.Occlusion = 0.75f + 0.25f * t;
            }, first);
        }
    }

    // Short flared cups, and feathers (long soft hair) that fall over them.
    void MakeHooves()
    {
        var b = Breed;
        var light = Mix(b.HoofColor, Vector3.One, 0.22f);
        float girth = b.Bulk * b.Stature.LegGirth;
        Vector3 gold = Hex(0xF2B84A), sole = Mix(b.HoofColor, b.PaleColor, 0.45f);  // the soles show in the gallop
        for (int i = 0; i < 4; i++)
        {
            int bone = Bone.ForeL + i * 3 + 2;
            var rest = BaseSkeleton.RestPose[bone].position;
            float x = rest.X, z = rest.Z + 0.035f;
            (SmallParts.Skin, SmallParts.Gloss) = (bone, 0.5f);
            int first = SmallParts.Vertices.Count;
            SmallParts.Lathe(V(x, 0, z),
                [(0, 0.004f, sole), (0.068f * girth, 0.004f, sole), (0.072f * girth, 0.002f, gold), (0.118f * girth, 0.002f, gold),
                    (0.122f * girth, 0.016f, b.HoofColor), (0.088f * girth, 0.112f, light)],
                Detail.IsNear ? 12 : 9);
            SmallParts.ForEach((ref Vertex vertex) =>  // a horseshoe is open at the heel; closed, it would look like a wheel
            {
                if (vertex.Color == gold && vertex.Position.Z - z < -0.75f * Vector2.Distance(new(vertex.Position.X, vertex.Position.Z), new(x, z)))
                    vertex.Color = sole;
            }, first);
            if (b.Feather > 0) MakeFeathers(V(x, 0, z), girth, b.Feather);
        }
        SmallParts.Gloss = 0.1f;
    }

    // Bell of long hair over the hoof, with a jagged hem that is longest at the back.
    void MakeFeathers(Vector3 at, float girth, float length)
    {
        var b = Breed;
        int points = Detail.IsNear ? 9 : 7, sides = points * 2, first = SmallParts.Vertices.Count;
        Vector3 tip = Mix(b.PaleColor, b.HairColor, 0.22f), fold = Mix(b.PaleColor, b.CoatColor, 0.30f) * 0.92f;
        float width = 0.100f + 0.034f * MathF.Min(length, 1.2f);
        SmallParts.Gloss = 0.12f;
        for (int row = 0; row < 4; row++)
            for (int k = 0; k < sides; k++)
            {
                bool isTip = (k & 1) == 0;
                float angle = (k + 0.25f * Hash(k * 3 + 1)) * MathF.Tau / sides, f = length * (0.85f + 0.35f * Hash(k * 5 + 2) - 0.20f * MathF.Cos(angle));
                var (sin, cos) = MathF.SinCos(angle);
                var (r, y) = row switch
                {
                    0 => (0.066f, 0.235f + 0.05f * length),
                    1 => (0.084f, 0.170f + 0.02f * length),
                    2 => (Mix(0.09f, width, 0.75f) + (isTip ? 0.006f : -0.006f), 0.110f - 0.012f * f),
                    _ => isTip ? (width + 0.010f, 0.060f - 0.030f * f) : (width - 0.012f, 0.095f - 0.020f * f),
                };
                var color = row < 2 ? b.PaleColor : row == 2 ? (isTip ? b.PaleColor : fold) : isTip ? tip : fold;
                SmallParts.AddVertex(at + V(sin * r * girth, MathF.Max(y, 0.012f), cos * r * girth - 0.012f),
                    Vector3.Normalize(V(sin, 0.35f - 0.15f * row, cos)), color, row == 3 && !isTip ? 0.8f : 1);
            }
        for (int row = 0; row < 3; row++)
            for (int k = 0; k < sides; k++)
            {
                int a = first + row * sides + k, c = first + row * sides + (k + 1) % sides;
                SmallParts.AddQuad(a, c, c + sides, a + sides);
            }
    }

    // The guardian's mark: four glowing petals on the brow.
    void MakeMark()
    {
        var from = HeadPoint(0, 0.22f, 0.60f);
        var (at, n) = Body.RayCast(from, HeadPoint(0, 0.10f, 0.20f) - from);
        var up = Vector3.Normalize(Vector3.Cross(n, Vector3.UnitX));
        if (up.Y < 0) up = -up;
        (SmallParts.Skin, SmallParts.Glow, SmallParts.Gloss) = (Bone.Head, 0.85f, 0);
        Petal(up, 0.075f);
        Petal(-up, 0.055f);
        Petal(Vector3.UnitX, 0.036f);
        Petal(-Vector3.UnitX, 0.036f);
        (SmallParts.Glow, SmallParts.Gloss) = (0, 0.1f);

        // Keeps each petal on the curve of the brow, or it would show through the armor.
        Vector3 BrowPoint(Vector3 direction, float lift) => Body.RayCast(at + direction * Breed.HeadSize + n * 0.1f, -n).position + n * lift;
        void Petal(Vector3 direction, float length) =>
            SmallParts.Leaf([at + n * 0.006f, BrowPoint(direction * length * 0.5f, 0.010f), BrowPoint(direction * length, 0.002f)], Vector3.Cross(n, direction),
                t => 0.017f * Breed.HeadSize * MathF.Sin(MathF.PI * (0.1f + t * 0.88f)), t => Mix(Breed.MarkColor, Vector3.One, 0.45f * (1 - t)), 3,
                0, isDoubleSided: false);
    }
}
