using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>The brushes on the shelf. Sprites in m_ItemSprites share one material with many color ramps; a sprite's color selects its ramp.</summary>
public class BrushScollData : StableScrollData
{
    [Stored] public Material? m_RampMat;

    public override void Initialization(bool forceInitialized)
    {
        base.Initialization(forceInitialized);
        if (!forceInitialized) return;
        foreach (var item in ComponentList.OfType<BrushTrayDataItem>()) item.SetColourRamp(m_RampMat);
    }
}

/// <summary>One brush on the shelf.</summary>
public class BrushTrayDataItem : StableBaseTrayItem
{
    public const string MULTI_RAMP_PATH = "Vorel Works/Color Ramp Alpha Multi", RAMP_PROPERTY = "_RampTex", BRUSH_VALUE = "{0}_BrushSpeedMultiplier";
    public const int NUMBER_OF_RAMPS = 22, NUMBER_OF_RAMPS_PER_BRUSH = 3;
    const float Unset = -1;

    static Material? m_RampMaterial;
    static BrushTrayDataItem() => Statics.OnReset(() => m_RampMaterial = null);

    [Stored] public string m_BrushId = eBrushId.DEFAULT;
    [Stored] public int m_RampIndex;
    float m_CleaningMultiplierValue;

    public float CleaningMultiplierValue => m_CleaningMultiplierValue;
    public override string? ItemID { get => m_BrushId; set => m_BrushId = value ?? ""; }

    protected override void OnDestroyed() => m_RampMaterial = null;

    public override void Initialize(eActivity activity, eCharacterId character)
    {
        (m_Activity, m_CharacterId) = (activity, character);
        SetEmberCost();
        SetCleaningValue();
        if (!m_IsPurchased) IsDraggable = false;
    }

    /// <summary>An unknown brush uses the default brush's multiplier. Without any setting it is 1, so that it never adds dirt.</summary>
    public void SetCleaningValue()
    {
        m_CleaningMultiplierValue = GetSetting(m_BrushId);
        if (m_CleaningMultiplierValue == Unset) m_CleaningMultiplierValue = GetSetting(eBrushId.DEFAULT);
        if (m_CleaningMultiplierValue == Unset) m_CleaningMultiplierValue = 1;
    }

    static float GetSetting(string brush) => DataParser.GetSetting(string.Format(BRUSH_VALUE, brush), Unset);

    public void SetColourRamp(Material? rampMaterial)
    {
        if (DataStableItem is not { ItemSprites.Count: > 0 } visual) return;
        if (m_RampMaterial is not { Exists: true }) m_RampMaterial = rampMaterial;
        for (int i = 0; i < visual.ItemSprites.Count; i++)
        {
            visual.ItemSprites[i].Color = GenericFunctions.GetMultiColorRampColor(NUMBER_OF_RAMPS_PER_BRUSH * m_RampIndex + i, NUMBER_OF_RAMPS);
            visual.ItemSprites[i].MeshRenderer.SharedMaterial = m_RampMaterial;
        }
        visual.FillSpriteList();
        if (m_Selected) visual.ItemSelectedPurchased();
    }

    public override void OnSelection() => DataStableItem?.ChangeContainerAlpha(1);
    public void BackIntoContainer() => DataStableItem?.UnSelectItem();
}
