using SkiaSharp;
using Vorel.Extensions;
using Vorel.Sprites;
using static Velmora.Stage.Paints;

namespace Velmora.Stage;

/// <summary>Animals in the trees of the loading screen: fireflies, a butterfly, and the selected horse, which peeps out.</summary>
sealed class LoadingScreenAnimals : Component
{
    public const string Atlas = "Atlases/LoadingGuests";
    const int FireflyCount = 12, HeadSize = 290;
    const float HorseZ = 0.75f;                                     // behind the lowest row of crowns; rows are 0.4 apart

    [Stored] public List<Node> Fireflies = [];
    [Stored] public Node Horse = null!;
    [Stored] public VorelSprite Head = null!;
    float elapsed;

    static string HeadAtlasOf(string asset) => $"{Atlas}/{asset}";

    public static void Register(AssetRegistry registry)
    {
        AtlasMaker.Register(registry, Atlas, atlas =>
        {
            atlas.Add("Firefly", 44, 44, canvas =>
            {
                using var glow = RadialGradient(0, 0, 21, (0, FromRgb(0xFFFBD8)), (0.22f, FromRgb(0xFFF2A0, 0.95f)), (0.45f, FromRgb(0xFFE070, 0.32f)),
                    (1, FromRgb(0xFFD850, 0)));
                canvas.DrawCircle(0, 0, 21, glow);
            });
            atlas.Add("Wing", 56, 84, Wing);
            atlas.Add("Body", 24, 64, canvas =>
            {
                using var body = VerticalGradient(-20, 24, (0, FromRgb(0x6A4058)), (1, FromRgb(0x3A2038)));
                canvas.DrawRoundRect(-4, -18, 8, 42, 4, 4, body);
                using var feeler = StrokePaint(0x3A2038, 2);
                foreach (int side in (int[])[-1, 1]) canvas.DrawLine(0, -17, side * 8, -29, feeler);
            });
        });
        foreach (var horse in Herd.All)
            AtlasMaker.Register(registry, HeadAtlasOf(horse.Asset),
                atlas => atlas.Add("Head", HeadSize, HeadSize, canvas => HorseAtlases.Face(canvas, horse, 232, 0.62f)));
    }

    // The right wing: a large upper and a small lower part.
    static void Wing(SKCanvas canvas)
    {
        canvas.Translate(-24, 0);
        foreach (var (y, angle, length, color) in ((float, float, float, int)[])[(4, 42, 34, 0xFFC860), (0, -42, 50, 0xFFB04A)])
        {
            canvas.Save();
            canvas.Translate(0, y);
            canvas.RotateDegrees(angle);
            using var face = HorizontalGradient(0, length, (0, FromRgb(0xFFF0B0)), (0.55f, FromRgb(color)), (1, FromRgb(0xE8683A)));
            canvas.DrawOval(length / 2, 0, length / 2, length * 0.31f, face);
            using var dot = FillPaint(0xFFFAE8, 0.9f);
            canvas.DrawCircle(length * 0.78f, 0, length * 0.08f, dot);
            canvas.Restore();
        }
    }

    /// <summary>travel: lets a node come and go with one side of the trees.</summary>
    public static void Make(Node root, AnimationClip close, AnimationClip open, Action<string, Vector3, float, float> travel)
    {
        float closeTime = close.Length;
        var it = root.Add<LoadingScreenAnimals>();
        var horseSeat = new Node("HorseSeat", root);
        travel(horseSeat.Name, V(-176, -36, HorseZ), -1, 0.8f);
        it.Horse = new Node("PeepingHorse", horseSeat);
        close.Move(it.Horse.Name, (0, V(0, -190, 0)), (0.62f * closeTime, V(0, -190, 0)), (0.92f * closeTime, V(0, 12, 0)), (closeTime, V(0, 0, 0)));
        open.Move(it.Horse.Name, (0, V(0, 0, 0)));
        it.Head = Ui.Sprite(it.Horse, "Head", "Head", atlas: HeadAtlasOf(Herd.All[0].Asset));

        var butterflySeat = new Node("ButterflySeat", root);
        travel(butterflySeat.Name, V(196, -60, 0), 1, 0.4f);
        Butterfly.Make(butterflySeat);

        var fireflies = new Node("Fireflies", root) { LocalPosition = V(0, 0, -0.1f) };
        close.Scale(fireflies.Name, (0, V(0, 0, 1)), (0.45f * closeTime, V(0, 0, 1)), (closeTime, Vector3.One));
        open.Scale(fireflies.Name, (0, Vector3.One), (open.Length / 2, V(0, 0, 1)));
        for (int i = 0; i < FireflyCount; i++) it.Fireflies.Add(Ui.Sprite(fireflies, "Firefly" + i, "Firefly", atlas: Atlas).Node);
    }

    protected override void OnFirstFrame() => Head.SwitchCollectionAndSprite(
        Resources.Load<VorelSpriteAtlasData>(HeadAtlasOf(CarouselItemManager.LastSelectedCharacter.Value.EnumToAssetName())), "Head");

    protected override void OnFrame()
    {
        elapsed += Time.Delta;
        for (int i = 0; i < Fireflies.Count; i++)
        {
            float phase = elapsed * (0.7f + 0.5f * Hash(i)) + i * 2.4f;
            Fireflies[i].LocalPosition = V((i + 0.5f - FireflyCount / 2f) * 104 + 38 * MathF.Sin(phase),
                300 * (2 * Hash(i + 20) - 1) + 30 * MathF.Sin(phase * 1.7f), 0);
            Fireflies[i].LocalScale = new(0.75f + 0.45f * MathF.Sin(elapsed * 3 + i * 1.9f));
        }
        Head.Node.LocalAngles = V(0, 0, 4 * MathF.Sin(elapsed * 2.6f));
    }
}
