using SkiaSharp;

namespace Velmora.Stage;

/// <summary>All that makes a stable one horse's own: what is seen through its door, the tree of which it is built, and the eight things, which show what the
/// voice says of them. Emblem: what marks them, a flower, flake or star. Sparks: what flies out of them. They are painted like the horse's mark, or like its
/// coat; rustic ones are of wood and clay.</summary>
abstract record Home(Outlook Garden, Vector3 Wood, (int petals, int ink, int edge, float broad) Emblem, (string spark, int low, int high) Sparks, Rug Rug,
    Func<Shape, Shape> Lantern, Friend Friend, MusicBox MusicBox, Chime Chime, (Action<SKCanvas, bool> paint, string sound) Painting,
    Func<Shape, Shape> Flowerpot, Chest Chest, bool IsLikeCoat = false, bool IsRustic = false)
{
    public static Home Of(Breed horse) => horse.Home();
}
