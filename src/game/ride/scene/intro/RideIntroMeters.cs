using Vorel.Audio;
using Vorel.Utilities;

namespace Velmora;

public interface IRideIntroMeter
{
    void RideIntro();
    void EndRideIntro();
}

/// <summary>Presents the meter that one enhancement improves.</summary>
public abstract class RideIntroEnhancementState : RideIntroState
{
    protected const float SHOW_TIME = 2;

    [Stored] public eArmourId.eEnhancement m_Enhancement;
    [Stored] public List<Sound> m_EnhancementSFX = [];                    // one for each number of armor pieces

    protected float m_Time = SHOW_TIME;
    protected int m_NumEnhancements;
    readonly Timer m_Timer = new();

    public eArmourId.eEnhancement Enhancement => m_Enhancement;

    public override void OnBegin()
    {
        base.OnBegin();
        SetNumEnhancements();
        m_Timer.OnDone = FadeOut;
        m_Timer.Start(m_Time);
        if (m_EnhancementSFX.Count > 0)
            AudioManager.Current?.PlaySFX(m_EnhancementSFX[Math.Clamp(m_NumEnhancements - 1, 0, m_EnhancementSFX.Count - 1)]);
        ShowRideIntro();
    }

    public override void UpdateState()
    {
        base.UpdateState();
        if (m_Timer.IsStarted && IsSkipRequested)
        {
            m_Timer.Stop();
            FadeOut();
        }
        m_Timer.Update();
    }

    /// <summary>True for a tap, or a key that presses buttons.</summary>
    internal static bool IsSkipRequested => Input.JustPressed(Keys.Space) || Input.JustPressed(Keys.Return)
        || (Input.Touches is { Length: > 0 } touches && touches[0].Phase == TouchPhase.Began);

    protected abstract IRideIntroMeter Meter { get; }

    internal void ShowRideIntro() => Meter.RideIntro();
    internal virtual void ShowBriefRideIntro() => Meter.RideIntro();

    internal void FadeOut()
    {
        IsDone = true;
        Meter.EndRideIntro();
    }

    protected virtual void SetNumEnhancements()
    {
        foreach (var enhancement in m_RideIntroContext.AllEnhancements)
            if (enhancement == m_Enhancement) m_NumEnhancements++;
    }
}

public sealed class RideIntroPowerUpMeterState : RideIntroEnhancementState
{
    [Stored] public PowerupUI m_PowerUpMeter = null!;

    protected override IRideIntroMeter Meter => m_PowerUpMeter;
}

public sealed class RideIntroHeartState : RideIntroEnhancementState
{
    const float TIME_PER_HEART = 1.1f;

    [Stored] public HealthUIController m_HeartController = null!;

    protected override void SetNumEnhancements()
    {
        base.SetNumEnhancements();
        m_Time = MathF.Max(m_NumEnhancements * TIME_PER_HEART, SHOW_TIME);
    }

    protected override IRideIntroMeter Meter => m_HeartController;
    internal override void ShowBriefRideIntro() => m_HeartController.BriefRideIntro();
}

public sealed class RideIntroPetalMeterState : RideIntroEnhancementState
{
    [Stored] public PetalMeter m_PetalMeter = null!;

    protected override IRideIntroMeter Meter => m_PetalMeter;
}

public sealed class RideIntroEmberState : RideIntroEnhancementState
{
    [Stored] public InGameEmberUI m_EmberUI = null!;

    protected override IRideIntroMeter Meter => m_EmberUI;
}

/// <summary>Shows all enhancements that the player already knows, together and only briefly.</summary>
public sealed class RideIntroAllEnhancementsState : RideIntroState
{
    const float ShowTime = 1.5f;

    [Stored] public Sound? m_SFX;

    readonly Timer timer = new();

    public override void OnBegin()
    {
        base.OnBegin();
        foreach (var state in m_RideIntroContext.KnownEnhancementStates) state.ShowBriefRideIntro();
        AudioManager.Current?.PlaySFX(m_SFX);
        timer.OnDone = () => IsDone = true;
        timer.Start(ShowTime);
    }

    public override void UpdateState()
    {
        base.UpdateState();
        if (RideIntroEnhancementState.IsSkipRequested) IsDone = true;
        timer.Update();
    }

    public override void OnEnd()
    {
        base.OnEnd();
        foreach (var state in m_RideIntroContext.KnownEnhancementStates) state.FadeOut();
    }
}
