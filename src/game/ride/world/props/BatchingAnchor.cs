namespace Velmora;

/// <summary>All props of one material. One unit is open for new props. Units too far
/// ahead are hidden until they fade in; those left behind return to the pool.</summary>
public sealed class BatchingAnchor : BatchController<PropBatchController>
{
    static readonly Stack<PropBatchController> unitPool = [];     // from previous biomes
    static Node? poolParent;                                      // holds the pooled units
    static readonly List<PropBatchController> controllersToRelease = [];

    static BatchingAnchor() => Statics.OnReset(() =>
    {
        unitPool.Clear();
        poolParent = null;
    });

    protected override string BatchName => "{0}_BatchAnchor";
    public PropBatchController CurrentBatch => m_InUse.Count > 0 ? m_InUse[^1] : FetchUnit();

    public override bool AddToBatch(Mesh sourceMesh, Vector3 spawnPosition, Prop.sTransform[]? propTransforms)
    {
        if (propTransforms == null) return false;
        if (CurrentBatch.AddToBatch(sourceMesh, spawnPosition, propTransforms)) FetchUnit();
        if (!m_DrawingLimit.IsEnabled) return true;
        var unit = CurrentBatch;
        if (VisibilityDistance < unit.FirstPropDepth - FrameUpdateVariables.CenteredPosition.Z)
        {
            if (unit.Node.Active) unit.Node.Active = false;
        }
        else if (m_DrawingLimit.FadeDistance > 0 && !unit.IsFading) unit.StartFadingIn(m_DrawingLimit.VisibilityThreshold);
        return true;
    }

    public override bool OnAddComplete() => CurrentBatch.OnAddComplete();

    public override void UpdateBatch()
    {
        bool mayRefine = true;      // one per frame, to avoid a frame drop
        for (int i = m_InUse.Count - 1; i >= 0; i--)
        {
            if (!m_InUse[i].Node.Active) continue;
            m_InUse[i].UpdateFading();
            if (mayRefine && m_InUse[i].UpdateLod()) mayRefine = false;
        }
    }

    public override bool CheckBatchLimits(Node repoolingLimit)
    {
        float limit = repoolingLimit.Position.Z, rider = FrameUpdateVariables.CenteredPosition.Z;
        bool isChecking = true;
        foreach (var unit in m_InUse)
        {
            if (!unit.Node.Active)
            {
                if (!m_DrawingLimit.IsEnabled) break;
                if (unit.FirstPropDepth - rider < VisibilityDistance) unit.StartFadingIn(m_DrawingLimit.VisibilityThreshold);
            }
            else if (isChecking)
            {
                if (unit.LastPropDepth <= limit) controllersToRelease.Add(unit);
                else if (m_DrawingLimit.IsEnabled) isChecking = false;
                else break;
            }
        }
        foreach (var unit in controllersToRelease) ReleaseUnit(unit);
        bool hasReleased = controllersToRelease.Count > 0;
        controllersToRelease.Clear();
        return hasReleased;
    }

    protected override PropBatchController CreateUnit()
    {
        if (!unitPool.TryPop(out var unit)) unit = new Node().Add<PropBatchController>();
        unit.Initialize(m_SourceMaterial!, Node, m_DrawingLimit);
        unit.SetBatchingLimits(m_BatchCountLimit, m_BatchSizeLimit);
        unit.LodMeshes = LodMeshes ??= [];
        unit.LodDistance = LodDistance;
        return unit;
    }

    protected override void CleanUnit(PropBatchController unit) => unit.Clean();

    /// <summary>Keeps the units for the next biome, even across rides.</summary>
    public override void Destroy()
    {
        ReleaseAll();
        if (poolParent is not { Exists: true })
        {
            poolParent = new("Resting props") { Active = false };
            poolParent.Persist();
        }
        while (m_Pool.TryPop(out var unit))
        {
            unit.Node.SetParent(poolParent, keepWorld: false);
            unitPool.Push(unit);
        }
        base.Destroy();
    }
}
