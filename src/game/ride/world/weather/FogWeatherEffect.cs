namespace Velmora;

/// <summary>Banks of fog that stream past as the ride moves.</summary>
public sealed class FogWeatherEffect : WeatherEffect
{
    static readonly Property noiseOffsetProperty = "_NoiseOffset", verticalFadeProperty = "_VerticalFadeAmount";

    const float SmoothingRate = 5;

    [Record]
    public struct sFogData(float alpha, float verticalFadeAmount)
    {
        [Stored] public float Alpha = alpha;
        [Stored] public float VerticalFadeAmount = verticalFadeAmount;
    }

    [Stored] public Renderer m_FogRenderer = null!;
    [Stored] public Vector2 m_FogOffsetMultiplier;
    [Stored(IsShared = true)] public FogDataDictionary m_FogData = new();

    Vector4 m_NoiseOffset;

    [Pausable] protected override void OnFrame()
    {
        if (m_FogRenderer == null) return;
        var movement = FrameUpdateVariables.DeltaMovement;
        m_NoiseOffset.X = (m_NoiseOffset.X + Time.Delta * movement.X * m_FogOffsetMultiplier.X) % 1;
        m_NoiseOffset.Y = (m_NoiseOffset.Y + Time.Delta * movement.Z * m_FogOffsetMultiplier.Y) % 1;
        m_FogRenderer.Material.Set(noiseOffsetProperty, m_NoiseOffset);
        FollowGround(m_FogRenderer.Node);
    }

    // Keeps the bank's thin lower edge on the road, or the ground would cut it in a straight line.
    static void FollowGround(Node bank)
    {
        var position = bank.Position;
        float height = PathHeightAt(position) + bank.LocalScale.Y / 2;
        bank.Position = position with { Y = Maths.Lerp(position.Y, height, MathF.Min(1, Time.Delta * SmoothingRate)) };
    }

    void SetAlpha(float alpha)
    {
        if (m_FogRenderer == null) return;
        var material = m_FogRenderer.Material;
        material.Tint = material.Tint with { A = alpha };
    }

    public override void DayFadeUpdate(float ratio)
    {
        base.DayFadeUpdate(ratio);
        if (m_FogRenderer == null) return;
        m_FogData.TryGetValue(m_PreviousTimeOfDay, out var from);
        m_FogData.TryGetValue(m_CurrentTimeOfDay, out var to);
        SetAlpha(Maths.Lerp(from.Alpha, to.Alpha, ratio));
        m_FogRenderer.Material.Set(verticalFadeProperty, Maths.Lerp(from.VerticalFadeAmount, to.VerticalFadeAmount, ratio));
    }

    protected override void FadeInUpdate(float ratio) => SetAlpha(Math.Clamp(ratio, 0, 1) * m_FogData[m_CurrentTimeOfDay].Alpha);

    protected override void FadeOutUpdate(float ratio)
    {
        base.FadeOutUpdate(ratio);
        SetAlpha(m_FogData[m_CurrentTimeOfDay].Alpha * (1 - Math.Clamp(ratio, 0, 1)));
    }
}
