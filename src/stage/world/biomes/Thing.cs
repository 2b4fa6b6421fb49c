using Vorel.Types;

namespace Velmora.Stage;

/// <summary>One kind of thing that grows or lies beside the road.</summary>
sealed record Thing(string Name, Func<Shape> Make)
{
    /// <summary>Trees wear painted leaves, the rest is plain; grass is a cloth of its own, because it ends nearer.</summary>
    public Cloth Cloth { get; init; } = Cloth.Plain;
    public float Size { get; init; } = 1;

    /// <summary>How it looks from far away, for less. It must not be seen to change.</summary>
    public Func<Shape>? Far { get => field ?? (Coarse > 0 ? () => Make().Coarser(Coarse) : null); init; }

    /// <summary>Or the same form, with corners nearer to each other than this made one.</summary>
    public float Coarse { get; init; }

    /// <summary>Radius of its pool of shade.</summary>
    public float Shade { get; init; }

    /// <summary>Distance to the next trunk that it keeps.</summary>
    public float Apart { get; init; }

    /// <summary>Share of the ground's greatest height that may lie below it.</summary>
    public float Steep { get; init; } = 0.5f;
    public Kind Stands { get; init; }
    public MinMaxFloat Hangs { get; init; }

    public enum Kind { Anywhere, InRows, AlongTheEdge, Hanging }
}

enum Cloth { Leafy, Plain, Grass }
