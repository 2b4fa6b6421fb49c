namespace Velmora.Stage;

/// <summary>Crests that show the armor's kind, between the ears, behind the saddle cloth and at the heels: on the road the horse is seen from
/// behind, where hair covers most of its armor.</summary>
sealed partial class HorseModel
{
    void Crests(MeshBuilder mesh, int part, eArmourId.eEnhancement kind)
    {
        switch (part)
        {
            case 0:
                var top = HeadPoint(0, Breed.ArmourCrest.X, Breed.ArmourCrest.Y);
                (mesh.Skin, mesh.Uv) = (Bone.Head, ArmourTextures.GoldUv);
                mesh.Loft([Body.RayCast(top, -Vector3.UnitY).position, top], _ => 0.014f, _ => Vector3.One, 1, 5);  // a stem, or the crest would float
                Crest(mesh, kind, top, V(0, 0.35f, -1), 0.125f);
                break;
            case 1:
                PlaceCrest(V(0, 2, -0.47f), -Vector3.UnitY, V(0, 0.13f, 0), V(0, 0.5f, -1), 0.165f);
                break;
            default:
                for (int s = -1; s <= 1; s += 2)                    // outside, where the tail does not hide it
                    PlaceCrest(V(s * 0.7f, 0.47f, -0.55f), V(-s, 0, 0), V(s * 0.045f, -0.01f, -0.03f), V(s * 0.3f, 0.25f, -1), 0.135f);
                break;
        }

        void PlaceCrest(Vector3 origin, Vector3 direction, Vector3 offset, Vector3 forward, float radius)
        {
            var (at, _) = Body.RayCast(origin, direction);
            mesh.Skin = Body.Sample(at).skin;
            Crest(mesh, kind, at + offset, forward, radius);
        }
    }

    // Padded on both sides, with a golden rim and a gem in its middle.
    static void Crest(MeshBuilder mesh, eArmourId.eEnhancement kind, Vector3 at, Vector3 forward, float radius)
    {
        forward = Vector3.Normalize(forward);
        Vector3 side = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, forward)), up = Vector3.Cross(forward, side);
        int count = kind == eArmourId.eEnhancement.POWERUP ? 10 : 20;
        mesh.Glow = 0.35f;
        for (int sign = -1; sign <= 1; sign += 2)
        {
            int first = mesh.Vertices.Count;
            foreach (var (reach, height, uv) in ((float, float, Vector2)[])
                [(1, 0, ArmourTextures.GoldUv), (0.76f, 0.16f, ArmourTextures.GoldUv), (0.76f, 0.16f, ArmourTextures.EnamelUv),
                    (0.28f, 0.27f, ArmourTextures.EnamelUv),
                 (0.28f, 0.27f, ArmourTextures.GemUv), (0.02f, 0.34f, ArmourTextures.GemUv)])
                for (int i = 0; i < count; i++)
                {
                    var (x, y) = Outline(kind, i, count);
                    var direction = side * x + up * y;
                    mesh.Uv = uv;
                    mesh.AddVertex(at + (direction * reach + forward * sign * height) * radius,
                        Vector3.Normalize(forward * sign + direction * reach * 0.5f), Vector3.One);
                }
            for (int ring = 0; ring < 5; ring += 2)
                for (int i = 0; i < count; i++)
                {
                    int a = first + ring * count + i, b = first + ring * count + (i + 1) % count;
                    mesh.AddQuad(a, b, b + count, a + count);
                }
        }
        mesh.Glow = 0;
    }

    static (float x, float y) Outline(eArmourId.eEnhancement kind, int i, int count)
    {
        float angle = i * MathF.Tau / count;
        var (sin, cos) = MathF.SinCos(angle);
        switch (kind)
        {
            case eArmourId.eEnhancement.PETAL:
                float petal = 0.55f + 0.5f * MathF.Abs(MathF.Cos(angle * 2.5f));
                return (sin * petal, cos * petal);
            case eArmourId.eEnhancement.POWERUP:
                float ray = i % 2 == 0 ? 1.1f : 0.5f;
                return (sin * ray, cos * ray);
            case eArmourId.eEnhancement.HEART:
                return (0.98f * sin * sin * sin, 0.80f * cos - 0.31f * MathF.Cos(2 * angle) - 0.12f * MathF.Cos(3 * angle) - 0.06f * MathF.Cos(4 * angle));
            default:
                return (sin * MathF.Pow(MathF.Sin(angle / 2), 1.3f) * 0.95f + 0.12f * MathF.Max(0, cos), cos * 1.15f);
        }
    }
}
