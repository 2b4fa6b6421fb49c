using Vorel.Animations;

namespace Velmora.Stage;

/// <summary>Loading screens: white paper, or trees that close from both sides and open again.</summary>
sealed class LoadingScreens : StageModule
{
    public const string Screen = "Prefabs/Loading/Screen";
    const string Trees = "Prefabs/Loading/Trees", Atlas = "Atlases/Loading";
    const int Rows = 4, Columns = 5, Fringes = 6;                   // Rows, Columns: of treetops on each side; Fringes: on both sides together
    const float OffscreenDistance = 1150, CloseTime = 0.6f, OpenTime = 0.55f, MaxDelay = 0.12f;
    const float FrontZ = -195;                                      // in front of the whole interface

    static readonly (int light, int dark)[] crownColors =
        [(0xC4E676, 0x4A9A5C), (0xFFCFE2, 0xC8689E), (0xB4EAD4, 0x3E8E88), (0xDCCCFA, 0x7C66BC), (0xFFE0A4, 0xCC7E4A), (0xA8E0A4, 0x37886A)];

    public override void Register(AssetRegistry registry)
    {
        AtlasMaker.Register(registry, Atlas, atlas =>
        {
            atlas.Add("Fringe", Foliage.FringeWidth, Foliage.FringeHeight, Foliage.Fringe);
            for (int i = 0; i < crownColors.Length; i++)
            {
                int kind = i;
                atlas.Add("Crown" + kind, Foliage.CrownWidth, Foliage.CrownHeight,
                    canvas => Foliage.Crown(canvas, kind, crownColors[kind].light, crownColors[kind].dark));
            }
        });
        LoadingScreenAnimals.Register(registry);
        registry.AddTemplate(Screen, MakeScreen);
        registry.AddTemplate(Trees, MakeTrees);
    }

    static Node MakeScreen()
    {
        var screen = new Node("LoadingScreen") { LocalPosition = new(0, 0, FrontZ) };
        var it = screen.Add<VelMoraLoadingScreen>();
        (it.m_TreeInSFX, it.m_TreeOutSFX) = (Sounds.Effect("Menu_LeavesIn"), Sounds.Effect("Menu_LeavesOut"));
        var white = Ui.Quad(new("White", screen) { LocalScale = new(2000, 1000, 1) });
        white.SharedMaterial!.Tint = ToColor(Hex(0xFFFBF2));
        it.m_WhiteLoadingScreen = white;
        it.m_TreeLoadingScreenPath = Trees;
        var indicator = screen.Add<LoadingIndicator>();
        (indicator.Screen, indicator.Butterfly) = (it, new Node("Guest", screen) { LocalPosition = new(0, 0, -1), LocalScale = default });
        Butterfly.Make(indicator.Butterfly);
        screen.SetLayer(Layers.IndexOf("UI"), includeChildren: true);
        return screen;
    }

    static Node MakeTrees()
    {
        var curtain = new Node("Trees");
        var root = new Node(VorelAnimator.RootName, curtain);
        AnimationClip close = new(VelMoraLoadingScreen.CLOSE_ANIMATION_NAME, CloseTime, false),
            open = new(VelMoraLoadingScreen.OPEN_ANIMATION_NAME, OpenTime, false);
        foreach (int side in (int[])[-1, 1])
            for (int row = 0; row < Rows; row++)                    // lower rows are in front of upper ones
                for (int column = 0; column < Columns; column++)
                {
                    int index = (row * Columns + column) * 2 + (side + 1) / 2, kind = (column + row * 2 + (side + 1) / 2 * 3) % crownColors.Length;
                    float x = side * (70 + 92 * (row % 2) + column * 205) + 50 * (Hash(index + 30) - 0.5f), y = 322 - row * 184 + 50 * (Hash(index) - 0.5f),
                        size = 1.08f + 0.26f * Hash(index + 90);
                    Vector3 at = new(x, y, (Rows - row) * 0.4f + column * 0.06f + side * 0.02f);
                    var crown = Ui.Sprite(root, "Crown" + index, "Crown" + kind, at.X, at.Y, at.Z, Atlas);
                    crown.Node.LocalScale = new(Hash(index + 60) < 0.5f ? -size : size, size, 1);
                    Travel(crown.Node.Name, at, side, (Columns - 1f - column) / Columns);         // outer crowns start first, inner ones shut the gap
                }
        for (int i = 0; i < Fringes; i++)
        {
            float side = i % 2 * 2 - 1;
            Vector3 at = new(side * (190 + i / 2 * 360), -352, 0.2f + i * 0.01f);
            Travel(Ui.Sprite(root, "Fringe" + i, "Fringe", at.X, at.Y, at.Z, Atlas).Node.Name, at, side, 0.8f);
        }
        LoadingScreenAnimals.Make(root, close, open, Travel);
        AnimationClip still = new(VorelAnimator.IdleStateId, 1, true);
        curtain.Add<Animator>().StateMachine = new StateMachine().AddFloat(VorelAnimator.SpeedParameterId, 1).AddTrigger(close.Name).AddTrigger(open.Name)
            .AddState(still.Name, still).AddState(close.Name, close).AddState(open.Name, open)
            .AddTransition("*", close.Name, close.Name, fade: 0).AddTransition("*", open.Name, open.Name, fade: 0);
        curtain.Add<VorelAnimator>()._playAutomatically = false;
        return curtain;

        void Travel(string name, Vector3 at, float side, float delayRatio)
        {
            var away = at + new Vector3(side * OffscreenDistance, 0, 0);
            close.Move(name, [.. EasedKeyframes(away, at, MaxDelay * delayRatio, CloseTime)]);
            open.Move(name, [.. EasedKeyframes(at, away, MaxDelay * (1 - delayRatio), OpenTime)]);
        }
    }

    // Eases in and out.
    static IEnumerable<(float, Vector3)> EasedKeyframes(Vector3 from, Vector3 to, float start, float end)
    {
        if (start > 0) yield return (0, from);
        for (int i = 0; i <= 8; i++)
        {
            float t = i / 8f;
            yield return (start + (end - start) * t, Vector3.Lerp(from, to, t * t * (3 - 2 * t)));
        }
    }
}
