using Vorel.Types;

namespace Velmora.Stage;

/// <summary>A kind of prop that grows or lies beside the road.</summary>
sealed record SceneryProp(string Name, Func<MeshBuilder> Make)
{
    /// <summary>Trees have a leaf texture, the rest is plain. Grass has a material of its own, because its draw distance is shorter.</summary>
    public SceneryMaterial Material { get; init; } = SceneryMaterial.Plain;
    public float Size { get; init; } = 1;

    /// <summary>A cheaper mesh for the distance. The switch must not be visible.</summary>
    public Func<MeshBuilder>? Lod { get => field ?? (LodCellSize > 0 ? () => Make().ClusterVertices(LodCellSize) : null); init; }

    /// <summary>Alternative to Lod: the same mesh, with vertices merged that are closer together than this.</summary>
    public float LodCellSize { get; init; }

    public float ShadowRadius { get; init; }

    /// <summary>Minimum distance to other trunks; 0 = crowns may overlap.</summary>
    public float Spacing { get; init; }

    /// <summary>Maximum height difference in its cell, as a fraction of the greatest one of the ground.</summary>
    public float MaxSlope { get; init; } = 0.5f;
    public PlacementKind Placement { get; init; }
    public MinMaxFloat HangHeight { get; init; }

    public enum PlacementKind { Anywhere, InRows, AlongTheEdge, Hanging }
}

enum SceneryMaterial { Leafy, Plain, Grass }
