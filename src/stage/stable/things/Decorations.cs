using SkiaSharp;

namespace Velmora.Stage;

/// <summary>The eight kinds of things that make a stable a home. Every horse has its own of each kind, and they show what the voice says of them.</summary>
static class Decorations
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

    /// <summary>These look different after a tap: boxes open, and in a painting something happens.</summary>
    public static bool Wakes(int kind) => kind is 4 or 6 or 8;

    /// <summary>kind: 1 to 8; size: how wide and high a thing is at most.</summary>
    public static void Draw(SKCanvas canvas, Breed horse, int kind, bool isAwake, float size)
    {
        if (kind == 1) Rugs.Draw(canvas, horse, size);
        else Portrait.Draw(canvas, Make(horse, kind, isAwake), 0, 0, size);
        if (kind == 6) Paintings.Draw(canvas, horse, isAwake, size);
    }

    /// <summary>All but the rug.</summary>
    public static Shape Make(Breed horse, int kind, bool isAwake = false) => kind switch
    {
        2 => Lanterns.Make(horse), 3 => Friends.Make(FriendOf[horse.Id]), 4 => MusicBoxes.Make(horse, isAwake), 5 => Chimes.Make(horse),
        6 => Paintings.Frame(horse), 7 => Flowerpots.Make(horse), _ => Chests.Make(horse, isAwake)
    };
}

/// <summary>What marks a horse's things as its own: its colours, and a flower, flake or star.</summary>
static class Emblem
{
    static readonly Dictionary<string, (int petals, int ink, int edge, float broad)> looks = new()
    {
        ["LILY"] = (6, 0xFFB0CC, 0xFFFFFF, 0.27f), ["CRIMSON"] = (7, 0xFFD24A, 0xFF6A2A, 0.30f), ["MAPLE"] = (5, 0xFFB04A, 0xE8602A, 0.40f),
        ["OAKHEART"] = (4, 0x7FAE4A, 0xC8F06A, 0.46f), ["ROSE"] = (8, 0xD93A66, 0xFF9AB0, 0.60f), ["STAR_FLOWER"] = (5, 0xFFE27A, 0xFFFFFF, 0.34f),
        ["THORN"] = (5, 0x5FA84A, 0xB8F07A, 0.24f), ["VIOLET"] = (5, 0x5B3FB5, 0xC9B0FF, 0.55f), ["MINT"] = (6, 0xBFF0FF, 0xFFFFFF, 0.16f),
        ["ORCHID"] = (5, 0xC83AA8, 0xFFC8F4, 0.62f),
    };

    public static Vector3 Ink(Breed horse) => horse.Id is "CRIMSON" or "STAR_FLOWER" ? horse.Coat : Mix(horse.Mark, horse.Hair, 0.25f);
    public static Vector3 Pale(Breed horse) => Mix(horse.Pale, Vector3.One, 0.3f);

    public static Shape Mark(this Shape on, Breed horse, Vector3 at, float radius, Vector3? ahead = null)
    {
        var (petals, ink, edge, broad) = looks[horse.Id];
        return on.Blossom(at, ahead ?? V(0, 0.15f, -1), radius, petals, Hex(ink), Hex(edge), Hex(Brush.Gold), 0.3f, broad);
    }
}
