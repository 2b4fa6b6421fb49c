namespace Velmora;

/// <summary>Draws a few dozen props as one mesh.</summary>
public sealed class PropBatchController : MeshedBatchController<Prop>
{
    const float LodFadeDistance = 7;                              // meters over which the LOD meshes fade out
    static readonly Property depthBias = "_DepthBias";

    static readonly Stack<Prop> propPool = [];                    // shared, as all batches use the same props in turn
    static readonly Stack<Mesh> meshPool = [];                    // few LOD meshes fade out at the same time
    static PropBatchController() => Statics.OnReset(() =>
    {
        propPool.Clear();
        meshPool.Clear();
    });

    int m_TotalMeshCount;
    bool m_BatchModified, usesLod;
    float m_FadeDistance, m_TargetDepth, lodFadeLeft;
    MeshRenderer? lodRenderer;                                    // draws the LOD mesh over the full one
    Material? lodMaterial;

    public PropBatchController() => m_Pool = propPool;

    protected override string BatchName => "{0}_PropBatch";
    public bool IsFading => m_IsFading;
    public override float FirstPropDepth => m_InUse.Count == 0 ? DEFAULT_UNIT_DEPTH : m_InUse[0].LocalPosition.Z + Node.Position.Z;
    public override float LastPropDepth => m_InUse.Count == 0 ? DEFAULT_UNIT_DEPTH : m_InUse[^1].LocalPosition.Z + Node.Position.Z;
    internal int TotalMeshCount => m_TotalMeshCount;

    public override bool AddToBatch(Mesh sourceMesh, Vector3 spawnPosition, Prop.sTransform[]? propTransforms)
    {
        if (propTransforms == null) return false;
        m_BatchModified = true;
        FetchUnit().Initialize(Node, sourceMesh, spawnPosition, propTransforms);
        m_TotalMeshCount += propTransforms.Length;
        if (m_InUse.Count < m_BatchCountLimit && MathF.Abs(LastPropDepth - FirstPropDepth) <= m_BatchSizeLimit) return false;
        Batch();
        return true;
    }

    public override bool OnAddComplete() => m_InUse.Count > 0 && Batch();

    public override bool Batch()
    {
        if (!m_BatchModified) return false;
        m_CombineInstances.Clear();
        usesLod = IsBeyondLodDistance;
        foreach (var prop in m_InUse)
        {
            Mesh? lodMesh = null;
            if (usesLod) LodMeshes!.TryGetValue(prop.SourceMesh!, out lodMesh);
            for (int k = 0; k < prop.MeshTransforms.Count; k++)
                m_CombineInstances.Add((lodMesh ?? prop.SourceMesh!, prop.MeshTransforms[k], lodMesh == null ? prop.MeshUVs[k] : default));
        }
        m_CombineInstances.Sort(static (a, b) => a.matrix.M41.CompareTo(b.matrix.M41));    // left to right: parts outside the view are skipped
        CombinationMesh.Merge(m_CombineInstances);
        m_CombineInstances.Clear();
        m_BatchModified = false;
        return true;
    }

    bool IsBeyondLodDistance => LodMeshes is { Count: > 0 } && FirstPropDepth - FrameUpdateVariables.CenteredPosition.Z > LodDistance;

    /// <summary>Switches to the full meshes when the rider comes near. Returns true if that happened now.</summary>
    public bool UpdateLod()
    {
        if (!usesLod || IsBeyondLodDistance) return false;
        if (!m_IsFading && TransparencyShader != null) StartLodFade();
        m_BatchModified = true;
        return Batch();
    }

    // Fades the LOD mesh out over the full one, or all trees of the batch would jump.
    void StartLodFade()
    {
        EndLodFade();
        lodRenderer ??= new Node("Simple", Node).Add<MeshRenderer>();
        lodRenderer.SharedMaterial = GetFadingMaterial(ref lodMaterial);
        lodMaterial!.Set(depthBias, 0.01f);
        lodRenderer.Mesh = SwapMesh(meshPool.TryPop(out var free) ? free : new Mesh { IsDynamic = true });
        lodRenderer.Enabled = true;
        lodFadeLeft = LodFadeDistance;
    }

    void UpdateLodFade()
    {
        if (lodFadeLeft <= 0) return;
        lodFadeLeft -= FrameUpdateVariables.DeltaMovement.Length();
        if (lodFadeLeft <= 0) EndLodFade();
        else lodMaterial!.Tint = m_SourceMaterial!.Tint with { A = lodFadeLeft / LodFadeDistance };
    }

    void EndLodFade()
    {
        lodFadeLeft = 0;
        if (lodRenderer is not { Exists: true, Mesh: { } mesh }) return;
        lodRenderer.Enabled = false;
        lodRenderer.Mesh = null;
        m_CombineInstances.Clear();
        mesh.Merge(m_CombineInstances);
        meshPool.Push(mesh);
    }

    /// <summary>Fades in until the rider is so near that the first prop is at the threshold.</summary>
    public void StartFadingIn(float visibilityThreshold)
    {
        Node.Active = true;
        float rider = FrameUpdateVariables.CenteredPosition.Z;
        m_FadeDistance = FirstPropDepth - (rider + visibilityThreshold);
        m_TargetDepth = rider + m_FadeDistance;
        if (m_FadeDistance > 0) OnFadingStarted(0);
    }

    public bool UpdateFading()
    {
        UpdateLodFade();
        if (!m_IsFading) return false;
        float left = m_TargetDepth - FrameUpdateVariables.CenteredPosition.Z;
        UpdateAlpha(left <= 0 ? 1 : 1 - left / m_FadeDistance);
        if (left <= 0) OnFadingDone();
        return m_IsFading;
    }

    public override void Clean()
    {
        EndLodFade();
        base.Clean();
        m_TotalMeshCount = 0;
        m_BatchModified = false;
    }

    public override void Destroy()
    {
        EndLodFade();
        Destroy(lodMaterial);
        lodMaterial = null;
        base.Destroy();
    }

    protected override Prop CreateUnit() => new();
    protected override void CleanUnit(Prop unit) => unit.Clean();
}
