using static Velmora.Stage.TrackParts;

namespace Velmora.Stage;

/// <summary>Pickups on the road, which float, turn and glow. Also the portal to the next biome, and the markers of the segments.</summary>
sealed partial class PickupTemplates : StageModule
{
    const string Items = PathItemGenerator.DEFAULT_LOADING_PATH;
    const float CenterHeight = 0.5f;                  // of a pickup, above its position
    static readonly Vector3 hitBoxSize = new(1.2f, 1.8f, 1.2f);   // tall: heads and hooves collect, too, and even a pony collects a whole arc in one jump

    public override void Register(AssetRegistry registry)
    {
        registry.AddMesh("Shapes/Track/Ember", () => Ember().ToNamedMesh("Ember"));
        registry.AddTemplate(Items + EmberGenerator.EMBER_PATH, () => Ember(EmberGenerator.EMBER_PATH, SegmentLaneCell.eType.EMBER, 0.36f, 2));
        registry.AddTemplate(Items + EmberGenerator.LARGE_EMBER_PATH, () => Ember(EmberGenerator.LARGE_EMBER_PATH, SegmentLaneCell.eType.EMBER_LARGE, 0.52f, 3));

        registry.AddMesh("Shapes/Track/Petal", () => Flower(0xF0307E, 0xFF94C8, 0xFFD23C, 1).ToNamedMesh("Petal"));
        registry.AddMesh("Shapes/Track/PetalRich", () => Flower(0xF0307E, 0xFF8CC2, 0xFFC83C, 2).ToNamedMesh("PetalRich"));
        registry.AddTemplate(Items + "PETAL_INDIVIDUAL", () => Petals("PETAL_INDIVIDUAL", SegmentLaneCell.eType.PETAL_INDIVIDUAL, 1, 0.44f, "Petal", 0xFF7ABC));
        registry.AddTemplate(Items + "PETAL_GROUP", () => Petals("PETAL_GROUP", SegmentLaneCell.eType.PETAL_GROUP, 5, 0.36f, "Petal", 0xFF7ABC));
        registry.AddTemplate(Items + "PETAL_SUPER", () => Petals("PETAL_SUPER", SegmentLaneCell.eType.PETAL_SUPER, 1, 0.78f, "PetalRich", 0xFFBE4A));

        registry.AddMesh("Shapes/Track/Heart", () => HeartMesh().ToNamedMesh("Heart"));
        registry.AddTemplate(Items + HeartGenerator.HEART_PATH, Heart);
        registry.AddMesh("Shapes/Track/Coin", () => CoinMesh().ToNamedMesh("Coin"));
        registry.AddTemplate(Items + PowerupItemGenerator.POWERUP_ITEM_PATH, Coin);
        foreach (var horse in Herd.All)
            registry.AddTexture(string.Format(PowerupItemGenerator.POWER_UP_TEXTURE_PATH, horse.Asset), 256, 256, canvas => PaintCoin(canvas, horse.Power));

        registry.AddMesh("Shapes/Track/Portal", () => Arch().ToTrackMesh("Portal"));
        registry.AddMesh("Shapes/Track/PortalVeil", Veil);
        registry.AddTemplate(Items + PortalGenerator.PORTAL_OBJECT_NAME, Portal);
        registry.AddTemplate(Items + SegmentTitleItemGenerator.SEGMENT_TITLE_PATH, Title);
    }

    static T CreateItem<T>(string name) where T : PathItem, new()
    {
        var it = new Node(name).Add<T>();
        it.m_Item = new Node("Item", it.Node);
        return it;
    }

