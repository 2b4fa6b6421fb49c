using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Everything that makes a stable one horse's own: the view through its door, the wood it is built of, and the eight decorations, which
/// match what the voice says about them. Emblem: the flower, flake or star that marks them. Sparks: the particles that fly out of them.
/// The decorations have the color of the horse's mark, or of its coat; rustic ones are of wood and clay.</summary>
abstract record Home(GardenLook Garden, Vector3 WoodColor, (int petals, int color, int edgeColor, float petalWidth) Emblem,
    (string spark, int minColor, int maxColor) Sparks, Rug Rug,
    Func<MeshBuilder, MeshBuilder> Lantern, Friend Friend, MusicBox MusicBox, Chime Chime, (Action<SKCanvas, bool> paint, string sound) Painting,
    Func<MeshBuilder, MeshBuilder> Flowerpot, Chest Chest, bool IsLikeCoat = false, bool IsRustic = false)
{
    public static Home Of(Breed horse) => horse.Home();
}
