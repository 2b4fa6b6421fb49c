namespace Velmora.Stage;

/// <summary>Armor and wings. Built on the common body, so one design fits all ten horses.</summary>
sealed partial class HorseModel
{
    // Drapes a grid of vertices over the skin. rows: (v, height above the skin, shade). ray: origin and direction for each (u, v).
    void Drape(MeshBuilder mesh, int columns, (float v, float lift, float shade)[] rows, Func<float, float, (Vector3 origin, Vector3 direction)> ray)
    {
        int first = mesh.Vertices.Count;
        foreach (var (v, lift, shade) in rows)
            for (int i = 0; i <= columns; i++)
            {
                float u = i / (float)columns;
                var (origin, direction) = ray(u, v);
                var (at, n) = Body.RayCast(origin, direction);
                mesh.Skin = Body.Sample(at).skin;
                mesh.Uv = ArmourTextures.ToTextureUv(u, MathF.Abs(v));
                mesh.AddVertex(at + n * lift, n, new(shade));
            }
        for (int r = 0; r + 1 < rows.Length; r++)
            for (int i = 0; i < columns; i++)
            {
                int a = first + r * (columns + 1) + i, b = a + columns + 1;
                mesh.AddQuad(a, a + 1, b + 1, b);
            }
    }

    // Cross-section of padded enamel: a flat middle, a raised golden hem, an edge that meets the skin.
    static (float v, float lift, float shade)[] PlateProfile(float thick) =>
        [(0, thick * 1.2f, 1), (0.5f, thick * 1.25f, 1), (0.84f, thick * 1.1f, 0.92f), (0.85f, thick * 1.45f, 1), (0.95f, thick * 1.4f, 1), (1, 0, 0.7f)];

    /// <summary>part: 0 head, 1 body, 2 legs. The kind sets the shape of the edge, the jewels and the crest.</summary>
    public MeshBuilder MakeArmour(int part, eArmourId.eEnhancement kind, bool hasCrest = true)
    {
        var armour = new MeshBuilder { Gloss = 0.6f };
        switch (part)
        {
            case 0: HeadPiece(armour, kind); break;
            case 1: BodyPiece(armour, kind); break;
            default: LegPieces(armour, kind); break;
        }
        if (hasCrest) Crests(armour, part, kind);
        return Deform(armour);
    }

    int Columns(int near) => Detail.IsNear ? near : near / 2;

    static float EdgeScale(eArmourId.eEnhancement kind, float u, float v) => 1 + SmoothStep(0.6f, 0.9f, v) * kind switch
    {
        eArmourId.eEnhancement.PETAL => 0.07f * MathF.Abs(MathF.Sin(u * MathF.PI * 8)),
        eArmourId.eEnhancement.POWERUP => 0.05f * MathF.Cos(u * MathF.Tau * 5),
        eArmourId.eEnhancement.HEART => 0.04f * MathF.Sin(u * MathF.PI * 6),
        _ => 0.09f * MathF.Pow(MathF.Abs(MathF.Cos(u * MathF.PI * 5)), 3),
    };

    void HeadPiece(MeshBuilder mesh, eArmourId.eEnhancement kind)
    {
        Vector3 up = V(0, 0.62f, -0.78f), outward = V(0, 0.78f, 0.62f), center = HeadPoint(0, 0.13f, 0.28f);
        Drape(mesh, Columns(20), PlateProfile(0.014f), (u, v) =>
        {
            var (sin, cos) = MathF.SinCos(u * MathF.Tau);
            float r = v * EdgeScale(kind, u, v) * (1 - 0.22f * MathF.Max(0, -cos));
            return (center + (V(sin * 0.066f, 0, 0) + up * cos * 0.150f) * r * Breed.HeadSize + outward * 0.4f, -outward);
        });
        Jewel(mesh, kind, HeadPoint(0, 0.50f, 0.50f), -outward, 0.030f, 0.014f);
    }

    // Breastplate and saddle cloth.
    void BodyPiece(MeshBuilder mesh, eArmourId.eEnhancement kind)
    {
        const float thick = 0.022f;
        Drape(mesh, Columns(36), PlateProfile(thick), (u, v) =>
        {
            var (sin, cos) = MathF.SinCos(u * MathF.Tau);
            float r = v * EdgeScale(kind, u, v), x = sin * r * 0.95f, y = cos * r * (cos > 0 ? 0.15f : 0.21f) + 0.05f * x * x;
            return (V(MathF.Sin(x) * 1.2f, 1.17f + y, 0.34f + MathF.Cos(x) * 1.2f), V(-MathF.Sin(x), 0, -MathF.Cos(x)));
        });
        Drape(mesh, Columns(40), PlateProfile(thick), (u, v) =>
        {
            var (sin, cos) = MathF.SinCos(u * MathF.Tau);
            float r = v * EdgeScale(kind, u, v), x = sin * r * 1.25f;
            return (V(MathF.Sin(x) * 1.2f, 1.2f + MathF.Cos(x) * 1.2f, -0.22f + cos * r * 0.27f), V(-MathF.Sin(x), -MathF.Cos(x), 0));
        });
        Jewel(mesh, kind, V(0, 1.15f, 1.6f), V(0, 0, -1), 0.062f, thick);
        for (int s = -1; s <= 1; s += 2)
        {
            Jewel(mesh, kind, V(s * 1.2f, 1.42f, -0.22f), V(-s, -0.15f, 0), 0.055f, thick);
            Jewel(mesh, kind, V(s * 0.9f, 1.20f, 1.1f), V(-s * 0.75f, 0, -0.65f), 0.034f, thick);
        }
    }

