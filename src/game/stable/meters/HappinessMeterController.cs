using Vorel.Patterns.Observer;
using Vorel.Sprites;

namespace Velmora;

/// <summary>A bar that shows how happy the horse is.</summary>
public class HappinessMeterController : Subject
{
    public const float LOW_ENERGY_THRESHOLD = 0.111f;
    protected const float MAX_RATIO = 1, MIN_RATIO = 0;
    protected static readonly Property RATIO_PROPERTY = "_Ratio";

    [Stored] public Node? m_MaxMeterAsset, m_NotFullOutlineAsset;
    [Stored] public VorelSprite? m_MaxOutlineAsset;
    [Stored] public Renderer? m_NotFullMeterAsset;

    protected eCharacterId m_Character = eCharacterId.THORN;
    protected float m_CurrentRatio = 1;
    protected Material? m_ShaderMaterial;

    protected override void OnCreated()
    {
        // the renderer's own copy, which a fade may already use
        if (m_NotFullMeterAsset != null && m_NotFullMeterAsset.SharedMaterial != null) m_ShaderMaterial = m_NotFullMeterAsset.Material;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_ShaderMaterial = null;
    }

    public virtual void Initialize(eCharacterId character)
    {
        m_Character = character;
        SetMeter();
    }

    /// <summary>Shows the current happiness immediately.</summary>
    public void SetMeter()
    {
        m_CurrentRatio = StableDataManager.Instance.GetHappinessPoints(m_Character);
        bool isFull = m_CurrentRatio >= MAX_RATIO;
        m_NotFullMeterAsset?.Node.Active = !isFull;
        m_MaxMeterAsset?.Active = isFull;
        m_NotFullOutlineAsset?.Active = !isFull;
        if (m_MaxOutlineAsset != null)
        {
            m_MaxOutlineAsset.Node.Active = isFull;
            if (isFull) m_MaxOutlineAsset.Alpha = 1;
        }
        if (!isFull) ShowRatio();
    }

    /// <summary>Fetches the material again, as a fade replaces it.</summary>
    protected void ShowRatio()
    {
        if (m_NotFullMeterAsset == null) return;
        m_ShaderMaterial = m_NotFullMeterAsset.Material;
        if (m_ShaderMaterial.Has(RATIO_PROPERTY)) m_ShaderMaterial.Set(RATIO_PROPERTY, m_CurrentRatio);
    }
}
