namespace Velmora;

/// <summary>The air's colour and thickness.</summary>
public sealed class FogController : Component, ITieredOptimization
{
    public const float DEFAULT_FOG_DENSITY = 0.004f;
    public static readonly Color DEFAULT_FOG_COLOR = new(1, 1, 1);

    [Stored] public AerialPerspective? m_AerialPerspective;

    float m_StartDensity, m_TargetDensity;
    Color m_StartColor, m_TargetColor;

    protected override void OnCreated() => TieredOptimizationHelper.Optimize(this);
    protected override void OnDestroyed() => Surroundings.Fog = false;

    public void BeginFade(float targetDensity, Color targetColor)
    {
        (m_StartDensity, m_StartColor) = (Surroundings.FogDensity, Surroundings.FogColor);
        (m_TargetDensity, m_TargetColor) = (targetDensity, targetColor);
    }

    public void OnFadeUpdate(float ratio)
    {
        Thicken(Maths.Lerp(m_StartDensity, m_TargetDensity, ratio));
        Surroundings.FogColor = Color.Mix(m_StartColor, m_TargetColor, ratio);
        if (m_AerialPerspective != null) m_AerialPerspective.OnFogUpdate();
    }

    static void SwitchOn(bool isLinear)
    {
        Surroundings.Fog = true;
        Surroundings.FogIsLinear = isLinear;
        Surroundings.FogColor = DEFAULT_FOG_COLOR;
        Thicken(DEFAULT_FOG_DENSITY);
    }

    // Linear fog begins and ends where the curve does, or weak machines would have no mist.
    static void Thicken(float density)
    {
        Surroundings.FogDensity = density;
        (Surroundings.FogStart, Surroundings.FogEnd) = (0.2f / density, 1.6f / density);
    }

    public void HighEndOptimization() => SwitchOn(false);
    public void MidEndOptimization() => SwitchOn(false);
    public void LowEndOptimization() => SwitchOn(true);
    public void LowEndAndroidOptimization() => SwitchOn(true);
}
