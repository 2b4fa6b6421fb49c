namespace Velmora;

/// <summary>Draws all its units as one mesh, which can fade in.</summary>
public abstract class MeshedBatchController<T> : BatchController<T> where T : class
{
    public const float DEFAULT_UNIT_DEPTH = 1000;

    protected MeshRenderer m_MeshRenderer = null!;
    protected static readonly List<(Mesh mesh, System.Numerics.Matrix4x4 matrix, System.Numerics.Vector2 uvOffset)> m_CombineInstances = [];
    protected bool m_IsFading;
    Material? fadingMaterial;
    Shader? m_TransparencyShader;
    Mesh? m_CombinationMesh;

    public Mesh CombinationMesh => m_CombinationMesh!;
    public Node MeshTransform => m_MeshRenderer.Node;
    protected Shader? TransparencyShader => m_TransparencyShader ??= Shader.Find(m_DrawingLimit.m_TransparencyShader ?? "");
    public virtual float FirstPropDepth => DepthOf(0);
    public virtual float LastPropDepth => DepthOf(m_InUse.Count - 1);

    float DepthOf(int unit) => m_InUse.Count == 0
        ? DEFAULT_UNIT_DEPTH
        : Node.Position.Z + (m_InUse[unit] is Component component ? component.Node.LocalPosition.Z : 0);

    public override void Initialize(Material sourceMaterial, Node parent, BatchControllerDrawingLimit drawingLimit)
    {
        base.Initialize(sourceMaterial, parent, drawingLimit);
        m_TransparencyShader = null;
        m_CombinationMesh ??= new Mesh { IsDynamic = true };
        m_MeshRenderer ??= Node.Add<MeshRenderer>();
        m_MeshRenderer.Mesh = m_CombinationMesh;
        m_MeshRenderer.SharedMaterial = sourceMaterial;
    }

    /// <summary>Replaces the combined mesh and returns the old one unchanged.</summary>
    protected Mesh SwapMesh(Mesh other)
    {
        var old = m_CombinationMesh!;
        m_MeshRenderer.Mesh = m_CombinationMesh = other;
        return old;
    }

    /// <summary>Rebuilds the combined mesh. Returns false if nothing has changed since the last time.</summary>
    public abstract bool Batch();

    public void EnableMesh(bool isEnabled)
    {
        if (MeshTransform.Active != isEnabled) MeshTransform.Active = isEnabled;
    }

    public void OnFadingStarted(float alphaStartRatio)
    {
        if (m_IsFading || m_MeshRenderer.SharedMaterial == null || !m_MeshRenderer.SharedMaterial.HasTint) return;
        SetFadingMaterial();
        m_IsFading = true;
        UpdateAlpha(alphaStartRatio);
    }

    protected virtual void SetFadingMaterial() => m_MeshRenderer.SharedMaterial = GetFadingMaterial(ref fadingMaterial);

    /// <summary>Keeps the copy for the next fade, as units keep appearing in the distance.</summary>
    protected Material GetFadingMaterial(ref Material? copy)
    {
        if (copy == null) copy = new Material(m_SourceMaterial!);
        else copy.CopyFrom(m_SourceMaterial!);
        if (TransparencyShader is { } shader) copy.Shader = shader;
        return copy;
    }

    public void UpdateAlpha(float ratio)
    {
        if (!m_IsFading) OnFadingStarted(ratio);
        if (!m_IsFading || m_SourceMaterial == null) return;
        var full = m_SourceMaterial.Tint;
        m_MeshRenderer.SharedMaterial!.Tint = full with { A = full.A * Math.Clamp(ratio, 0, 1) };
    }

    public void OnFadingDone()
    {
        if (!m_IsFading) return;
        m_IsFading = false;
        m_MeshRenderer.SharedMaterial = m_SourceMaterial;
    }

    public override void Clean()
    {
        base.Clean();
        m_CombineInstances.Clear();
        m_CombinationMesh?.Merge(m_CombineInstances);      // empties the mesh but keeps its capacity for the next props
        OnFadingDone();
    }

    protected override void OnDestroyed() => Destroy();

    public override void Destroy()
    {
        OnFadingDone();
        Destroy(fadingMaterial);
        fadingMaterial = null;
        base.Destroy();
        Destroy(m_CombinationMesh);
        m_CombinationMesh = null;
    }
}
