namespace Velmora;

/// <summary>Draw distance, the additional distance over which units fade in, and the shader for fading. A depth of 0 = always drawn.</summary>
[Record]
public struct BatchControllerDrawingLimit(float worldDepth, float fadeDistance, string transparencyShader)
{
    [Stored] public float m_WorldDepth = worldDepth;
    [Stored] public float m_FadeDistance = fadeDistance;
    [Stored] public string m_TransparencyShader = transparencyShader;

    public readonly float VisibilityThreshold => m_WorldDepth;
    public readonly float FadeDistance => m_FadeDistance;
    public readonly string TransparencyShader => m_TransparencyShader;
    public readonly bool IsEnabled => m_WorldDepth > 0;
}

/// <summary>Keeps the units in use, nearest first, and a pool of free ones. All share one material.</summary>
public abstract class BatchController<T> : Component where T : class
{
    public const int DEFAULT_COUNT_LIMIT = 32;
    public const float DEFAULT_SIZE_LIMIT = 400;

    protected Material? m_SourceMaterial;
    protected readonly List<T> m_InUse = new(DEFAULT_COUNT_LIMIT);
    protected BatchControllerDrawingLimit m_DrawingLimit;
    protected float m_BatchCountLimit = DEFAULT_COUNT_LIMIT, m_BatchSizeLimit = DEFAULT_SIZE_LIMIT;
    protected Stack<T> m_Pool = new(DEFAULT_COUNT_LIMIT);

    /// <summary>Simplified versions of some meshes, for props beyond LodDistance.</summary>
    protected internal Dictionary<Mesh, Mesh>? LodMeshes;
    protected internal float LodDistance;

    /// <summary>Format of the node's name; {0} is the name of the material.</summary>
    protected virtual string BatchName => "{0}_BatchController";
    public float VisibilityDistance => m_DrawingLimit.m_WorldDepth + m_DrawingLimit.m_FadeDistance;
    internal IReadOnlyList<T> InUse => m_InUse;

    public virtual void Initialize(Material sourceMaterial, Node parent, BatchControllerDrawingLimit drawingLimit)
    {
        m_SourceMaterial = sourceMaterial;
        Node.Name = string.Format(BatchName, sourceMaterial.Name);
        Node.SetParent(parent);
        Node.LocalPosition = default;
        Node.LocalAngles = default;
        Node.LocalScale = System.Numerics.Vector3.One;
        m_DrawingLimit = drawingLimit;
    }

    public void SetBatchingLimits(float maxCount, float maxSize)
    {
        m_BatchCountLimit = maxCount;
        m_BatchSizeLimit = maxSize;
    }

    /// <summary>Returns true if this closed a unit; in BatchingAnchor, if there was anything to add.</summary>
    public abstract bool AddToBatch(Mesh sourceMesh, System.Numerics.Vector3 spawnPosition, Prop.sTransform[]? propTransforms);
    public abstract bool OnAddComplete();
    protected abstract T CreateUnit();
    protected abstract void CleanUnit(T unit);
    public virtual void UpdateBatch() { }
    public virtual bool CheckBatchLimits(Node repoolingLimit) => false;

    public T FetchUnit()
    {
        var unit = QueryPool();
        m_InUse.Add(unit);
        if (unit is Component component) component.Node.Active = true;
        return unit;
    }

    public void ReleaseUnit(T unit)
    {
        Repool(unit);
        m_InUse.Remove(unit);
        if (unit is Component component) component.Node.Active = false;
    }

    public void ReleaseAll()
    {
        foreach (var unit in m_InUse)
        {
            Repool(unit);
            if (unit is Component component) component.Node.Active = false;
        }
        m_InUse.Clear();
    }

    public T QueryPool() => m_Pool.TryPop(out var unit) ? unit : CreateUnit();

    public void Repool(T unit)
    {
        CleanUnit(unit);
        m_Pool.Push(unit);
    }

    public virtual void Clean() => ReleaseAll();
    public virtual void Destroy() => m_SourceMaterial = null;
}
