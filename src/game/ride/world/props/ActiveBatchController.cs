namespace Velmora;

/// <summary>Merges the meshes of its units once more, into a single one.</summary>
public sealed class ActiveBatchController : MeshedBatchController<PropBatchController>
{
    bool m_BatchModified;
    readonly List<PropBatchController> controllersToRelease = [];

    protected override string BatchName => "{0}_ActiveBatch";
    public PropBatchController CurrentBatch => m_InUse.Count > 0 ? m_InUse[^1] : FetchUnit();
    public override float FirstPropDepth => m_InUse.Count == 0 ? DEFAULT_UNIT_DEPTH : m_InUse[0].FirstPropDepth;
    public override float LastPropDepth => m_InUse.Count == 0 ? DEFAULT_UNIT_DEPTH : m_InUse[^1].LastPropDepth;

    public override bool AddToBatch(Mesh sourceMesh, Vector3 spawnPosition, Prop.sTransform[]? propTransforms)
    {
        m_BatchModified = true;
        if (!CurrentBatch.AddToBatch(sourceMesh, spawnPosition, propTransforms)) return false;
        if (m_InUse.Count < m_BatchCountLimit && LastPropDepth - FirstPropDepth < m_BatchSizeLimit)
        {
            FetchUnit();
            return false;
        }
        Batch();
        return true;
    }

    public override bool OnAddComplete() => m_InUse.Count > 0 && CurrentBatch.OnAddComplete() && Batch();

    public override bool CheckBatchLimits(Node repoolingLimit)
    {
        foreach (var unit in m_InUse)
        {
            if (unit.LastPropDepth > repoolingLimit.Position.Z) break;
            controllersToRelease.Add(unit);
        }
        if (controllersToRelease.Count == 0) return false;
        foreach (var unit in controllersToRelease) ReleaseUnit(unit);
        controllersToRelease.Clear();
        m_BatchModified = true;
        return Batch();
    }

    public override bool Batch()
    {
        if (!m_BatchModified) return false;
        m_CombineInstances.Clear();
        foreach (var unit in m_InUse)
        {
            var matrix = Matrix4x4.CreateScale(unit.Node.WorldScale) * Matrix4x4.CreateFromQuaternion(unit.Node.Rotation);
            matrix.Translation = unit.Node.LocalPosition;
            m_CombineInstances.Add((unit.CombinationMesh, matrix, default));
            unit.EnableMesh(false);
        }
        CombinationMesh.Merge(m_CombineInstances);
        m_CombineInstances.Clear();
        m_BatchModified = false;
        return true;
    }

    public override void Clean()
    {
        base.Clean();
        MeshTransform.Position = Vector3.Zero;
    }

    protected override PropBatchController CreateUnit()
    {
        var unit = new Node().Add<PropBatchController>();
        unit.Initialize(m_SourceMaterial!, Node, m_DrawingLimit);
        return unit;
    }

    protected override void CleanUnit(PropBatchController unit) => unit.Clean();
}
