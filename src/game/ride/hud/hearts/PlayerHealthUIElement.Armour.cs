using VelMora.Extensions;
using Vorel.Utilities;

namespace Velmora;

/// <summary>Before the ride, armor plates appear on the hearts one by one, with a rotating glow behind them.</summary>
public partial class PlayerHealthUIElement
{
    const float SHINE_FADE_TIME = 0.25f, SHINE_SHOW_TIME = 0.75f, ARMOR_FADE_TIME = 0.75f;

    [Stored] public Renderer? m_ShineSprite;
    [Stored] public float m_TurnSpeed = 50;

    readonly Timer m_RideIntroTimer = new();

    void HideArmour()
    {
        SetArmourActive(false);
        SetArmourAlpha(0);
    }

    void SetArmourActive(bool isShown)
    {
        if (m_HeartArmor != null) m_HeartArmor.Node.Active = isShown;
        if (m_ShineSprite != null) m_ShineSprite.Node.Active = isShown;
    }

    void SetArmourAlpha(float alpha)
    {
        if (m_HeartArmor != null) m_HeartArmor.Alpha = alpha;
        FadeExtensions.SetRendererAlpha(m_ShineSprite, alpha, false);
    }

    public void ShowArmor(float delay)
    {
        if (!m_IsArmored) return;
        if (delay <= 0)
        {
            RevealArmour();
            return;
        }
        m_RideIntroTimer.OnDone = RevealArmour;
        m_RideIntroTimer.Start(delay);
    }

    void RevealArmour()
    {
        SetArmourAlpha(0);
        SetArmourActive(true);
        Run(FadeExtensions.FadeRenderer(m_ShineSprite, 1, SHINE_FADE_TIME));
        Run(FadeExtensions.FadeVorelSprite(m_HeartArmor, ARMOR_FADE_TIME, 1));
        m_RideIntroTimer.OnDone = HideShine;
        m_RideIntroTimer.Start(SHINE_SHOW_TIME);
    }

    /// <summary>Also shows a plate whose turn has not come yet.</summary>
    public void HideShine()
    {
        if (m_RideIntroTimer.OnDone == RevealArmour && m_HeartArmor != null) (m_HeartArmor.Node.Active, m_HeartArmor.Alpha) = (true, 1);
        m_RideIntroTimer.OnDone = null;
        if (m_ShineSprite is not { } shine) return;
        Run(FadeExtensions.FadeRenderer(shine, 0, SHINE_FADE_TIME, () => shine.Node.Active = false));
    }

    void UpdateShine()
    {
        m_RideIntroTimer.Update();
        if (m_ShineSprite != null) m_ShineSprite.Node.LocalAngles += new Vector3(0, 0, m_TurnSpeed * Time.Delta);
    }
}
