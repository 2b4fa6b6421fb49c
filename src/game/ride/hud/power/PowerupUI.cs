using System.Collections;
using Vorel.Audio;
using Vorel.Sprites;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>Shows how much is left of the running power-up: a ring that empties, pulses near the end and fades out.</summary>
public class PowerupUI : Component, IRideIntroMeter
{
    [Record]
    public struct sPowerUpLayout
    {
        [Stored] public Node? ParentObject;
        [Stored] public float MaxRatio, WarningRatio;
    }

    const float FADE_TIME = 0.5f;
    static readonly Property CUTOFF_PROPERTY = "_Cutoff", COLOUR_PROPERTY = "_Color";

    [Stored] public RideIntroUI? m_RideIntro;
    [Stored] public Renderer? m_CircleFill;
    [Stored] public sPowerUpLayout[] m_PowerupLayouts = [];               // for 0, 1, 2 and 3 pieces of armor
    [Stored] public Node? m_AssetRoot;
    [Stored] public Particles? m_AppearFX;
    [Stored] public Sound? m_DepletingPowerUp;
    [Stored] public Pulse? m_WarningPulse;
    [Stored] public Color m_WarningColour = new(1, 0, 0);
    [Stored] public float m_StartRatio;

    readonly List<VorelSprite> m_VorelSprites = [];
    Color m_OriginalColour = new(1, 1, 1);
    int m_CurrentLayoutIndex;
    float m_WarningRatio;
    bool m_HasWarningStarted, m_IsFadingOut;
    StoppableCoroutine? fade;

    public void Initialize(int armorCount, float enhancementMultiplier)
    {
        m_CurrentLayoutIndex = Math.Clamp(armorCount, 0, Math.Max(m_PowerupLayouts.Length - 1, 0));
        for (int i = 0; i < m_PowerupLayouts.Length; i++)
            if (i != m_CurrentLayoutIndex && m_PowerupLayouts[i].ParentObject is { } other) other.Active = false;
        if (m_CircleFill != null) m_OriginalColour = m_CircleFill.Material.GetColor(COLOUR_PROPERTY);
        m_WarningRatio = Layout.WarningRatio;
        Node.FindAll(m_VorelSprites);
        RefreshDisplay(0, false);
        m_RideIntro?.Initialize(enhancementMultiplier);
    }

    sPowerUpLayout Layout => m_CurrentLayoutIndex < m_PowerupLayouts.Length ? m_PowerupLayouts[m_CurrentLayoutIndex] : new() { MaxRatio = 1 };

    public void RefreshDisplay(float fillRatio, bool isDepleting)
    {
        if (m_CircleFill == null) return;
        m_CircleFill.Material.Set(CUTOFF_PROPERTY, m_StartRatio + (Layout.MaxRatio - m_StartRatio) * fillRatio);
        if (isDepleting && !m_HasWarningStarted && fillRatio <= m_WarningRatio) SetWarning(true);
    }

    public void ResetWarning() => SetWarning(false);

    void SetWarning(bool isOn)
    {
        m_HasWarningStarted = isOn;
        if (m_CircleFill != null)
            m_CircleFill.Material.Set(COLOUR_PROPERTY, (isOn ? m_WarningColour : m_OriginalColour) with { A = m_CircleFill.Material.GetColor(COLOUR_PROPERTY).A });
        if (m_WarningPulse != null) m_WarningPulse.IsEnabled = isOn;
    }

    public void Show()
    {
        m_AppearFX?.Play();
        ResetWarning();
        RefreshDisplay(1, true);
        FadeIn(FADE_TIME, null);
    }

    public void Hide()
    {
        if (m_DepletingPowerUp != null && AudioManager.Current is { } audio && !audio.IsSFXPlaying(m_DepletingPowerUp))
            audio.PlaySFX(m_DepletingPowerUp);
        FadeOut(FADE_TIME, null);
    }

    public void FadeIn(float time, Action? onComplete)
    {
        m_IsFadingOut = false;
        if (m_AssetRoot != null) m_AssetRoot.Active = true;
        StartFade(1, time, onComplete);
    }

    public void FadeOut(float time, Action? onComplete)
    {
        if (!Node.Active || m_IsFadingOut) return;
        m_IsFadingOut = true;
        StartFade(0, time, onComplete);
    }

    void StartFade(float alpha, float time, Action? onComplete)
    {
        fade?.Stop();
        fade = this.StartStoppableCoroutine(FadeVisuals(alpha, time, onComplete), true);
    }

    IEnumerator FadeVisuals(float alpha, float time, Action? onComplete)
    {
        if (m_VorelSprites.Count > 0 && m_CircleFill != null)
        {
            float start = m_VorelSprites[0].Alpha;
            for (float t = 0; time > 0 && t < 1; t += Time.Delta / time)
            {
                SetAlpha(Maths.Lerp(start, alpha, t));
                yield return null;
            }
            SetAlpha(alpha);
            if (alpha == 0 && m_AssetRoot != null) m_AssetRoot.Active = false;
        }
        fade = null;
        if (alpha == 0) m_IsFadingOut = false;
        onComplete?.Invoke();
    }

    void SetAlpha(float alpha)
    {
        foreach (VorelSprite sprite in m_VorelSprites) sprite.Alpha = alpha;
        Material fill = m_CircleFill!.Material;
        fill.Set(COLOUR_PROPERTY, fill.GetColor(COLOUR_PROPERTY) with { A = alpha });
    }

    /// <summary>Shows the panel empty, as no power is active yet.</summary>
    public void ShowPanel()
    {
        FadeOut(0, null);
        m_RideIntro?.Show(null);
    }

    public void HidePanel() => m_RideIntro?.Hide();

    /// <summary>Fills the ring once, to present the meter.</summary>
    public void RideIntro()
    {
        m_StartRatio = 0;
        FadeIn(FADE_TIME, null);
        m_RideIntro?.RideIntro(ratio => RefreshDisplay(ratio, false));
    }

    public void EndRideIntro()
    {
        FadeOut(FADE_TIME, null);
        m_RideIntro?.EndRideIntro();
    }
}
