using VelMora.Extensions;
using Vorel.Audio;
using Vorel.Flow;
using Vorel.Types.Coroutines;
using Vorel.Utilities;

namespace Velmora;

public partial class StableHappinessMeterController
{
    public const float TEXT_SHOW_TIME = 0.2f, SHINE_SHOW_TIME = 0.2f, SHINE_TIMER = 0.3f, EXCLAMATION_SCALE_UP_TIME = 0.6f, EXCLAMATION_PULSE_TIME = 0.5f;
    public static readonly Vector3 EXCLAMATION_SCALED_UP = new(1.4f, 1.4f, 1);
    const float ShineFadeStart = 0.7f, PunchTime = 1;

    [Stored] public Node? m_ExclamationMark, m_ShineStart, m_ShineEnd;
    [Stored] public int m_PulseAmounts = 4;
    [Stored] public List<Particles> m_Particles = [];
    [Stored] public Renderer? m_ShineElement, m_SpeedText;
    [Stored] public BouncyScale? m_FtuxBouncyScale;
    readonly Timer m_ShineTimer = new();
    bool m_FadingShine, m_IsWarning;
    float m_CurrentPulseNumber;

    // Checked at the end of a line: if the player has left by then, it is repeated next time.
    static bool IsStableOpen => FlowManager.Current?.CurrentView is StableView { IsIdle: true };

    void OnMaxReached()
    {
        if (CustomSaveManager.Instance.HasEnergyBeenFull) NotifyObservers(VoiceoverEventHandler.BuildParameters(StableView.HAPPINESS_VO_EVENT, m_CurrentRatio));
        else NotifyObservers(VoiceoverEventHandler.BuildParameters(FIRST_TIME_HAPPY_VO_EVENT, null, null,
            _ => CustomSaveManager.Instance.HasEnergyBeenFull |= IsStableOpen));
        AudioManager.Instance.PlaySFX(m_MeterFullSFX);
        if (m_MaxMeterAsset != null)
        {
            var full = m_MaxMeterAsset.Find<Renderer>(includeInactive: true);
            FadeExtensions.SetRendererAlpha(full, 0, false);
            m_MaxMeterAsset.Active = true;
            Fade(FadeExtensions.FadeRenderer(full, 1, METER_SCALE_TIME));
        }
        foreach (var particles in m_Particles) particles.Play();
        ShowSpeedText();
        ShowShine();
        ScaleContainer(m_MeterFilledScaledUpValue, METER_SCALE_TIME, Ease.InOutCubic);
    }

    void ShowSpeedText()
    {
        if (m_SpeedText == null)
        {
            EndCelebration();
            return;
        }
        var text = m_SpeedText.Node;
        Tween.KillAll(text);
        text.LocalScale = Vector3.Zero;
        FadeExtensions.SetRendererAlpha(m_SpeedText, 0, false);
        m_SpeedText.Enabled = true;
        Fade(FadeExtensions.FadeRenderer(m_SpeedText, 1, TEXT_SHOW_TIME));
        Tween.Scale(text, Vector3.One, METER_SCALE_TIME).With(Ease.InOutCubic).OnComplete(BounceText);
    }

    void BounceText() => Tween.Punch(m_SpeedText!.Node, m_TextPunchScale, PunchTime, scale: true).OnComplete(OnPunchDone);

    void OnPunchDone()
    {
        Fade(FadeExtensions.FadeRenderer(m_SpeedText, 0, METER_SCALE_TIME));
        Tween.Scale(m_SpeedText!.Node, Vector3.Zero, 1).With(Ease.InOutCubic);
        EndCelebration();
    }

    // The celebration's tweens may end after the meter has been hidden.
    void Fade(System.Collections.IEnumerator fade)
    {
        if (IsLive) this.StartStoppableCoroutine(fade, true);
    }

