namespace Velmora;

/// <summary>A few dozen props as one mesh.</summary>
public sealed class PropBatchController : MeshedBatchController<Prop>
{
    const float FormLeaves = 7;                                   // metres on which the simple forms fade away
    static readonly Property nearer = "_Nearer";

    static readonly Stack<Prop> spare = [];                       // all units plant the same props in turn
    static readonly Stack<Mesh> spareMeshes = [];                 // few forms leave at the same time
    static PropBatchController() => Statics.OnReset(() =>
    {
        spare.Clear();
        spareMeshes.Clear();
    });

    int m_TotalMeshCount;
    bool m_BatchModified, isFar;
    float m_FadeDistance, m_TargetDepth, formLeft;
    MeshRenderer? form;                                           // the simple one, over the full one
    Material? formPaint;

    public PropBatchController() => m_Pool = spare;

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
        isFar = IsFar;
        foreach (var prop in m_InUse)
        {
            Mesh? simple = null;
            if (isFar) FarMeshes!.TryGetValue(prop.SourceMesh!, out simple);
            for (int k = 0; k < prop.MeshTransforms.Count; k++)
                m_CombineInstances.Add((simple ?? prop.SourceMesh!, prop.MeshTransforms[k], simple == null ? prop.MeshUVs[k] : default));
        }
        m_CombineInstances.Sort(static (a, b) => a.place.M41.CompareTo(b.place.M41));      // from left to right: what stands beside the picture is left out
        CombinationMesh.Merge(m_CombineInstances);
        m_CombineInstances.Clear();
        m_BatchModified = false;
        return true;
    }

    bool IsFar => FarMeshes is { Count: > 0 } && FirstPropDepth - FrameUpdateVariables.CenteredPosition.Z > DetailDepth;

    /// <summary>Takes the full forms when the rider comes near; true when that was now.</summary>
    public bool UpdateDetail()
    {
        if (!isFar || IsFar) return false;
        if (!m_IsFading && TransparencyShader != null) KeepForm();
        m_BatchModified = true;
        return Batch();
    }

    // It fades away over the full form, or all trees of the unit would jump.
    void KeepForm()
    {
        EndForm();
        form ??= new Node("Simple", Node).Add<MeshRenderer>();
        form.SharedMaterial = Fading(ref formPaint);
        formPaint!.Set(nearer, 0.01f);
        form.Mesh = Exchange(spareMeshes.TryPop(out var free) ? free : new Mesh { IsDynamic = true });
        form.Enabled = true;
        formLeft = FormLeaves;
    }

    void FadeForm()
    {
        if (formLeft <= 0) return;
        formLeft -= FrameUpdateVariables.DeltaMovement.Length();
        if (formLeft <= 0) EndForm();
        else formPaint!.Tint = m_SourceMaterial!.Tint with { A = formLeft / FormLeaves };
    }

    void EndForm()
    {
        formLeft = 0;
        if (form is not { Exists: true, Mesh: { } mesh }) return;
        form.Enabled = false;
        form.Mesh = null;
        m_CombineInstances.Clear();
        mesh.Merge(m_CombineInstances);
        spareMeshes.Push(mesh);
    }

    /// <summary>From nothing to full, until the rider is so near that the first prop stands at the threshold.</summary>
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
        FadeForm();
        if (!m_IsFading) return false;
        float left = m_TargetDepth - FrameUpdateVariables.CenteredPosition.Z;
        UpdateAlpha(left <= 0 ? 1 : 1 - left / m_FadeDistance);
        if (left <= 0) OnFadingDone();
        return m_IsFading;
    }

    public override void Clean()
    {
        EndForm();
        base.Clean();
        m_TotalMeshCount = 0;
        m_BatchModified = false;
    }

    public override void Destroy()
    {
        EndForm();
        Destroy(formPaint);
        formPaint = null;
        base.Destroy();
    }

    protected override Prop CreateUnit() => new();
    protected override void CleanUnit(Prop unit) => unit.Clean();
}
