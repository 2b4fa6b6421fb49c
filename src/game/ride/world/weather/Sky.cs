namespace Velmora;

/// <summary>One sky: three painted sides and two colors.</summary>
public sealed class Sky : Component
{
    [Stored] public Texture? m_FrontTex, m_LeftTex, m_RightTex;
    [Stored] public Color32 m_TopColour = new(255, 255, 255), m_BotColour = new(255, 255, 255);
    [Stored] public bool m_UnloadAssetsOnDestroy = true;

    public Texture? FrontTex => m_FrontTex;
    public Texture? LeftTex => m_LeftTex;
    public Texture? RightTex => m_RightTex;
    public Color32 TopColour => m_TopColour;
    public Color32 BotColour => m_BotColour;
    public bool UnloadAssetsOnDestroy { get => m_UnloadAssetsOnDestroy; set => m_UnloadAssetsOnDestroy = value; }

    public bool IsSameSky(Sky? other) => other != null && ReferenceEquals(other.m_FrontTex, m_FrontTex);

    protected override void OnDestroyed()
    {
        if (!m_UnloadAssetsOnDestroy) return;
        foreach (var texture in (ReadOnlySpan<Texture?>)[m_FrontTex, m_LeftTex, m_RightTex])
            if (texture != null) Resources.Unload(texture);
    }
}