    // A drop of fire with a white core, flat toward the camera.
    static MeshBuilder Ember()
    {
        const int sides = 22;
        var mesh = new MeshBuilder { Gloss = 0 };
        Vector3 white = Hex(0xFFFFF4), yellow = Hex(0xFFE06A), orange = Hex(0xFF9A2A), deep = Hex(0xB02C08);          // a dark rim, visible on sand
        int center = mesh.AddVertex(V(0, -0.12f, 0.42f), Vector3.UnitZ, white);
        (float r, Vector3 vertexColor, float z)[] rings = [(0.34f, white, 0.40f), (0.55f, yellow, 0.33f), (0.80f, orange, 0.18f), (1, deep, 0)];
        int previousRing = 0;
        foreach (var (r, color, z) in rings)
        {
            int first = mesh.Vertices.Count;
            for (int k = 0; k < sides; k++)
            {
                var (sin, cos) = MathF.SinCos(k * MathF.Tau / sides);
                float tip = MathF.Pow(MathF.Max(0, cos), 7) * 0.62f * r;          // the tip of the flame
                mesh.AddVertex(V(sin * r * (1 - 0.10f * MathF.Max(0, cos)), cos * r + tip - 0.12f * (1 - r), z),
                    Vector3.Normalize(V(sin * r, cos * r, 0.6f)), color);
            }
            for (int k = 0; k < sides; k++)
            {
                int next = (k + 1) % sides;
                if (previousRing == 0) mesh.AddTriangle(center, first + k, first + next);
                else mesh.AddQuad(previousRing + k, first + k, first + next, previousRing + next);
            }
            previousRing = first;
        }
        return mesh;
    }

    static Node Ember(string name, SegmentLaneCell.eType type, float size, int sparkCount)
    {
        var it = CreateItem<Velmora.Ember>(name);
        it.m_EmberType = type;
        it.m_PathItemCollision = AddCollider(it.m_Item, new(0, CenterHeight, 0), hitBoxSize * (size > 0.4f ? 1.15f : 1), it);
        var core = new Node("Heart", it.m_Item) { LocalPosition = new(0, CenterHeight + size * 0.2f, 0) };
        Halo(core, 0xFF9A2A, size * 2.5f);
        it.m_OrbAnchor = new Node("Orb", core);
        AddMesh(it.m_OrbAnchor, "Flame", "Shapes/Track/Ember", "Materials/Track/Gift").Node.LocalScale = new(size);

        var orbit = new Node("Orbit", core).Add<Particles>();
        orbit.EmissionShape = Particles.Shape.Sphere;
        orbit.Radius = size * 1.1f;
        orbit.StartSpeed = 0.15f;
        orbit.EmissionRate = sparkCount * 2.5f;
        orbit.Lifetime = ParticleValue.Between(0.5f, 0.9f);
        orbit.StartSize = ParticleValue.Between(0.13f, 0.26f);
        orbit.Gravity = -0.08f;
        orbit.MaxParticles = 10;
        orbit.IsPrewarmed = false;
        orbit.Tint(0xFFB03C, 0xFFF8C0);
        orbit.Fade(0.25f, 0.25f);
        orbit.SharedMaterial = Resources.LoadRequired<Material>("Materials/Track/Sparks");
        it.m_OrbitingParticle = orbit;
        it.m_PlacedParticles = DebrisParticles(core, default, new(0.4f), 14, 0xFFA83C, 0xFFF6C0, 0.14f, 3, 0.1f, glow: 1);

        var plain = new Node("PlainOrbit", core) { Active = false }.Add<EmberParticle>();
        Node Spark(string part, float r)
        {
            var spark = new Node(part, plain.Node);
            Halo(spark, 0xFF9A2A, r);
            return spark;
        }
        plain.m_Particle1 = Spark("Spark1", 0.12f);
        plain.m_Particle2 = Spark("Spark2", 0.12f);
        plain.m_TrailObject1 = Spark("Tail1", 0.07f);
        plain.m_TrailObject2 = Spark("Tail2", 0.07f);
        if (sparkCount > 2) (plain.m_Particle3, plain.m_TrailObject3) = (Spark("Spark3", 0.12f), Spark("Tail3", 0.07f));
        it.m_LowEndParticleSystem = plain;
        return it.Node;
    }

