using SkiaSharp;
using Vorel.Animations;

namespace Velmora.Stage;

/// <summary>What covers the change of screens: white paper, or trees that close from both sides and open again.</summary>
sealed class Curtain : StageModule
{
    public const string Screen = "Prefabs/Loading/Screen";
    const string Trees = "Prefabs/Loading/Trees", Atlas = "Atlases/Loading";
    const int TreeWidth = 400, TreeHeight = 900, PerSide = 5;
    const float Step = 190, Away = 1150, CloseTime = 1, OpenTime = 0.9f;
    const float Nearest = -195;                                     // before everything else on the interface

    const int Kinds = 3, CrownSize = 440, CrownWidth = 344;

    static readonly (int light, int dark)[] inks =
    [
        (0xB4DC66, 0x4FA060), (0xFFC9DE, 0xD27CB4), (0xA6E2CC, 0x4A9C94), (0xC9E88A, 0x6AAE62),
        (0xD6C6F8, 0x8A74C4), (0xFFDDA0, 0xD69A58), (0x9EDBA0, 0x3F9470), (0xFFD3BE, 0xD88878), (0xBFE6F2, 0x6A9CC8)
    ];

    public override void Register(Catalogue catalogue)
    {
        AtlasMaker.Register(catalogue, Atlas, atlas =>
        {
            for (int i = 0; i < Kinds; i++)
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
            var tree = Ui.Picture(root, "Tree" + i, "Tree" + (place + i % 2) % Kinds, at.X, at.Y, at.Z, Atlas);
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

    // Sets off softly and arrives softly.
    static IEnumerable<(float, Vector3)> Way(Vector3 from, Vector3 to, float start, float end)
    {
        if (start > 0) yield return (0, from);
        for (int i = 0; i <= 8; i++)
        {
            float t = i / 8f;
            yield return (start + (end - start) * t, Vector3.Lerp(from, to, t * t * (3 - 2 * t)));
        }
    }

    // A wall of crowns, one before the other, as they grow in the woods.
    static void Paint(SKCanvas canvas, int kind)
    {
        const float half = TreeHeight / 2f, step = 132;
        var crowns = new SKBitmap[Kinds];
        for (int i = 0; i < Kinds; i++) crowns[i] = Crown(kind * Kinds + i);
        int row = 0;
        for (float y = -half + 130; y < half + 60; y += step, row++)
        {
            var crown = crowns[row % Kinds];
            canvas.Save();
            canvas.Translate(row % 2 * 44 - 22, y);
            if (row % 4 > 1) canvas.Scale(-1, 1);
            canvas.DrawBitmap(crown, -CrownSize / 2f, -CrownSize / 2f, SKSamplingOptions.Default);
            canvas.Restore();
        }
        foreach (var crown in crowns) crown.Dispose();
    }

    static SKBitmap Crown(int number)
    {
        var (light, dark) = inks[number % inks.Length];
        var picture = new SKBitmap(CrownSize, CrownSize);
        using var canvas = new SKCanvas(picture);
        canvas.Clear(SKColors.Transparent);
        canvas.Translate(CrownSize / 2f, CrownSize / 2f);
        var tree = Stage.Trees.Leafy(number * 3 + 2, light, dark).Fluff(1400, 0.30f, 1.04f, number, 0, 0.50f);
        var (low, high) = Portrait.Bounds(tree, Matrix4x4.Identity);
        Portrait.Draw(canvas, tree, 0, 0, CrownWidth / (high.X - low.X), hasShadow: false, view: Matrix4x4.CreateTranslation(-(low.X + high.X) / 2, -5.2f, 0));
        return picture;
    }
}
