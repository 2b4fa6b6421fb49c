using Vorel.Types;

namespace Velmora;

/// <summary>A prop that hangs somewhere above the ground.</summary>
public sealed class HangingPropAssetManager : PropAssetManager
{
    [Stored] public MinMaxFloat m_VerticalOffset;

    protected override Vector3 CreateOffset() => base.CreateOffset() + new Vector3(0, m_VerticalOffset.GetRandomValue(), 0);
}

/// <summary>Places several copies in each cell, for grass. Weaker machines get fewer, spread wider.</summary>
public sealed class MultiPropAssetManager : PropAssetManager
{
    const float OPTIMIZED_DENSITY_MODIFIER = 0.5f;

    [Stored] public int m_SideDensity = 1, m_DepthDensity = 1;

    protected override Vector3 SetOffsetRanges()
    {
        var cell = new Vector3(m_UnitDimension.X / m_SideDensity, 0, m_UnitDimension.Y / m_DepthDensity);
        m_OffsetRange = new(m_HorizontalOffsetRange * (cell.X * 0.5f - EPSILON), cell.Z * 0.5f - EPSILON);
        return cell;
    }

    protected override void PopulateMeshPositions(Vector3 point)
    {
        for (int i = 0; i < m_DepthDensity; i++)
            for (int j = 0; j < m_SideDensity; j++) AddToMeshPositions(new(point.X * (j + 0.5f), 0, point.Z * (i + 0.5f)));
    }

    public override void HighEndOptimization()
    {
        m_SideDensity = Math.Max(1, m_SideDensity);
        m_DepthDensity = Math.Max(1, m_DepthDensity);
    }

    public override void MidEndOptimization()
    {
        m_SideDensity = Math.Max(1, m_SideDensity);
        m_DepthDensity = ReduceDensity(m_DepthDensity);
    }

    public override void LowEndOptimization()
    {
        m_SideDensity = ReduceDensity(m_SideDensity);
        m_DepthDensity = ReduceDensity(m_DepthDensity);
        m_HorizontalOffsetRange /= OPTIMIZED_DENSITY_MODIFIER;
    }

    static int ReduceDensity(int density) => Math.Max(1, (int)MathF.Floor(OPTIMIZED_DENSITY_MODIFIER * density));
}

/// <summary>A piece of wall at the cell's corner. Its texture continues where the piece below ended.</summary>
public sealed class WallPropAssetManager : PropAssetManager
{
    protected override void PopulateMeshPositions(Vector3 point) => AddToMeshPositions(Vector3.Zero);

    protected override Prop.sTransform AdjustTransform(in PropAssetParameters propParams, Prop.sTransform transform)
    {
        if (m_MeshRenderer == null) return transform;
        float rise = propParams.m_SpawnPosition.Y / m_MeshRenderer.Node.LocalScale.Y;
        transform.UVs = new(0, rise - MathF.Truncate(rise));
        return transform;
    }
}