    // Five petals around a golden center, facing the camera; the rich flower has a second row.
    static MeshBuilder Flower(int rootColor, int tipColor, int centerColor, int rows)
    {
        var mesh = new MeshBuilder { Gloss = 0.2f };
        Vector3 deep = Hex(rootColor), light = Hex(tipColor), gold = Hex(centerColor);
        for (int row = rows - 1; row >= 0; row--)
            for (int i = 0; i < 5; i++)
            {
                var (sin, cos) = MathF.SinCos((i + row * 0.5f) * MathF.Tau / 5);
                Vector3 outward = V(sin, cos, 0), across = V(cos, -sin, 0);
                float length = row == 0 ? (rows > 1 ? 0.74f : 1) : 1.06f, z = row * 0.14f;
                mesh.Leaf([V(0, 0, z), outward * 0.34f * length + V(0, 0, z - 0.06f), outward * 0.72f * length + V(0, 0, z - 0.15f),
                    outward * length + V(0, 0, z + 0.04f)], across,
                    t => 0.40f * length * MeshBuilder.PetalWidth(t),
                    t => Mix(row > 0 ? gold : deep, row > 0 ? Vector3.One : light, SmoothStep(0.12f, 1, t)), 5, -0.16f, isDoubleSided: false);
            }
        return mesh.Dome(V(0, 0, -0.08f), V(0.21f, 0, 0), V(0, 0.21f, 0), 0.16f,
            [(0.55f, Mix(gold, Vector3.One, 0.6f), Mix(gold, Vector3.One, 0.3f)), (1, gold, gold * 0.85f)], 9);
    }

    static Node Petals(string name, SegmentLaneCell.eType type, int count, float size, string mesh, int haloColor)
    {
        var it = CreateItem<Petal>(name);
        it.m_PetalType = type;
        it.m_PathItemCollision = AddCollider(it.m_Item, new(0, CenterHeight, 0), hitBoxSize * (size > 0.6f || count > 1 ? 1.2f : 1), it);
        float lift = count > 1 ? 0.42f : size;                                 // single petals drift, and must not sink into the road
        for (int i = 0; i < count; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / count);
            float r = count > 1 ? 0.48f : 0;
            var holder = new Node("Leaf", it.m_Item) { LocalPosition = new(sin * r, CenterHeight + lift + cos * r, 0) };
            var leaf = AddMesh(holder, "Blossom", "Shapes/Track/" + mesh, "Materials/Track/Blossom").Node;
            leaf.LocalScale = new(size);
            Halo(leaf, haloColor, size * 1.75f, height: CenterHeight + (count > 1 ? 0.05f : lift - 0.5f));  // the lowest point of its drift
            if (count > 1) leaf.Add<PetalGroupLeaf>();
            else leaf.Add<PetalLeaf>();
            it.m_PetalLeaves.Add(leaf);                                        // not its holder, which would wander off at random, more with each use
        }
        it.m_TransformationParticles = DebrisParticles(it.m_Item, new(0, CenterHeight, 0), new(0.5f), 16, 0xFF8AC4, 0xFFF0F8, 0.16f, 3, 0.1f, glow: 1);
        return it.Node;
    }

    static MeshBuilder HeartMesh()
    {
        var model = new SdfModel { Blend = 0.16f, Gloss = 0.9f, Color = Hex(0xF5304F) };
        foreach (int side in (int[])[-1, 1]) model.Capsule(V(side * 0.25f, 0.20f, 0), V(0, -0.36f, 0), 0.27f, 0.10f);
        var mesh = model.Build(0.10f, 0.5f, 0.1f);
        return mesh.ForEach((ref Vertex vertex) =>
        {
            vertex.Position = vertex.Position with { Z = vertex.Position.Z * 0.72f };
            Vector3 red = Mix(Hex(0xD81E46), Hex(0xFF6A7E), SmoothStep(-0.4f, 0.5f, vertex.Position.Y));
            vertex.Color = Mix(Hex(0xFFF2E6), red, SmoothStep(0.02f, 0.09f, MathF.Abs(vertex.Position.Z)));  // a light seam, to stand out on dark earth
        });
    }

    static Node Heart()
    {
        var it = CreateItem<Velmora.Heart>(HeartGenerator.HEART_PATH);
        it.m_PathItemCollision = AddCollider(it.Node, new(0, CenterHeight, 0), hitBoxSize * 1.1f, it);
        it.m_PathItemCollision.Node.SetParent(it.m_Item, false);
        var body = AddMesh(it.m_Item, "Body", "Shapes/Track/Heart", "Materials/Track/Heart").Node;
        (body.LocalPosition, body.LocalScale) = (new(0, CenterHeight + 0.15f, 0), new(0.92f));
        Halo(it.m_Item, 0xFFB8A8, 1.1f, new(0, CenterHeight + 0.15f, 0));  // not red: a player who cannot see red would take the heart for a stone
        return it.Node;
    }
}
