using SkiaSharp;

namespace Velmora.Stage;

/// <summary>The eight kinds of things that make a stable a home. Every horse has its own of each kind, and they show what the voice says of them.</summary>
static class Decorations
{
    public const int Kinds = 8;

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
        2 => Lanterns.Make(horse), 3 => Friends.Make(Home.Of(horse).Friend), 4 => MusicBoxes.Make(horse, isAwake), 5 => Chimes.Make(horse),
        6 => Paintings.Frame(horse), 7 => Flowerpots.Make(horse), _ => Chests.Make(horse, isAwake)
    };
}

/// <summary>What marks a horse's things as its own: its colours, and a flower, flake or star.</summary>
static class Emblem
{
    public static Vector3 Ink(Breed horse) => Home.Of(horse).IsLikeCoat ? horse.Coat : Mix(horse.Mark, horse.Hair, 0.25f);
    public static Vector3 Pale(Breed horse) => Mix(horse.Pale, Vector3.One, 0.3f);

    public static Shape Mark(this Shape on, Breed horse, Vector3 at, float radius, Vector3? ahead = null)
    {
        var (petals, ink, edge, broad) = Home.Of(horse).Emblem;
        return on.Blossom(at, ahead ?? V(0, 0.15f, -1), radius, petals, Hex(ink), Hex(edge), Hex(Brush.Gold), 0.3f, broad);
    }
}
