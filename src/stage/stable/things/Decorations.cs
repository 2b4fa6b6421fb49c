namespace Velmora.Stage;

/// <summary>The eight kinds of things that make a stable a home, tinted by the horse's colours.</summary>
static partial class Decorations
{
    public const int Kinds = 8;

    /// <summary>Who lives with whom.</summary>
    public static readonly IReadOnlyDictionary<string, string> FriendOf = new Dictionary<string, string>
    {
        [eCharacterId.LILY] = "Frog", [eCharacterId.CRIMSON] = "Fox", [eCharacterId.MAPLE] = "Squirrel",
        [eCharacterId.OAKHEART] = "Owl", [eCharacterId.ROSE] = "Ladybird",
        [eCharacterId.STAR_FLOWER] = "Firefly", [eCharacterId.THORN] = "Hedgehog",
        [eCharacterId.VIOLET] = "Moth", [eCharacterId.MINT] = "Penguin", [eCharacterId.ORCHID] = "Parrot",
    };

    static readonly Vector3 wood = Hex(0xB9794A), cream = Hex(0xFFF0D6), gold = Hex(Brush.Gold), ember = Hex(0xFFE27A);

    /// <summary>kind: 1 to 8.</summary>
    public static Shape Make(int kind, Vector3 ink, Vector3 pale, string friend) => kind switch
    {
        1 => Rug(ink, pale), 2 => Lantern(), 3 => Friends.Make(friend), 4 => MusicBox(ink, pale),
        5 => WindChime(ink, pale), 6 => Picture(ink, pale), 7 => Flowerpot(ink, pale), _ => Chest(ink)
    };

    static Shape Rug(Vector3 ink, Vector3 pale)
    {
        const int tassels = 20;
        var it = new Shape { Gloss = 0.25f };
        var tilt = V(0, 0.16f, 0.49f);                               // as flat as the floor is seen
        it.Dome(V(0, -0.02f, 0), V(0.52f, 0, 0), tilt, 0.02f,
            [(0.26f, pale, pale), (0.34f, ink, ink), (0.62f, pale, pale), (0.68f, cream, cream), (0.90f, ink, ink), (1, cream, cream * 0.9f)], 36);
        for (int i = 0; i < tassels; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / tassels);
            it.Lathe(V(0.52f * cos, -0.03f, 0) + tilt * sin, [(0, -0.03f, cream), (0.035f, 0, cream), (0, 0.035f, cream)], 7);
        }
        return it;
    }

    static Shape Lantern() => new Shape().Join(StableFront.Lantern(), Matrix4x4.CreateScale(1.05f) * Matrix4x4.CreateTranslation(0, -0.42f, 0));

    static Shape MusicBox(Vector3 ink, Vector3 pale)
    {
        var clay = new Clay { Gloss = 0.35f, Blend = 0.01f, Ink = ink };
        clay.Box(V(0, -0.20f, 0), V(0.36f, 0.17f, 0.25f), 0.04f);
        clay.Ink = pale;
        clay.Box(V(0, 0.10f, 0.24f), V(0.36f, 0.20f, 0.04f), 0.04f, Turn(-0.25f));
        var it = clay.Build(0.03f, 0.9f, 0.05f);
        it.Gloss = 0.7f;
        it.Slab(V(0, -0.04f, 0), V(0.37f, 0.018f, 0.26f), gold);
        it.Lathe(V(0, -0.03f, 0), [(0.12f, 0, gold), (0.10f, 0.03f, gold), (0.02f, 0.05f, gold), (0.02f, 0.10f, gold)], 14);
        it.Loft([V(0.37f, -0.2f, 0), V(0.48f, -0.2f, 0), V(0.48f, -0.10f, 0)], _ => 0.02f, _ => gold, 6, 6);
        return it.Blossom(V(0, 0.14f, -0.02f), V(0, 0.5f, -1), 0.17f, 6, ink, pale, gold);
    }
}