    // An opening page stops the fades midway, after which the bar would stay empty, or its glow would stay.
    protected override void OnDisabled()
    {
        FadeExtensions.SetRendererAlpha(m_MaxMeterAsset?.Find<Renderer>(includeInactive: true), 1, false);
        m_ShineElement?.Enabled = false;
        if (!m_IsAnimating && m_CurrentRatio < MAX_RATIO) m_MaxOutlineAsset?.Node.Active = false;
    }

    void EndCelebration()
    {
        foreach (var particles in m_Particles) particles.Stop();
        AnimationScaleDown();
        SetMeter();
    }

    void ShowShine()
    {
        if (m_ShineElement == null || m_ShineStart == null || m_ShineEnd == null) return;
        m_ShineElement.Node.Position = m_ShineStart.Position;
        FadeExtensions.SetRendererAlpha(m_ShineElement, 0, false);
        m_ShineElement.Enabled = true;
        Fade(FadeExtensions.FadeRenderer(m_ShineElement, 1, SHINE_SHOW_TIME));
        m_FadingShine = false;
        m_ShineTimer.Start(SHINE_TIMER);
    }

    void UpdateShine()
    {
        if (m_ShineElement == null || m_ShineStart == null || m_ShineEnd == null) return;
        float progress = m_ShineTimer.Ratio;
        m_ShineElement.Node.Position = Vector3.Lerp(m_ShineStart.Position, m_ShineEnd.Position, progress);
        if (progress <= ShineFadeStart || m_FadingShine) return;
        m_FadingShine = true;
        Fade(FadeExtensions.FadeRenderer(m_ShineElement, 0, SHINE_SHOW_TIME, () => m_ShineElement.Enabled = false));
    }

    /// <summary>The horse is too hungry to run: an exclamation mark pulses a few times and disappears.</summary>
    public void LowEnergy()
    {
        m_CurrentPulseNumber = 0;
        if (m_ExclamationMark == null || m_IsWarning) return;
        Tween.KillAll(m_ExclamationMark);
        m_ExclamationMark.LocalScale = Vector3.Zero;
        m_ExclamationMark.Active = true;
        m_IsWarning = true;
        GrowExclamationMark(EXCLAMATION_SCALE_UP_TIME);
    }

    void GrowExclamationMark(float time) => Tween.Scale(m_ExclamationMark!, EXCLAMATION_SCALED_UP, time).With(Ease.InOutQuad).OnComplete(PulseExclamationMark);
    void PulseExclamationMark() => Tween.Scale(m_ExclamationMark!, Vector3.One, EXCLAMATION_PULSE_TIME).With(Ease.InOutQuad).OnComplete(OnPulseDone);

    void OnPulseDone()
    {
        m_CurrentPulseNumber++;
        if (m_CurrentPulseNumber >= m_PulseAmounts) RemoveExclamationMark();
        else GrowExclamationMark(EXCLAMATION_PULSE_TIME);
    }

    void RemoveExclamationMark()
    {
        m_IsWarning = false;
        if (m_ExclamationMark == null) return;
        Tween.KillAll(m_ExclamationMark);
        Tween.Scale(m_ExclamationMark, Vector3.Zero, METER_SCALE_TIME).With(Ease.InOutQuad);
    }

    public void HighLightMeter()
    {
        RemoveExclamationMark();
        if (m_FtuxBouncyScale != null)
        {
            m_FtuxBouncyScale.Initialize(false);
            m_FtuxBouncyScale.StartBounce(null);
        }
        ShowFullOutline(0);
        if (m_MaxOutlineAsset != null) Fade(FadeExtensions.FadeVorelSprite(m_MaxOutlineAsset, METER_SCALE_TIME, 1));
        m_RedOutline?.Node.Active = false;
        m_NotFullOutlineAsset?.Active = false;
    }

    public void StopMeterHighLight()
    {
        SetMeter(false);
        ScaleContainer(Vector3.One, METER_SCALE_TIME, Ease.Linear);
    }
}
