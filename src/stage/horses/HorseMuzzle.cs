namespace Velmora.Stage;

/// <summary>Nostrils, the mouth and the jaw that chews.</summary>
sealed partial class HorseModel
{
    void MakeMuzzle()
    {
        MakeJaw();
        MakeNostrils();
        MakeMouth();
    }

    // A separate piece under the muzzle. Closed, its top is hidden; open, a pale lip shows around the red inside.
    void MakeJaw()
    {
        var (b, f) = (Breed, Breed.Face);
        float size = b.HeadSize, chin = MathF.Min(f.Chin, 1.15f), width = MathF.Min(0.078f * chin, 0.088f) * f.MuzzleWidth, top = snout.Y - 0.020f * f.MuzzleHeight;
        float tuck = (Detail.CellSize - Detail.Stable.CellSize) * 0.6f;  // a coarse grid shrinks the muzzle, so the jaw must shrink too
        var inside = Hex(0xB84A5E);
        var jaw = new SdfModel { Color = b.CoatColor, Blend = 0.05f, Gloss = 0.14f, Bone = Bone.Jaw };
        jaw.Ellipsoid(HeadPoint(0, snout.Y - 0.058f * f.MuzzleHeight + tuck, snout.Z - 0.054f - tuck * 0.5f),
            V(width - tuck, 0.047f * chin - tuck * 0.4f, 0.082f * chin - tuck) * size);
        jaw.Capsule(HeadPoint(0, snout.Y - 0.062f * f.MuzzleHeight, snout.Z - 0.07f),
            HeadPoint(0, snout.Y * 0.6f - 0.052f + tuck, 0.15f), (0.050f * (f.MuzzleWidth + 1) / 2 - tuck) * size, (0.070f - tuck * 1.4f) * size);
        PaintMuzzle(jaw);
        jaw.Paint((p, old) =>
        {
            var q = (p - BaseSkeleton.HeadPosition) / size;
            return Mix(old, inside, SmoothStep(top - 0.026f, top - 0.018f, q.Y) * SmoothStep(0.80f, 0.62f,
                MathF.Abs(q.X) / width) * SmoothStep(snout.Z + 0.026f, snout.Z + 0.010f, q.Z) * SmoothStep(snout.Z - 0.115f, snout.Z - 0.085f, q.Z));
        });
        // the root stays weighted to the head, so that the skin bends there and does not gape
        SmallParts.Merge(jaw.Build(Detail.CellSize * 0.62f, 0.8f, 0.05f).ForEach((ref Vertex vertex) =>
            vertex.Skin = SkinWeights.Between(Bone.Head, Bone.Jaw, SmoothStep(0.13f, 0.30f, (vertex.Position.Z - BaseSkeleton.HeadPosition.Z) / size))));
    }

    // Dark drops that lean inward.
    void MakeNostrils()
    {
        var (b, f) = (Breed, Breed.Face);
        var dark = Mix(b.PaleColor, Hex(0x4A2036), 0.66f);
        (SmallParts.Skin, SmallParts.Gloss) = (Bone.Head, 0.1f);
        for (int s = -1; s <= 1; s += 2)
        {
            var inward = Vector3.Normalize(V(-0.62f * s, -0.10f, -0.78f));
            var (at, n) = Body.RayCast(HeadPoint(0.056f * f.MuzzleWidth * s, snout.Y + 0.032f * f.MuzzleHeight, snout.Z + 0.05f) - inward * 0.25f, inward);
            Vector3 right = Vector3.Normalize(Vector3.Cross(n, Vector3.UnitY)), up = Vector3.Cross(right, n);
            float size = b.HeadSize * f.Nostril;
            SmallParts.Dome(at - n * 0.002f, (right * 0.0165f + up * 0.005f * s) * size, (up * 0.024f - right * 0.011f * s) * size, 0.004f,
                [(0.7f, dark * 0.8f, dark * 0.8f), (1, dark, Mix(dark, b.PaleColor, 0.35f))], Detail.IsNear ? 10 : 8);
        }
    }

    readonly Vector3[] mouthLine;

    /// <summary>Front of the mouth, where it bites.</summary>
    public Vector3 MouthPosition => mouthLine[mouthLine.Length / 2];

    // Line of the mouth from cheek to cheek, which sets the horse's expression.
    Vector3[] PlaceMouthLine()
    {
        var f = Breed.Face;
        var line = new Vector3[11];
        for (int i = 0; i < line.Length; i++)
        {
            float x = i / 5f - 1, end = MathF.Abs(x);
            var (sin, cos) = MathF.SinCos(x * 1.20f);
            var from =
                HeadPoint(0, snout.Y - 0.052f * f.MuzzleHeight + 0.007f * MathF.Cos(x * 8) * (1 - end)
                    + (0.055f * f.MouthCurve - 0.010f) * end * end * end, snout.Z - 0.055f);
            var outward = V(sin, -0.10f, cos);
            line[i] = Body.RayCast(from + outward * 0.4f, -outward).position;
        }
        return line;
    }

    // Two lines on top of each other, with red between them; the jaw pulls the lower one down.
    void MakeMouth()
    {
        var (color, inside) = (Mix(Breed.CoatColor, Hex(0x4A2036), 0.68f), Hex(0xA83C52));
        if (Detail.IsNear)
        {
            int first = SmallParts.Vertices.Count;
            var throat = HeadPoint(0, snout.Y - 0.03f, snout.Z - 0.10f);
            for (int i = 0; i <= 20; i++)
            {
                var at = CatmullRom(mouthLine, i / 20f);
                var outward = Vector3.Normalize(at - throat);
                for (int lower = 0; lower < 2; lower++)
                {
                    SmallParts.Skin = JawWeights(i / 20f * lower);
                    SmallParts.AddVertex(at + outward * 0.001f - Vector3.UnitY * 0.002f * lower, outward, inside * (1 - 0.25f * lower), 0.8f);
                }
                if (i > 0) SmallParts.AddQuad(first + 2 * i - 2, first + 2 * i, first + 2 * i + 1, first + 2 * i - 1);
            }
            Line(0.8f, JawWeights);
        }
        Line(1, _ => Bone.Head);

        static SkinWeights JawWeights(float t) => SkinWeights.Between(Bone.Head, Bone.Jaw, MathF.Sqrt(MathF.Max(0, 1 - MathF.Pow(t * 2 - 1, 2))));

        void Line(float width, Func<float, SkinWeights> weightsAt) =>
            SmallParts.Loft(mouthLine, t => 0.0064f * width * Breed.HeadSize * (1 - MathF.Pow(MathF.Abs(t * 2 - 1), 4) * 0.6f),
            _ => color, Detail.IsNear ? 16 : 12, 4, rootOcclusion: 1, weightsAt: weightsAt);
    }
}
