using VelMora.Extensions;
using Vorel.Extensions;

namespace Velmora;

/// <summary>Trail of the brush that the horse was groomed with. The cleaner the horse, the more visible the trail.</summary>
public class CharacterBrushTrail : CharacterComponent
{
    public const string RESOURCE_PATH_BRUSH_TRAIL = "Prefabs/Scenes/GameScene/BrushTrails", RESOURCE_PREFAB = "/{0}BrushTrail", COLOURED_TRAIL_ID = "Coloured";
    public const string CONFIG_KEY_SUPER_ENERGY_REQUIREMENT = "SuperTrailEnergyRequirement";

    [Record]
    public struct sVisibilityTier(float cleanlinessThreshold, float visibilityRatio)
    {
        [Stored] public float m_CleanlinessThreshold = cleanlinessThreshold, m_VisibilityRatio = visibilityRatio;
    }

    [Stored] public string m_LoaderPath = RESOURCE_PATH_BRUSH_TRAIL, m_TrailParentTransform = "";
    [Stored] public List<sVisibilityTier> m_VisibilityTiers = [];

    protected BrushTrail? m_BrushTrail;
    protected eBrushId m_CurrentBrush = eBrushId.DEFAULT;
    float m_MinCleanlinessForLoading = 1, m_VisibilityRatio;
    bool m_IsAtTopSpeed;

    public static int EnergyRequirement => DataParser.GetIntSetting(CONFIG_KEY_SUPER_ENERGY_REQUIREMENT, 100);
    public int EnergyLevel => (int)MathF.Round((m_CharacterData?.Happiness ?? 0) * 100);

    public override void Initialize(eCharacterId characterId, CharacterData? characterData)
    {
        base.Initialize(characterId, characterData);
        if (characterData == null) return;
        UpdateVisibilityValues();
        LoadBrushTrail();
        m_IsAtTopSpeed = false;
        ToggleSuperTrail();
    }

    protected override void OnDataUpdated()
    {
        float lastVisibility = m_VisibilityRatio;
        UpdateVisibilityValues();
        if (m_CharacterData!.BrushId != m_CurrentBrush || m_VisibilityRatio != lastVisibility) LoadBrushTrail();   // not while it is brushed: that is each frame
    }

    /// <summary>Called in each frame of a ride.</summary>
    public virtual void UpdateBrushEffect(float intensityRatio, bool isAtTopSpeed)
    {
        if (m_BrushTrail == null) return;
        m_BrushTrail.UpdateIntensity(intensityRatio);
        if (isAtTopSpeed == m_IsAtTopSpeed) return;
        m_IsAtTopSpeed = isAtTopSpeed;
        ToggleSuperTrail();
    }

    protected virtual void LoadBrushTrail()
    {
        DestroyPreviousTrail();
        m_CurrentBrush = m_CharacterData!.BrushId;
        if (m_CharacterData.Cleanliness < m_MinCleanlinessForLoading) return;
        bool isColoured = eBrushId.COLOURED_VARIANTS.Contains(m_CurrentBrush);
        string name = isColoured ? COLOURED_TRAIL_ID : m_CurrentBrush.Value.EnumToAssetName();
        if (Resources.Load<Node>(m_LoaderPath + string.Format(RESOURCE_PREFAB, name)) is not { } template) return;
        m_BrushTrail = Copy(template).Get<BrushTrail>();
        if (m_BrushTrail == null) return;
        AnchorBrushTrail();
        if (m_BrushTrail is ColouredBrushTrail coloured) coloured.Initialize(m_CurrentBrush, m_VisibilityRatio);
        else m_BrushTrail.Initialize(m_VisibilityRatio);
    }

    protected void DestroyPreviousTrail()
    {
        if (m_BrushTrail != null) Destroy(m_BrushTrail.Node);
        m_BrushTrail = null;
    }

    void AnchorBrushTrail()
    {
        var trail = m_BrushTrail!.Node;
        string name = string.IsNullOrEmpty(m_BrushTrail.OverrideAnchorName) ? m_TrailParentTransform : m_BrushTrail.OverrideAnchorName;
        var anchor = (Node.Parent ?? Node).FindTransform(name);
        if (anchor == null) Log.Error($"Could not find parent \"{name}\".");
        trail.SetParent(anchor ?? Node);
        (trail.LocalPosition, trail.LocalRotation, trail.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
    }

    void UpdateVisibilityValues()
    {
        m_MinCleanlinessForLoading = 1;
        m_VisibilityRatio = 0;
        foreach (var tier in m_VisibilityTiers)
        {
            m_MinCleanlinessForLoading = MathF.Min(m_MinCleanlinessForLoading, tier.m_CleanlinessThreshold);
            if (tier.m_CleanlinessThreshold <= m_CharacterData!.Cleanliness) m_VisibilityRatio = MathF.Max(m_VisibilityRatio, tier.m_VisibilityRatio);
        }
    }

    void ToggleSuperTrail() => m_BrushTrail?.ActivateSuperTrail(m_IsAtTopSpeed && EnergyLevel >= EnergyRequirement);
}
