namespace Velmora;

/// <summary>Blends the camera's sky from one to the next.</summary>
public sealed class SkyboxController : Component
{
    static readonly Property ratioProperty = "_Ratio";
    static readonly Property[] startSkyProperties = ["_FrontTex", "_LeftTex", "_RightTex", "_TopCol", "_BotCol"];
    static readonly Property[] targetSkyProperties = ["_FrontTex2", "_LeftTex2", "_RightTex2", "_TopCol2", "_BotCol2"];

    [Stored] public Camera m_Skybox = null!;

    Material? m_Material;
    Sky? m_TargetSky;
    float m_PreviousFadeRatio, m_CurrentRatio = 1;

    protected override void OnCreated()
    {
        if (m_Skybox != null && m_Skybox.Sky != null) m_Skybox.Sky = m_Material = new Material(m_Skybox.Sky) { Name = m_Skybox.Sky.Name };
    }

    protected override void OnDestroyed()
    {
        if (m_Material != null) Destroy(m_Material);
        if (m_Skybox is { Exists: true }) m_Skybox.Sky = null;
    }

    public void BeginFade(Sky targetSky)
    {
        SetStartSky(m_TargetSky == null ? targetSky : m_TargetSky);
        SetTargetSky(targetSky);
        m_PreviousFadeRatio = 1 - m_CurrentRatio;
        m_CurrentRatio = 0;
        m_Material?.Set(ratioProperty, 0f);
    }

    public void OnFadeUpdate(float ratio)
    {
        m_CurrentRatio = Math.Clamp(ratio, 0, 1);
        if (m_CurrentRatio > m_PreviousFadeRatio) m_Material?.Set(ratioProperty, m_CurrentRatio);
    }

    public void SetStartSky(Sky sky) => SetSkyProperties(sky, startSkyProperties);

    public void SetTargetSky(Sky sky)
    {
        m_TargetSky = sky;
        SetSkyProperties(sky, targetSkyProperties);
    }

    void SetSkyProperties(Sky sky, Property[] properties)
    {
        if (m_Material == null) return;
        m_Material.Set(properties[0], sky.FrontTex);
        m_Material.Set(properties[1], sky.LeftTex);
        m_Material.Set(properties[2], sky.RightTex);
        m_Material.Set(properties[3], (Color)sky.TopColour);
        m_Material.Set(properties[4], (Color)sky.BotColour);
    }
}

/// <summary>Tints a distant object with the color of the air.</summary>
public sealed class AerialPerspective : Component
{
    Material? m_Material;

    protected override void OnCreated() => m_Material = Node.Get<Renderer>()?.Material;
    protected override void OnDestroyed() => m_Material = null;

    public void OnFogUpdate() => m_Material?.Tint = SceneEnvironment.FogColor;
}
