using SkiaSharp;

namespace Velmora.Stage;

/// <summary>The kinds of decorations: 1 rug, 2 lantern, 3 friend, 4 music box, 5 wind chime, 6 painting, 7 flowerpot, 8 chest. Every horse has its own.</summary>
static class Decorations
{
    public const int KindCount = 8;

    /// <summary>Whether the kind looks different after a tap: boxes open, and something happens in a painting.</summary>
    public static bool HasAwakeSprite(int kind) => kind is 4 or 6 or 8;

    /// <summary>kind: 1 to 8; size: the largest width and height.</summary>
    public static void Draw(SKCanvas canvas, Breed horse, int kind, bool isAwake, float size)
    {
        if (kind == 1) Rugs.Draw(canvas, horse, size);
        else Portrait.Draw(canvas, Make(horse, kind, isAwake), 0, 0, size);
        if (kind == 6) Paintings.Draw(canvas, horse, isAwake, size);
    }

    /// <summary>Every kind except the rug.</summary>
    public static MeshBuilder Make(Breed horse, int kind, bool isAwake = false) => kind switch
    {
        2 => Lanterns.Make(horse), 3 => Friends.Make(Home.Of(horse).Friend), 4 => MusicBoxes.Make(horse, isAwake), 5 => Chimes.Make(horse),
        6 => Paintings.Frame(horse), 7 => Flowerpots.Make(horse), _ => Chests.Make(horse, isAwake)
    };
}

/// <summary>Marks the decorations of a horse by its colors, and by a flower, flake or star.</summary>
static class Emblem
{
    public static Vector3 ColorOf(Breed horse) => Home.Of(horse).IsLikeCoat ? horse.CoatColor : Mix(horse.MarkColor, horse.HairColor, 0.25f);
    public static Vector3 PaleColorOf(Breed horse) => Mix(horse.PaleColor, Vector3.One, 0.3f);

    public static MeshBuilder AddEmblem(this MeshBuilder mesh, Breed horse, Vector3 at, float radius, Vector3? forward = null)
    {
        var (petals, color, edgeColor, petalWidth) = Home.Of(horse).Emblem;
        return mesh.Blossom(at, forward ?? V(0, 0.15f, -1), radius, petals, Hex(color), Hex(edgeColor), Hex(Paints.Gold), 0.3f, petalWidth);
    }
}