    void LegPieces(MeshBuilder mesh, eArmourId.eEnhancement kind)
    {
        const float thick = 0.022f;
        foreach (int bone in new[] { Bone.ForeL, Bone.ForeR, Bone.HindL, Bone.HindR })
        {
            var at = BaseSkeleton.RestPose[bone + 1].position * 0.60f + BaseSkeleton.RestPose[bone + 2].position * 0.40f;
            Drape(mesh, Columns(14), [(-1, 0, 0.75f), (-0.92f, thick * 1.4f, 1), (-0.84f, thick * 1.3f, 1),
                (0, thick * 1.2f, 1), (0.84f, thick * 1.3f, 1), (0.92f, thick * 1.4f, 1), (1, 0, 0.75f)], (u, v) =>
            {
                var (sin, cos) = MathF.SinCos(u * MathF.Tau);
                return (at + V(sin * 0.15f, v * 0.095f + 0.02f * MathF.Max(0, cos) * v, cos * 0.15f), V(-sin, 0, -cos));
            });
            if (bone < Bone.HindL) Jewel(mesh, kind, at + V(0, 0, 0.3f), V(0, 0, -1), 0.026f, thick);
        }
    }

    // A gem in a golden setting, or a blossom for PETAL.
    void Jewel(MeshBuilder mesh, eArmourId.eEnhancement kind, Vector3 origin, Vector3 direction, float radius, float thick)
    {
        var (at, n) = Body.RayCast(origin, direction);
        mesh.Skin = Body.Sample(at).skin;
        at += n * thick * 1.3f;
        var up = Vector3.Normalize(Vector3.UnitY - n * n.Y);
        var side = Vector3.Cross(n, up);
        mesh.Uv = ArmourTextures.GemUv;
        if (kind == eArmourId.eEnhancement.PETAL)
        {
            mesh.FlatBlossom(at, n, radius * 2.2f, 5, Detail.IsNear ? 9 : 5, new(0.86f), new(0.86f), Vector3.One, V(1, 0.83f, 0.35f), 7);
            return;
        }
        mesh.Uv = ArmourTextures.GoldUv;
        mesh.Dome(at, side * radius * 1.3f, up * radius * 1.3f, radius * 0.3f, [(1, Vector3.One, new(0.8f))], Columns(16));
        mesh.Uv = ArmourTextures.GemUv;
        mesh.Glow = 0.5f;
        mesh.Dome(at + n * radius * 0.2f, side * radius, up * radius, radius * 0.5f, [(1, Vector3.One, new(0.9f))], Columns(16));
        mesh.Glow = 0;
    }

    /// <summary>Three layers of feathers on three joints per side: down at the shoulder, broad feathers, long petal-shaped quills.</summary>
    public MeshBuilder MakeWings()
    {
        var b = Breed;
        var wings = new MeshBuilder { Gloss = 0.25f, Glow = 0.34f };
        Vector3 white = Vector3.One, tip = Mix(white, b.HairTipColor, 0.50f), deep = Mix(tip, b.HairColor, 0.50f);  // from white to the mane's color
        for (int s = -1; s <= 1; s += 2)
        {
            int joint = s < 0 ? Bone.WingL : Bone.WingR;
            Vector3[] arm = [V(s * 0.10f, 1.38f, 0.24f), V(s * 0.36f, 1.58f, 0.27f), V(s * 0.68f, 1.72f, 0.20f), V(s * 1.06f, 1.80f, 0.08f)];
            SkinWeights WeightsAt(float t)
            {
                float f = MathF.Min(t * 2.2f, 2);
                return SkinWeights.Between(joint + (int)f, Math.Min(joint + (int)f + 1, joint + 2), f - (int)f);
            }
            Layer(11, 1.28f, 0.135f, 0, 0);
            Layer(9, 0.78f, 0.125f, 0.030f, 0.45f);
            Layer(7, 0.44f, 0.105f, 0.055f, 0.8f);
            wings.Loft(arm, t => 0.075f * (1.08f - t), t => Mix(Mix(b.CoatColor, white, SmoothStep(0, 0.25f, t)), white, 0.5f), 8, 6, 0.8f,
                weightsAt: WeightsAt, rootOcclusion: 0.9f);

            void Layer(int count, float length, float width, float lift, float bright)
            {
                for (int i = 0; i < count; i++)
                {
                    float t = (i + 0.4f) / count, angle = Mix(0.15f, 1.22f, t * t * 0.35f + t * 0.65f);
                    float l = length * (0.62f + 0.50f * MathF.Sin(MathF.PI * (0.12f + t * 0.60f))) * (1 + 0.05f * MathF.Sin(i * 2.3f));
                    var root = CatmullRom(arm, t) + V(0, lift - 0.02f, -0.02f);
                    var direction = Vector3.Normalize(V(s * MathF.Sin(angle), 0.04f + 0.34f * t, -MathF.Cos(angle)));
                    wings.Skin = WeightsAt(t);
                    wings.Leaf([root, root + direction * l * 0.35f + V(0, 0.055f, 0),
                        root + direction * l * 0.75f + V(0, 0.035f, 0), root + direction * l + V(0, -0.05f - 0.05f * (1 - t), 0)],
                        Vector3.Cross(direction, V(-s * 0.25f, 1, 0)), u => width * MathF.Pow(MathF.Sin(MathF.PI * (0.09f + u * 0.90f)), 0.75f) * (0.8f + 0.35f * u),
                        u => Mix(Mix(white, tip, SmoothStep(0.05f, 0.55f, u) * (1 - bright * 0.5f)),
                            deep, SmoothStep(0.40f, 0.95f, u) * (0.85f - bright * 0.6f)) * (1 - 0.07f * (i & 1)),
                        Detail.IsNear ? 5 : 4, 0.16f, isDoubleSided: false);
                }
            }
        }
        return Deform(wings);
    }
}
