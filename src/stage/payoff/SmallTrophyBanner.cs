using SkiaSharp;
using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>A small banner with a medal, a title and a bar: how far a ride has brought a trophy.</summary>
sealed class SmallTrophyBanner : StageModule
{
    public const string Path = "Prefabs/Payoffs/TrophyBanner";
    const string Atlas = "Atlases/PayoffTrophies";
    const float BarWidth = 190;

    public override void Register(AssetRegistry registry)
    {
        AtlasMaker.Register(registry, Atlas, atlas =>
        {
            atlas.Add("Strip", 474, 142, canvas => Strip(canvas, 0x54C8D8, 0xF6F8F4, 0xDCEBEA));
            atlas.Add("Edge", 470, 122, canvas =>
            {
                using var line = StrokePaint(0xD2C4D8, 5);
                canvas.DrawRoundRect(-217, -43, 434, 86, 28, 28, line);
            });
            foreach (var (tier, light, dark, ribbonColor) in MenuAtlas.Tiers)
                atlas.Add("Medallion" + tier, 90, 110, canvas => Medal(canvas, light, dark, ribbonColor));
            atlas.Add("Groove", 200, 24, canvas =>
            {
                using var groove = VerticalGradient(-9, 9, (0, FromRgb(0x4A2A5A)), (1, FromRgb(0x7A5088)));
                canvas.DrawRoundRect(-BarWidth / 2, -9, BarWidth, 18, 9, 9, groove);
            });
            atlas.Add("BarMiddle", (int)BarWidth, 14, canvas =>
            {
                using var light = VerticalGradient(-6, 6, (0, FromRgb(0xFFFFFF)), (1, FromRgb(0xC8C8D0)));
                canvas.DrawRoundRect(-BarWidth / 2 + 3, -6, BarWidth - 6, 12, 6, 6, light);
            });
            atlas.Add("BarEnd", 10, 14, canvas =>
            {
                using var light = VerticalGradient(-6, 6, (0, FromRgb(0xFFFFFF)), (1, FromRgb(0xC8C8D0)));
                canvas.DrawCircle(0, 0, 5, light);
            });
            atlas.Add("Check", 60, 60, canvas => Icons.Draw(canvas, "check", 0, 0, 20, 0x8CE070, 0x3FA040, 0.2f));
        });
        registry.AddTemplate(Path, Make);
    }

    static Node Make()
    {
        var root = new Node("TrophyBanner");
        var it = root.Add<PayoffTrophyBanner>();
        Ui.Sprite(root, "Strip", "Strip", atlas: Atlas);
        it.m_Borders = [Ui.Sprite(root, "Edge", "Edge", z: -0.2f, atlas: Atlas)];
        it.m_TierIcon = Ui.Sprite(root, "Medal", "MedallionBronze", -168, -4, -0.5f, Atlas);
        var icon = root.Add<TrophyBannerIcon>();
        (icon.Banner, icon.Sounds) = (it, Sounds.All("Stable_EmberTap"));
        icon.Icon = Ui.Sprite(root, "Sign", TrophyBannerIcon.SpritePrefix + "RIDE", -168, -4, -0.7f, MenuAtlas.NoticePath);
        root.Add<BoxCollider>().Size = V(440, 92, 1);
        it.m_Title = Ui.Label(root, "Title", "", -24, 20, 214, 34, 17);
        it.m_RewardAnchor = new Node("Reward", root);
        it.m_CompletedText = Ui.Sprite(root, "Check", "Check", 172, 15, -0.5f, Atlas).Node;

        var bar = new Node("BarPlace", root) { LocalPosition = V(-24, -18, -0.4f) };
        Ui.Sprite(bar, "Groove", "Groove", atlas: Atlas);
        it.m_MiddleUncompletedBar = new Node("Whole", bar);
        it.m_Bar = new Node("Bar", bar);
        it.m_Centre = new Node("Centre", it.m_Bar) { LocalPosition = V(-BarWidth / 2, 0, -0.1f) };               // grows from its left end
        it.m_MiddleBarAssetRenderer = Ui.Sprite(it.m_Centre, "Middle", "BarMiddle", BarWidth / 2, atlas: Atlas).Node.GetOrAdd<MeshRenderer>();
        it.m_Right = new Node("Right", it.m_Bar);
        it.m_EdgeAssetRenderer = Ui.Sprite(it.m_Right, "End", "BarEnd", -5, 0, -0.2f, Atlas).Node.GetOrAdd<MeshRenderer>();
        it.m_Fraction = Ui.Label(bar, "Fraction", "", 160, 0, 104, 24, 15, z: -1);

        var description = new Node("Description", root);                        // transparent: the small banner has no room for it
        var text = Ui.Label(description, "Text", "", 0, 0, 200, 20, 12).Node;
        description.Add<FlatCollider>().Size = new(200, 20);
        it.m_Description = description.Add<ScrollingText>();
        it.m_Description.m_TextMesh = text.Get<WorldText>()!;
        it.m_Description.m_TextMesh.Color = default;
        Ui.Finish(root);
        return root;
    }

    static void Strip(SKCanvas canvas, int edge, int light, int dark)
    {
        using var outline = RoundRect(-220, -46, 440, 92, 30);
        Shadow(canvas, outline, 8, 6, 0.3f);
        using var rim = VerticalGradient(-46, 46, (0, FromRgb(Lighten(edge, 0.25f))), (1, FromRgb(Lighten(edge, -0.22f))));
        canvas.DrawPath(outline, rim);
        using var face = VerticalGradient(-46, 46, (0, FromRgb(light)), (1, FromRgb(dark)));
        canvas.DrawRoundRect(-214, -40, 428, 80, 25, 25, face);
    }

    static void Medal(SKCanvas canvas, int light, int dark, int ribbonColor)
    {
        const float r = 30;
        foreach (int side in (int[])[-1, 1])
        {
            using var ribbon = MakePath(it =>
            {
                it.MoveTo(0, 0);
                it.LineTo(side * r * 0.25f, r * 1.62f);
                it.LineTo(side * r * 0.62f, r * 1.30f);
                it.LineTo(side * r * 0.98f, r * 1.45f);
                it.LineTo(side * r * 0.8f, 0);
                it.Close();
            });
            using var cloth = VerticalGradient(0, r * 1.6f, (0, FromRgb(Lighten(ribbonColor, -0.25f))), (1, FromRgb(ribbonColor)));
            canvas.DrawPath(ribbon, cloth);
        }
        using var outline = Circle(0, 0, r);
        Shadow(canvas, outline, 4, 3);
        using var rim = VerticalGradient(-r, r, (0, FromRgb(light)), (1, FromRgb(dark)));
        canvas.DrawPath(outline, rim);
        using var face = RadialGradient(-r * 0.2f, -r * 0.3f, r, (0, FromRgb(Lighten(light, 0.3f))), (1, FromRgb(dark)));
        canvas.DrawCircle(0, 0, r * 0.76f, face);
    }
}
