namespace Velmora;

/// <summary>Color and density of the fog.</summary>
public sealed class FogController : Component, ITieredOptimization
{
    public const float DEFAULT_FOG_DENSITY = 0.004f;
    public static readonly Color DEFAULT_FOG_COLOR = new(1, 1, 1);

    [Stored] public AerialPerspective? m_AerialPerspective;

    float m_StartDensity, m_TargetDensity;
    Color m_StartColor, m_TargetColor;

    protected override void OnCreated() => TieredOptimizationHelper.Optimize(this);
    protected override void OnDestroyed() => SceneEnvironment.HasFog = false;

    public void BeginFade(float targetDensity, Color targetColor)
    {
        (m_StartDensity, m_StartColor) = (SceneEnvironment.FogDensity, SceneEnvironment.FogColor);
        (m_TargetDensity, m_TargetColor) = (targetDensity, targetColor);
    }

    public void OnFadeUpdate(float ratio)
    {
        SetDensity(Maths.Lerp(m_StartDensity, m_TargetDensity, ratio));
        SceneEnvironment.FogColor = Color.Lerp(m_StartColor, m_TargetColor, ratio);
        if (m_AerialPerspective != null) m_AerialPerspective.OnFogUpdate();
    }

    static void EnableFog(bool isLinear)
    {
        SceneEnvironment.HasFog = true;
        SceneEnvironment.FogIsLinear = isLinear;
        SceneEnvironment.FogColor = DEFAULT_FOG_COLOR;
        SetDensity(DEFAULT_FOG_DENSITY);
    }

    // Linear fog, for weak machines, covers about the same range as exponential fog of this density.
    static void SetDensity(float density)
    {
        SceneEnvironment.FogDensity = density;
        (SceneEnvironment.FogStart, SceneEnvironment.FogEnd) = (0.2f / density, 1.6f / density);
    }

    public void HighEndOptimization() => EnableFog(false);
    public void MidEndOptimization() => EnableFog(false);
    public void LowEndOptimization() => EnableFog(true);
    public void LowEndAndroidOptimization() => EnableFog(true);
}
