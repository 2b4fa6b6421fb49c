namespace Velmora.Stage;

/// <summary>The great cup for a player who has won everything.</summary>
sealed class FinalTrophy : StageModule
{
    public override void Register(AssetRegistry registry) => registry.AddTemplate(TrophyMenuView.RESOURCE_PATH_TROPHY, () =>
    {
        var root = new Node("TrophyAchievement");
        var it = root.Add<FinalVorelTrophy>();
        it.m_GodRays = Ui.Sprite(root, "Rays", "Rays", 0, 0, 10, MenuAtlas.Path);
        it.m_GodRays.Node.LocalScale = new(1.35f);
        it.m_GodRays.Node.Add<RotateUpdate>().m_TurnSpeed = V(0, 0, 8);
        var cup = Ui.Sprite(root, "Cup", "GreatCup", 0, 0, 0, MenuAtlas.Path).Node;
        it.m_TrophyBounce = Bounce(cup);
        var title = new Node("Title", root) { LocalPosition = V(0, -262, -4) };
        Ui.LocalizedLabel(title, "Words", "TROPHY_ALL_DONE", 0, 0, 640, 70, 40, 0xFFFFFF);
        title.Find<WorldText>(includeInactive: true)!.SharedMaterial = OutlinedMaterial();
        it.m_TextBounce = Bounce(title);
        it.m_FallingPetals = PayoffUi.PetalRain(root, 9, playsAtStart: false);
        it.m_GlowParticles = ParticleBursts.Make(new Node("Glow", root) { LocalPosition = V(0, 40, -6) }, 0xFFE27A, 14, 210);
        it.m_GlowParticles.Loops = true;
        it.m_GlowParticles.Duration = 1.6f;
        it.m_Fanfare = Sounds.Music("VlM_Jingle_GameComplete");
        foreach (var (x, y, color, time) in ((float, float, int, float)[])[(-330, 150, 0xFF7FB8, 0), (330, 190, 0x7FC4FF, 0.5f), (-290, -70, 0xFFC93C, 1.1f),
            (300, -50, 0x9CDB6A, 1.6f)])
            it.m_Fireworks.Add(Firework.Make(new("Firework", root) { LocalPosition = V(x, y, -6) }, Hex(color), 75, time, time + 2.2f, time + 4.4f));
        Ui.Finish(root);
        return root;
    });

    static Material OutlinedMaterial()
    {
        var it = new Material(Shader.Find("text")!) { Name = "Outlined" };
        it.Set("_OutlineWidth", 0.12f);
        return it;
    }

    static BouncyScale Bounce(Node item)
    {
        var it = item.Add<BouncyScale>();
        it.m_ItemToScale = item;
        it.m_StartScale = new(0.01f);
        it.m_EndScale = Vector3.One;
        it.m_TimeBounceToEnd = 0.2f;
        it.m_BounceValues = [new() { Scale = new(1.25f), TimeToBounce = 0.45f, EaseType = Ease.OutQuad }];
        return it;
    }
}
