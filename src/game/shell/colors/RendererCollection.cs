namespace Velmora;

/// <summary>Tints a group of renderers together. Each of their materials is copied once, so that other users of it keep their color.</summary>
public class RendererCollection : Component
{
    public const string IGNORED_RENDERER_TAG = "IgnoreRendererCollection";

    [Stored] public bool m_IncludeChildren = true;
    [Stored] public bool m_PreserveAlpha;
    [Stored] public float m_ColorChangeRatio = 1;

    readonly List<Renderer> m_Renderers = [];
    protected readonly OrderedDictionary<Material, Material> m_DuplicateMaterials = [];
    protected readonly Dictionary<Material, Color> m_OriginalMaterialColors = [];
    protected readonly Dictionary<Material, Color> m_FadeStartMaterialColors = [];
    protected bool m_HasNullMaterialInstance;
    bool m_IsInitialized;
    readonly List<Material> m_MaterialKeysNoLongerInUse = [];
    readonly List<Material> m_DuplicateMaterialValues = [];

    public bool IncludeChildren { get => m_IncludeChildren; set => m_IncludeChildren = value; }
    public IReadOnlyList<Material> DuplicateMaterials => m_DuplicateMaterialValues;
    protected List<Material> Duplicates => m_DuplicateMaterialValues;      // a List, as enumerating the interface allocates

    public IReadOnlyList<Renderer> Renderers
    {
        get
        {
            Initialize();
            return m_Renderers;
        }
    }

    protected override void OnDestroyed() => Clean();

    public virtual void Initialize()
    {
        if (m_IsInitialized) return;
        m_IsInitialized = true;
        UpdateMaterialsList();
    }

    void GetRenderers()
    {
        m_Renderers.Clear();
        if (m_IncludeChildren) Node.FindAll(m_Renderers, includeInactive: true);
        else
            foreach (var component in Node.Components)
                if (component is Renderer renderer) m_Renderers.Add(renderer);
        m_Renderers.RemoveAll(static it => it.SharedMaterial == null || !it.SharedMaterial.HasTint || it.Node.Tag == IGNORED_RENDERER_TAG);
    }

    public virtual void UpdateMaterialsList()
    {
        GetRenderers();
        m_MaterialKeysNoLongerInUse.AddRange(m_DuplicateMaterials.Keys);
        foreach (var renderer in m_Renderers)
        {
            var slots = renderer.SharedMaterials;
            for (int i = 0; i < slots.Length; i++)
                if (slots[i] is { Exists: true } material) slots[i] = CopyOf(material);
            renderer.SharedMaterials = slots;
        }
        foreach (var unused in m_MaterialKeysNoLongerInUse)
        {
            var copy = m_DuplicateMaterials[unused];
            CleanUnusedDuplicates(copy);
            Destroy(copy);
            m_DuplicateMaterials.Remove(unused);
        }
        m_MaterialKeysNoLongerInUse.Clear();
        OnMaterialCollectionModified();
    }

    Material CopyOf(Material material)
    {
        foreach (var (source, known) in m_DuplicateMaterials)
        {
            if (source != material && known != material) continue;
            m_MaterialKeysNoLongerInUse.Remove(source);
            return known;
        }
        var copy = new Material(material) { Name = material.Name + " (RendererCollection)" };
        m_DuplicateMaterials.Add(material, copy);
        m_OriginalMaterialColors[copy] = material.Tint;
        return copy;
    }

    protected virtual void CleanUnusedDuplicates(Material material) => m_OriginalMaterialColors.Remove(material);

    public void InitializeFadeStartColors()
    {
        m_FadeStartMaterialColors.Clear();
        foreach (var copy in m_DuplicateMaterialValues)
            if (StillExists(copy)) m_FadeStartMaterialColors[copy] = copy.Tint;
        CleanNullDuplicates();
    }

    public void LerpToTargetColor(Color target, float ratio)
    {
        foreach (var copy in m_DuplicateMaterialValues)
            if (StillExists(copy)) Lerp(copy, Color.Lerp(OriginalColorOf(copy), target, m_ColorChangeRatio), ratio);
        CleanNullDuplicates();
    }

    public void LerpToOriginalColor(float ratio)
    {
        foreach (var copy in m_DuplicateMaterialValues)
            if (StillExists(copy)) Lerp(copy, OriginalColorOf(copy), ratio);
        CleanNullDuplicates();
    }

    Color OriginalColorOf(Material copy) => m_OriginalMaterialColors.GetValueOrDefault(copy, new(1, 1, 1));

    void Lerp(Material copy, Color target, float ratio)
    {
        var mixed = Color.Lerp(m_FadeStartMaterialColors.TryGetValue(copy, out var start) ? start : new(1, 1, 1), target, ratio);
        copy.Tint = m_PreserveAlpha ? mixed with { A = copy.Tint.A } : mixed;
    }

    protected bool StillExists(Material copy)
    {
        m_HasNullMaterialInstance |= !copy.Exists;
        return copy.Exists;
    }

    protected void CleanNullDuplicates()
    {
        if (!m_HasNullMaterialInstance) return;
        m_HasNullMaterialInstance = false;
        Log.Warning(Node.Name + " is removing null materials from RendererCollection.");
        for (int i = m_DuplicateMaterials.Count - 1; i >= 0; i--)
            if (!m_DuplicateMaterials.GetAt(i).Value.Exists) m_DuplicateMaterials.RemoveAt(i);
        OnMaterialCollectionModified();
    }

    protected void OnMaterialCollectionModified()
    {
        m_DuplicateMaterialValues.Clear();
        foreach (var copy in m_DuplicateMaterials.Values) m_DuplicateMaterialValues.Add(copy);
    }

    public virtual void Clean()
    {
        m_OriginalMaterialColors.Clear();
        m_FadeStartMaterialColors.Clear();
        foreach (var copy in m_DuplicateMaterials.Values) Destroy(copy);
        m_DuplicateMaterials.Clear();
        OnMaterialCollectionModified();
    }
}
