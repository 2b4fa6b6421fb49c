using static Velmora.Stage.TrackParts;

namespace Velmora.Stage;

/// <summary>The portal to the next biome, and the markers of the segments.</summary>
sealed partial class PickupTemplates
{
    const float ArchHeight = 8;                          // a flying horse fits through, too

    // Three entwined strands over the road, one of them golden, covered in blossoms.
    static MeshBuilder Arch()
    {
        var mesh = new MeshBuilder { Gloss = 0.06f };
        Vector3 wood = Hex(0x9A6A52), gold = Hex(0xFFE08A);
        var path = new Vector3[13];
        for (int strand = 0; strand < 3; strand++)
        {
            for (int i = 0; i < path.Length; i++)
            {
                float t = i / 12f, angle = Mix(-0.12f, MathF.PI + 0.12f, t), wave = MathF.Sin(t * 19 + strand * 2.1f);
                path[i] = V(-MathF.Cos(angle) * (4.35f + 0.16f * wave), -0.2f + MathF.Max(-0.4f, MathF.Sin(angle)) * (ArchHeight + 0.16f * wave),
                    0.16f * MathF.Cos(t * 19 + strand * 2.1f));
            }
            mesh.Loft(path, t => (0.20f - 0.03f * strand) * (1.35f - 0.5f * MathF.Sin(t * MathF.PI)),
                t => strand == 2 ? gold * (0.85f + 0.2f * MathF.Sin(t * 30)) : wood * (0.85f + 0.3f * MathF.Sin(t * MathF.PI)), 22, 5);
        }
        int[] colors = [0xFFA8CC, 0xFF7AB0, 0xFFE4F0, 0xC8A0F8, 0xFFD25A, 0x8ADCF0];
        const int blossoms = 34;
        for (int i = 0; i < blossoms; i++)
        {
            float t = (i + 0.5f) / blossoms, angle = Mix(0.02f, MathF.PI - 0.02f, t), r = (Hash(i * 3) - 0.5f) * 0.75f;
            float inFront = 0.24f + 0.17f * (i % 3);     // at the same depth, they would intersect
            var at = V(-MathF.Cos(angle) * (4.35f + r), -0.2f + MathF.Sin(angle) * (ArchHeight + r), -inFront);
            mesh.Blossom(at, 0.32f + 0.30f * Hash(i * 7), colors[i % 6], 0xFFF0A0, 5 + i % 2, 0.3f, V((Hash(i) - 0.5f) * 0.3f, (Hash(i + 1) - 0.5f) * 0.3f, -1));
            if (i % 2 == 0)
                mesh.Leaf([at, at + V(0.25f * MathF.Cos(i), 0.25f * MathF.Sin(i), 0.05f), at + V(0.55f * MathF.Cos(i), 0.55f * MathF.Sin(i), 0.02f)],
                    V(-MathF.Sin(i), MathF.Cos(i), 0.2f), u => 0.13f * MathF.Sin(0.4f + u * 2.5f), u => Mix(Hex(0x4E9A4A), Hex(0xB4E06A), u), 2, 0.2f);
        }
        return mesh;
    }

    static Mesh Veil()
    {
        const int sides = 24;
        var shape = new MeshBuilder();
        shape.Uv = new(0, -0.1f);
        int center = shape.AddVertex(V(0, 0.37f * ArchHeight, 0), -Vector3.UnitZ, Vector3.One), first = shape.Vertices.Count;
        for (int k = 0; k <= sides; k++)
        {
            var (sin, cos) = MathF.SinCos(Mix(0, MathF.PI, k / (float)sides));
            shape.Uv = new(cos, sin);
            shape.AddVertex(V(cos * 4.3f, -0.05f + sin * (ArchHeight - 0.05f), 0), -Vector3.UnitZ, Vector3.One);
        }
        shape.Uv = new(-1, -0.2f);
        for (int k = 0; k < sides; k++) shape.AddTriangle(center, first + k, first + k + 1);
        shape.AddTriangle(center, first + sides, first);
        var mesh = shape.ToMesh();
        mesh.Name = "PortalVeil";
        return mesh;
    }

    static Node Portal()
    {
        var it = CreateItem<Velmora.Portal>(PortalGenerator.PORTAL_OBJECT_NAME);
        // triggers once the whole horse is through, and the light fills the screen
        it.m_PathItemCollision = AddCollider(it.m_Item, new(0, 5, 3.2f), new(9, 10, 1), it);
        AddMesh(it.m_Item, "Arch", "Shapes/Track/Portal", ObstacleMaterial);
        AddMesh(it.m_Item, "Veil", "Shapes/Track/PortalVeil", "Materials/Track/Veil").Node.LocalPosition = new(0, 0, 0.1f);
        var dust = new Node("Dust", it.m_Item) { LocalPosition = new(0, 3.8f, -0.4f) }.Add<Particles>();
        dust.EmissionShape = Particles.Shape.Box;
        dust.BoxSize = new(8, 7, 0.5f);
        dust.StartSpeed = 0.3f;
        dust.EmissionRate = 14;
        dust.Lifetime = ParticleValue.Between(1, 2);
        dust.MaxParticles = 30;
        dust.StartSize = ParticleValue.Between(0.1f, 0.28f);
        dust.Gravity = -0.05f;
        dust.Tint(0xFFD27A, 0xFFFFF0);
        dust.Fade(0.3f, 0.3f);
        dust.SharedMaterial = Resources.LoadRequired<Material>("Materials/Track/Sparks");
        return it.Node;
    }

    static Node Title()
    {
        var it = CreateItem<SegmentTitle>(SegmentTitleItemGenerator.SEGMENT_TITLE_PATH);
        it.m_PathItemCollision = AddCollider(it.m_Item, new(0, 6, 0), new(9, 12, 0.5f), it);
        it.m_Title = new Node("Title", it.m_Item) { LocalPosition = new(0, 4, 0), Active = false }.Add<WorldText>();
        it.m_Title.FontSize = 10;
        it.m_Title.Scale = 0.8f;
        it.m_Title.Alignment = Alignment.Center;
        return it.Node;
    }
}
