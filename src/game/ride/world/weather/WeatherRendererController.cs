namespace Velmora;

/// <summary>Tints everything affected by weather and time of day.</summary>
public sealed class WeatherRendererController : Component
{
    public enum eFadeState { FADE_TO_ORIGINAL, FADE_TO_TARGET, NONE }

    readonly List<WeatherRendererCollection> m_RendererCollections = [];
    eFadeState m_State = eFadeState.NONE;
    Color m_TargetColor;
    float m_TargetAdditiveRatio, m_TargetDesaturationRatio;

    public void GatherMutableRenderers()
    {
        m_RendererCollections.Clear();
        m_RendererCollections.AddRange(Node.FindEverywhere<WeatherRendererCollection>());
        foreach (var collection in m_RendererCollections) collection.Initialize();
    }

    public void BeginFadeToTargetColor(Color targetColor, float additiveRatio, float desaturationRatio)
    {
        (m_TargetColor, m_TargetAdditiveRatio, m_TargetDesaturationRatio) = (targetColor, additiveRatio, desaturationRatio);
        m_State = eFadeState.FADE_TO_TARGET;
        InitializeFade();
    }

    public void BeginFadeToOriginalColor()
    {
        m_State = eFadeState.FADE_TO_ORIGINAL;
        InitializeFade();
    }

    public void InitializeFade()
    {
        UpdateMaterials();
        foreach (var collection in m_RendererCollections)
        {
            collection.InitializeFadeStartColors();
            if (collection.UseAdditiveColor) collection.InitializeFadeStartAdditiveRatios();
        }
    }

    public void UpdateMaterials()
    {
        m_RendererCollections.RemoveAll(static it => !it.Exists);
        foreach (var collection in m_RendererCollections) collection.UpdateMaterialsList();
    }

    public void OnFadeUpdate(float ratio)
    {
        if (m_State == eFadeState.NONE) return;
        foreach (var collection in m_RendererCollections)
        {
            if (!collection.Exists) continue;
            if (m_State == eFadeState.FADE_TO_ORIGINAL)
            {
                collection.LerpToOriginalColor(ratio);
                if (collection.UseAdditiveColor) collection.LerpToOriginalAdditiveRatio(ratio);
            }
            else
            {
                collection.LerpToTargetColor(m_TargetColor, ratio);
                if (collection.UseAdditiveColor) collection.LerpToTargetAdditiveRatio(m_TargetAdditiveRatio, m_TargetDesaturationRatio, ratio);
            }
        }
    }

    public void Clean()
    {
        foreach (var collection in m_RendererCollections)
            if (collection.Exists) collection.Clean();
        m_RendererCollections.Clear();
    }
}
