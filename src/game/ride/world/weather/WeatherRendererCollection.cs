namespace Velmora;

/// <summary>Renderers that are tinted by weather and time of day. Some are also desaturated or brightened.</summary>
public class WeatherRendererCollection : RendererCollection
{
    protected static readonly Property ADDITIVE_RATIO_PROPERTY = "_AdditiveRatio", DESATURATION_RATIO_PROPERTY = "_DesaturationRatio";

    protected readonly record struct ColorRatios(float AdditiveRatio, float DesaturationRatio);

    [Stored] public bool m_UseAdditiveColor;

    readonly Dictionary<Material, ColorRatios> m_OriginalMaterialColorRatios = [], m_FadeStartMaterialColorRatios = [];

    public bool UseAdditiveColor => m_UseAdditiveColor;

    public override void UpdateMaterialsList()
    {
        base.UpdateMaterialsList();
        RecordOriginalRatios();
    }

    protected void RecordOriginalRatios() => Record(m_OriginalMaterialColorRatios);

    void Record(Dictionary<Material, ColorRatios> into)
    {
        into.Clear();
        foreach (var copy in Duplicates)
            if (StillExists(copy) && HasRatios(copy)) into[copy] = new(copy.GetFloat(ADDITIVE_RATIO_PROPERTY), copy.GetFloat(DESATURATION_RATIO_PROPERTY));
    }

    static bool HasRatios(Material material) => material.Has(ADDITIVE_RATIO_PROPERTY) && material.Has(DESATURATION_RATIO_PROPERTY);

    public void InitializeFadeStartAdditiveRatios()
    {
        Record(m_FadeStartMaterialColorRatios);
        CleanNullDuplicates();
    }

    public void LerpToTargetAdditiveRatio(float additiveRatio, float desaturationRatio, float lerpRatio)
    {
        foreach (var copy in Duplicates)
            if (StillExists(copy) && HasRatios(copy)) Lerp(copy, new(additiveRatio, desaturationRatio), lerpRatio);
        CleanNullDuplicates();
    }

    public void LerpToOriginalAdditiveRatio(float lerpRatio)
    {
        foreach (var copy in Duplicates)
            if (StillExists(copy) && m_OriginalMaterialColorRatios.TryGetValue(copy, out var original)) Lerp(copy, original, lerpRatio);
        CleanNullDuplicates();
    }

    void Lerp(Material copy, ColorRatios target, float ratio)
    {
        var start = m_FadeStartMaterialColorRatios.GetValueOrDefault(copy);
        copy.Set(ADDITIVE_RATIO_PROPERTY, Maths.Lerp(start.AdditiveRatio, target.AdditiveRatio, ratio));
        copy.Set(DESATURATION_RATIO_PROPERTY, Maths.Lerp(start.DesaturationRatio, target.DesaturationRatio, ratio));
    }

    protected override void CleanUnusedDuplicates(Material material)
    {
        base.CleanUnusedDuplicates(material);
        m_OriginalMaterialColorRatios.Remove(material);
        m_FadeStartMaterialColorRatios.Remove(material);
    }

    public override void Clean()
    {
        m_OriginalMaterialColorRatios.Clear();
        m_FadeStartMaterialColorRatios.Clear();
        base.Clean();
    }
}

/// <summary>Same for scenery, whose batches already have their own material copies.</summary>
public sealed class SceneryRendererCollection : WeatherRendererCollection
{
    SceneryMaterialsManager? m_SceneryMaterials;

    public SceneryMaterialsManager? Scenery =>
        m_SceneryMaterials is not { Exists: true } ? m_SceneryMaterials = Node.Get<SceneryMaterialsManager>() : m_SceneryMaterials;

    public override void UpdateMaterialsList()
    {
        if (Scenery is { } scenery)
        {
            m_DuplicateMaterials.Clear();
            m_OriginalMaterialColors.Clear();
            foreach (var (original, batch) in scenery.BatchMaterials)
            {
                m_DuplicateMaterials[original] = batch.SharedMaterialCopy;
                m_OriginalMaterialColors[batch.SharedMaterialCopy] = batch.SharedMaterialCopy.Tint;
            }
        }
        OnMaterialCollectionModified();
        RecordOriginalRatios();
    }

    public override void Clean()
    {
        if (Scenery is { } scenery) scenery.ClearMaterials();
        base.Clean();
    }
}
