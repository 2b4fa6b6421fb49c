using SkiaSharp;
using Vorel.Animations;

namespace Velmora.Stage;

/// What covers the change of screens: white paper, or trees that close from both sides and open again.
sealed class Curtain : StageModule
{
    public const string Screen = "Prefabs/Loading/Screen";
    const string Trees = "Prefabs/Loading/Trees", Atlas = "Atlases/Loading";
    const int TreeWidth = 400, TreeHeight = 900, PerSide = 5;
    const float Step = 190, Away = 1150, CloseTime = 1, OpenTime = 0.9f;
    const float Nearest = -195;                                     // before everything else on the interface

    static readonly (int light, int dark)[] greens = [(0x8FCF6A, 0x3F8F5A), (0x6FBF7A, 0x2F7A5E), (0xA9D978, 0x559E58)];

    public override void Register(Catalogue catalogue)
    {
        AtlasMaker.Register(catalogue, Atlas, atlas =>
        {
            for (int i = 0; i < greens.Length; i++)
            {
                int kind = i;
                atlas.Add("Tree" + kind, TreeWidth, TreeHeight, canvas => Paint(canvas, kind));
            }
        });
        catalogue.Template(Screen, MakeScreen);
        catalogue.Template(Trees, MakeTrees);
    }

    static Node MakeScreen()
    {
        var screen = new Node("LoadingScreen") { LocalPosition = new(0, 0, Nearest) };
        var it = screen.Add<VelMoraLoadingScreen>();
        var white = new Node("White", screen) { LocalScale = new(2000, 1000, 1) }.Add<MeshRenderer>();
        white.Mesh = Mesh.Quad;
        white.SharedMaterial = new(Shader.Find("sprite")!);
        white.SharedMaterial.Set("_Color", Ink(Hex(0xFFFBF2)));
        it.m_WhiteLoadingScreen = white;
        it.m_TreeLoadingScreenPath = Trees;
        screen.SetLayer(Layers.Named("UI"), below: true);
        return screen;
    }

    static Node MakeTrees()
    {
        var curtain = new Node("Trees");
        var root = new Node(VorelAnimator.RootName, curtain);
        Clip close = new(VelMoraLoadingScreen.CLOSE_ANIMATION_NAME, CloseTime, false), open = new(VelMoraLoadingScreen.OPEN_ANIMATION_NAME, OpenTime, false);
        for (int i = 0; i < PerSide * 2; i++)
        {
            int place = i / 2;                                      // the inner ones stand before the outer ones
            float side = i % 2 == 0 ? -1 : 1;
            Vector3 at = new(side * (60 + place * Step), place % 2 * 18 - 10, place * 0.4f + (side < 0 ? 0.2f : 0)), away = at + new Vector3(side * Away, 0, 0);
            var tree = Ui.Picture(root, "Tree" + i, "Tree" + (place + i % 2) % greens.Length, at.X, at.Y, at.Z, Atlas);
            if (side > 0) tree.Node.LocalScale = new(-1, 1, 1);
            float late = 0.25f * (PerSide - 1 - place) / PerSide;   // the outer ones lead, the inner ones shut the gap
            close.Move(tree.Node.Name, [.. Way(away, at, late, CloseTime)]);
            open.Move(tree.Node.Name, [.. Way(at, away, 0.25f - late, OpenTime)]);
        }
        Clip still = new(VorelAnimator.IdleStateId, 1, true);
        curtain.Add<Animator>().Machine = new Machine().Number(VorelAnimator.SpeedParameterId, 1).Trigger(close.Name).Trigger(open.Name)
            .State(still.Name, still).State(close.Name, close).State(open.Name, open)
            .Link("*", close.Name, close.Name, fade: 0).Link("*", open.Name, open.Name, fade: 0);
        curtain.Add<VorelAnimator>()._playAutomatically = false;
        return curtain;
    }

    /// Sets off softly and arrives softly.
    static IEnumerable<(float, Vector3)> Way(Vector3 from, Vector3 to, float start, float end)
    {
        if (start > 0) yield return (0, from);
        for (int i = 0; i <= 8; i++)
        {
            float t = i / 8f;
            yield return (start + (end - start) * t, Vector3.Lerp(from, to, t * t * (3 - 2 * t)));
        }
    }

    /// A tall round tree out of many tufts, lighter towards the top left, with a few blossoms.
    static void Paint(SKCanvas canvas, int kind)
    {
        var (light, dark) = greens[kind];
        var dice = new Random(7 + kind);
        const float half = TreeHeight / 2f;
        using var trunk = Brush.Plain(Brush.Wood);
        canvas.DrawRect(-26, half - 120, 52, 120, trunk);
        for (int layer = 0; layer < 3; layer++)
        {
            float inner = 1 - layer * 0.24f;
            for (float y = -half + 70; y < half - 40; y += 34)
            {
                float height = (y + half) / TreeHeight;
                float wide = 118 * inner * MathF.Min(1, 0.62f + height * 1.6f);
                for (int i = 0; i < 3; i++)
                {
                    float x = (i - 1) * wide * 0.72f + dice.Next(-16, 17) - layer * 14, r = 66 * inner + dice.Next(0, 14);
                    using var leaf = Brush.Plain(Blend(dark, light, Math.Clamp(layer * 0.36f + (1 - height) * 0.3f - x / 900 + dice.Next(-4, 5) / 50f, 0, 1)));
                    canvas.DrawCircle(x, y + dice.Next(-10, 11) - layer * 8, r, leaf);
                }
            }
        }
        int[] petals = [0xFFD7E8, 0xFFF1B8, 0xE8D9FF];
        for (int i = 0; i < 26; i++)
        {
            float x = dice.Next(-120, 121), y = dice.Next(-(int)half + 90, (int)half - 70);
            using var petal = Brush.Plain(petals[kind]);
            using var heart = Brush.Plain(Brush.Gold);
            for (int k = 0; k < 5; k++) canvas.DrawCircle(x + 7 * MathF.Cos(k * MathF.Tau / 5), y + 7 * MathF.Sin(k * MathF.Tau / 5), 5.5f, petal);
            canvas.DrawCircle(x, y, 4, heart);
        }
    }

    static int Blend(int from, int to, float t)
    {
        var ink = Vector3.Lerp(Hex(from), Hex(to), t);
        return (int)(ink.X * 255) << 16 | (int)(ink.Y * 255) << 8 | (int)(ink.Z * 255);
    }
}
