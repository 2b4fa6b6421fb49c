namespace Velmora;

/// <summary>Previews what a fruit would add: that part of the bar blinks.</summary>
public class PopupHappinessMeterController : HappinessMeterController
{
    [Stored] public Renderer? m_PredictingMeterAsset;
    [Stored] public float m_Speed = 4;
    [Stored] public Color m_Color = new(1, 1, 1);
    float m_Time;

    public override void Initialize(eCharacterId character)
    {
        m_Character = character;
        SetMeter();
    }

    public void SetReplenishValue(float replenishValue)
    {
        if (m_PredictingMeterAsset == null) return;
        m_PredictingMeterAsset.Node.Active = true;
        if (m_PredictingMeterAsset.SharedMaterial is { } shared && shared.Has(RATIO_PROPERTY))
            m_PredictingMeterAsset.Material.Set(RATIO_PROPERTY, Math.Clamp(m_CurrentRatio + replenishValue, 0, 1));
    }

    protected override void OnFrame()
    {
        if (m_PredictingMeterAsset is not { Node.ActiveInTree: true }) return;
        float t = Math.Clamp(m_Time, 0, 1);
        m_PredictingMeterAsset.Material.Tint = new(1 + (m_Color.R - 1) * t, 1 + (m_Color.G - 1) * t, 1 + (m_Color.B - 1) * t, 1 + (m_Color.A - 1) * t);
        m_Time = (MathF.Sin((float)Time.WallClock * m_Speed) + 1.5f) / 2.5f;                  // game time stands still behind the popup
    }
}
