namespace Velmora.Stage;

/// <summary>Building blocks for everything on the road.</summary>
static class TrackParts
{
    public const string ObstacleMaterial = "Materials/Track/Obstacle", ShadowMaterial = "Materials/Track/Shade";

    public static MeshRenderer AddMesh(Node parent, string name, string mesh, string material)
    {
        var it = new Node(name, parent).Add<MeshRenderer>();
        it.Mesh = Resources.LoadRequired<Mesh>(mesh);
        it.SharedMaterial = Resources.LoadRequired<Material>(material);
        return it;
    }

    /// <summary>Adds the collider that the horse runs into.</summary>
    public static PathItemCollision AddCollider(Node parent, Vector3 center, Vector3 size, PathItem? item = null)
    {
        var node = new Node("Touch", parent) { Tag = PathItemCollision.Tag };
        var box = node.Add<BoxCollider>();
        (box.Center, box.Size, box.IsTrigger) = (center, size, true);
        var collision = node.Add<PathItemCollision>();
        collision.m_PathItem = item;
        return collision;
    }

    /// <summary>A glow behind an object; it always faces the camera. height: of its center above the road.
    /// It leans forward where it meets the road, which would cut it off, and so shows through what is in front of it. With isAirborne, it ends there instead,
    /// so as not to cover the horse.</summary>
    public static void Halo(Node parent, int color, float size, Vector3 position = default, float height = 0.54f, bool isAirborne = false)
    {
        var halo = new Node("Halo", parent) { LocalPosition = position }.Add<MeshRenderer>();
        var mesh = new Mesh { Name = "Halo", Positions = new Vector3[6], Indices = [0, 2, 1, 1, 2, 3, 2, 4, 3, 3, 4, 5] };
        Array.Fill(mesh.Colors = new Color32[6], ToColor32(Hex(color), size / 4));
        float ground = -Math.Clamp((height - 0.08f) / size, 0.2f, 0.8f);        // where the halo begins to lean forward
        var (foot, waist) = isAirborne ? (ground - 1, 0f) : (-1f, ground);
        var (end, center) = isAirborne ? (0.5774f, 1.1547f) : (1f, 1f);          // large halos are drawn without their empty corners
        mesh.SetUv(0, [new(-end, foot), new(end, foot), new(-center, waist), new(center, waist), new(-end, 1), new(end, 1)]);
        mesh.MarkDirty(MeshAttributes.All);
        (halo.Mesh, halo.SharedMaterial) = (mesh, Resources.LoadRequired<Material>("Materials/Track/Halo"));
    }

    /// <summary>Fragments that fly when something breaks: soft, multicolored, and soon gone.</summary>
    public static Particles DebrisParticles(Node parent, Vector3 position, Vector3 size, int count, int minColor, int maxColor,
        float particleSize = 0.16f, float speed = 4.5f,
        float gravity = 0.9f, float glow = 0)
    {
        var it = new Node("Crumbs", parent) { LocalPosition = position, LocalAngles = new(-90, 0, 0) }.Add<Particles>();
        it.PlaysAtStart = false;
        it.Loops = false;
        it.IsPrewarmed = false;
        it.InWorldSpace = true;
        it.Duration = 0.12f;
        it.MaxParticles = count * 2;
        it.EmissionShape = Particles.Shape.Cone;
        it.Radius = MathF.Max(size.X, size.Z) / 2;
        it.BoxSize = size;
        it.EmissionRate = 0;
        it.Bursts = [(0, count, count + count / 3)];
        it.StartSpeed = ParticleValue.Between(speed * 0.5f, speed);
        it.Lifetime = ParticleValue.Between(0.45f, 0.9f);
        it.StartSize = ParticleValue.Between(particleSize * 0.6f, particleSize * 1.5f);
        it.Gravity = gravity;
        it.Spin = ParticleValue.Between(-200, 200);
        it.Tint(minColor, maxColor);
        it.Fade(0.65f);
        it.SizeOverLifetime = new((0, 0.6f), (0.2f, 1), (1, 0.4f));
        it.SharedMaterial = Resources.LoadRequired<Material>(glow > 0 ? "Materials/Track/Sparks" : "Materials/Track/Crumbs");
        return it;
    }
}

/// <summary>The materials that everything on the road shares.</summary>
sealed class TrackMaterials : StageModule
{
    public override void Register(AssetRegistry registry)
    {
        AddMaterial("Obstacle", "Velmora/Obstacle");
        AddMaterial("Shade", "Velmora/Ground Shade Cutout");
        AddMaterial("Bush", "Velmora/Plants");
        AddMaterial("Gift", "Velmora/Gift");
        AddMaterial("Blossom", "Velmora/Blossom");
        AddMaterial("Heart", "Velmora/Gift", it => it.Set("_FaceCamera", 1));
        AddMaterial("Coin", "Velmora/Gift", it => { it.Set("_FaceCamera", 1); it.Set("_Emission", 0.55f); });
        AddMaterial("Star", "Velmora/Gift", it => { it.Set("_Emission", 1); it.Set("_Fog", 0.2f); });  // shines through fog and night
        AddMaterial("Veil", "Velmora/Veil");
        AddMaterial("Crumbs", "particles", it => it.Set("_Lit", 1));
        AddMaterial("Sparks", "particles", it => it.Set("_Glow", 0.6f));
        AddMaterial("Halo", "Velmora/Halo");
        AddMaterial("TargetGlow", "Velmora/Veil", it => { it.Tint = ToColor(Hex(0xB9A2FF)); it.Set("_RimColor", ToColor(Hex(0x5A2BE0))); });

        void AddMaterial(string name, string shader, Action<Material>? set = null) => registry.AddAsset("Materials/Track/" + name, () =>
        {
            var it = new Material(Shader.Find(shader)!) { Name = name };
            set?.Invoke(it);
            return it;
        });
    }
}
