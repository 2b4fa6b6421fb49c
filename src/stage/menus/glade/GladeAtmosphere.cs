using Vorel.Colors;

namespace Velmora.Stage;

/// <summary>The air in front of the hills: mist that gets warmer as the great tree grows, two waterfalls, the glow of the lanterns.</summary>
sealed class GladeAtmosphere : StageModule
{
    const string Mist = "Textures/Glade/Mist", Water = "Textures/Glade/Water", Ramps = "Materials/Glade/Ramps";
    const string Waterfall = "Shapes/Glade/Fall";
    const float MistBottom = 3.2f, MistHeight = 22, MistDepth = 50, WaterfallDepth = 49;

    public override void Register(AssetRegistry registry)
    {
        registry.AddTexture(Mist, 8, 256, canvas =>
        {
            using var air = Paints.VerticalGradient(0, 256, Paints.WhiteStops((0, 0), (0.45f, 0.30f), (0.80f, 0.60f), (0.93f, 0.45f), (1, 0)));
            canvas.DrawRect(0, 0, 8, 256, air);
        });
        registry.AddTexture(Water, 64, 256, canvas =>
        {
            for (int i = 0; i < 32; i++)
            {
                float edge = MathF.Sin(MathF.PI * (i + 0.5f) / 32);
                using var water = Paints.FillPaint(i % 5 < 2 ? 0xE2F3FF : 0xC4E4F8, 0.9f * MathF.Min(1, edge * 1.5f));
                canvas.DrawRect(i * 2, 0, 2, 256, water);
            }
            for (int i = 0; i < 40; i++)
            {
                float x = 8 + 48 * Hash(i), y = 256 * Hash(i + 50), length = 16 + 34 * Hash(i + 90);
                using var foam = Paints.StrokePaint(0xFFFFFF, 3, 0.8f);
                foreach (float offset in (float[])[-256, 0]) canvas.DrawLine(x, y + offset, x, y + offset + length, foam);
            }
        });
        registry.AddMesh(Waterfall, MakeWaterfall);
        for (int i = 0; i < TreeStage.All.Length; i++)
        {
            var (minColor, maxColor) = TreeStage.All[i].Mist;
            registry.AddAsset(Ramps + i, () =>
            {
                var ramp = DataAsset.Make<ColorRampResource>();
                ramp.Gradient = new((0.6f, ToColor(Hex(minColor))), (1, ToColor(Hex(maxColor))));
                return ramp;
            });
        }
    }

    // Comes out of the hill, widens, and ends in its own spray.
    static Mesh MakeWaterfall()
    {
        (float down, float half, float alpha)[] rows = [(0, 0.26f, 0), (0.12f, 0.30f, 1), (0.72f, 0.42f, 0.9f), (1, 0.5f, 0)];
        var fall = new Mesh
        {
            Positions = [.. rows.SelectMany(row => (Vector3[])[V(-row.half, -row.down, 0), V(row.half, -row.down, 0)])],
            Colors = [.. rows.SelectMany(row => Enumerable.Repeat(ToColor32(Vector3.One, row.alpha), 2))],
            Indices = [.. Enumerable.Range(0, rows.Length - 1).SelectMany(i => (int[])[2 * i, 2 * i + 1, 2 * i + 2, 2 * i + 1, 2 * i + 3, 2 * i + 2])],
        };
        fall.SetUv(0, [.. rows.SelectMany(row => (Vector2[])[new(0, 1 - row.down), new(1, 1 - row.down)])]);
        return fall;
    }

    /// <summary>Tints the named nodes with the colors of the tree's stage. Stages from `stageCount` on keep the painted colors.</summary>
    public static ApplyProgressionShader AddStageColors(Node node, int stageCount, params string[] names)
    {
        var it = node.Add<ApplyProgressionShader>();
        it.m_BaseTransform = node;
        it.m_TransformNames = [.. names];
        it.m_UseVorelSprites = false;
        for (int i = 0; i < stageCount; i++) it.m_ColorRamps.Add(Resources.LoadRequired<ColorRampResource>(Ramps + i)!);
        return it;
    }

    public static ApplyProgressionShader Make(Node root)
    {
        var air = new Node("Air", root);
        Quad(air, "Mist", Mist, V(0, MistBottom + MistHeight / 2 - 6, MistDepth), V(180, MistHeight, 1));
        foreach (var (x, top) in ((float, float)[])[(-11.7f, 5.7f), (8.6f, 6.5f)])                      // between two trees, above the hill in front
        {
            var fall = Quad(air, "Waterfall", Water, V(x, top, WaterfallDepth), V(2.1f, top - 1, 1));
            fall.Get<MeshRenderer>()!.Mesh = Resources.LoadRequired<Mesh>(Waterfall);
            fall.Add<WaterFlowAnimation>().m_RippleSpeed = 0.3f;
        }
        air.SetLayer(Layers.IndexOf("Character"), includeChildren: true);
        return AddStageColors(air, TreeStage.All.Length, "Mist");
    }

    static Node Quad(Node parent, string name, string texturePath, Vector3 position, Vector3 size)
    {
        var it = Ui.Quad(new(name, parent) { LocalPosition = position, LocalScale = size });
        var texture = Resources.LoadRequired<Texture>(texturePath)!;
        texture.Repeats = name == "Waterfall";
        it.SharedMaterial!.Texture = texture;
        return it.Node;
    }

    /// <summary>A lantern's light that grows and fades.</summary>
    public static void AddLanternGlow(Node front, Vector3 position, float speed)
    {
        var glow = Ui.Sprite(front, "LanternGlow", "Glow", position.X, position.Y, position.Z, MenuAtlas.Path).Node.Add<GlowAnimation>();
        (glow.m_MinAlpha, glow.m_MaxAlpha) = (0.45f, 0.9f);
        (glow.m_MinScale, glow.m_MaxScale) = (0.0115f, 0.0135f);
        glow.m_Speed = speed;
    }
}
