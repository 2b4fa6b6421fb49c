using System.Globalization;
using VelMora.Extensions;
using Vorel.Advertising;
using Vorel.Audio;
using Vorel.Flow;
using Vorel.Pausing;
using Vorel.Types.Coroutines;
using Vorel.UI.Components;
using Vorel.Utilities;

namespace Velmora;

/// <summary>Pauses the ride for the pause menu or when the player leaves the window, and counts down before it resumes.</summary>
public sealed class GameScenePause : Component
{
    public const string FLOW_ACTION_GO_TO_PAUSE_MENU = "GO_TO_PAUSE_MENU";
    public const float RESUME_TIME = 3;
    const float TEXT_FADE_TIME = 0.5f;

    [Stored] public UIButton m_PauseButton = null!;
    [Stored] public CameraScreenshot? m_Screenshot;
    [Stored] public PlayerController m_Player = null!;
    [Stored] public WorldText m_CountdownNumber = null!;
    [Stored] public Renderer m_CountdownText = null!;
    [Stored] public Sound? m_NumberSFX, m_GoSFX;
    [Stored] public PetalMeter? m_PetalMeter;
    [Stored] public PowerupUI? m_PowerUpMeter;
    [Stored] public InGameEmberUI? m_EmberUI;

    GameSceneView? m_GameSceneView;
    readonly Timer m_ResumeTimer = new(RESUME_TIME);
    int m_PreviousTime;
    bool isPausePending;

    /// <summary>While false, the ride resumes without a countdown.</summary>
    public bool IsActive { get; set; } = true;
    public bool CanPause { get; set; } = true;

    /// <summary>Falls from 1 to 0 during the countdown.</summary>
    public float CountdownLeft => 1 - m_ResumeTimer.Ratio;

    static FlowManager? Flow => FlowManager.Current;
    static bool ReturnedFromInsertCoins(string action) => Flow is { LastActiveViewKey: "INSERT_COINS" } flow && flow.LastUsedActionKey == action;
    string? PlayerStateId => m_Player.Context.CurrentState?.StateId;

    protected override void OnFirstFrame() => Initialize();

    public void Initialize()
    {
        IsActive = true;
        m_ResumeTimer.OnUpdate = OnResumeTimerUpdate;
        m_ResumeTimer.OnDone = OnResumeTimerDone;
        m_CountdownNumber.Node.Active = m_CountdownText.Node.Active = false;
        if (!CustomSaveManager.Instance.HasCompletedNewFtux) m_PauseButton.Node.Active = false;
    }

    public void Initialize(GameSceneView gameSceneView)
    {
        m_GameSceneView = gameSceneView;
        gameSceneView.OnFocusGainingSequence += OnResume;
        m_PauseButton.ButtonFiredResponse -= OnPauseButtonFired;
        m_PauseButton.ButtonFiredResponse += OnPauseButtonFired;
        ListenToBackButton(true);
    }

    void ListenToBackButton(bool on)
    {
        if (Flow is not { BackButton: not null } flow) return;
        flow.BackButtonReleased -= OnPauseButtonFired;
        if (on) flow.BackButtonReleased += OnPauseButtonFired;
    }

    protected override void OnFrame()
    {
        m_ResumeTimer.Update();
        if (!isPausePending || IsRideHidden) return;
        isPausePending = false;
        OnPauseButtonFired();
    }

    // True while the screen is white between two biomes or black after a fall: such a frame is no background for a popup.
    bool IsRideHidden => m_GameSceneView is { m_Transitionner.IsBetweenBiomes: true } or { m_Camera.IsScreenBlack: true };

    /// <summary>Also handles the back key, even while a popup covers the ride: then the key answers that popup.</summary>
    public void OnPauseButtonFired()
    {
        if (m_GameSceneView != null && Flow is { CurrentView: { } currentView } flow && currentView != m_GameSceneView)
        {
            if (currentView is DoubleEmbersPopupView popup) popup.m_CloseButton.OnButtonFire();
            else if (flow.CurrentViewNode?.DefaultAction is { Length: > 0 } defaultAction) flow.TriggerAction(defaultAction);
            return;
        }
        if (m_GameSceneView == null || !CanPause || PlayerStateId == ePlayerStateId.SUCCESSFULRUN_STATE
            || (m_Player.Context.PreviousStateId == ePlayerStateId.FAILEDRUN_STATE && !HasBoughtHearts)) return;
        if (isPausePending = IsRideHidden) return;
        AdvertisementHelper.PreloadAdvertisement(GameConstants.ADVERTISEMENT_PAUSE_LOCATION, false);
        OnPause();
        if (m_Screenshot != null) m_Screenshot.TakeScreenshot(GoToPauseMenu);
        else GoToPauseMenu(null);
    }

    void GoToPauseMenu(Texture? texture)
    {
        var parameters = new FlowParameters { ["PlayerContext"] = m_Player.Context };
        if (texture != null) parameters["Screenshot"] = texture;
        if (Flow?.TriggerAction(FLOW_ACTION_GO_TO_PAUSE_MENU, parameters) == false && !Flow.IsBusy) OnResume();      // no menu opened: ride resumes
    }

    public void OnPause()
    {
        if (ReturnedFromInsertCoins("FAIL")) return;
        isPausePending = false;
        m_ResumeTimer.Stop();
        m_CountdownNumber.Node.Active = false;
        m_GameSceneView?.m_Transitionner.FinishFlare();
        PauseManager.Instance.Pause();
        ListenToBackButton(false);
    }

    public void OnResume()
    {
        if (ReturnedFromInsertCoins("FAIL")) return;
        if (IsActive && (!m_Player.Context.IsEndOfRunState || HasBoughtHearts))            // a ride that is over resumes at once, without a countdown
        {
            m_CountdownText.Node.Active = false;
            Time.ResetScale();
            UpdateNumber((int)RESUME_TIME);
            m_ResumeTimer.Start(RESUME_TIME);
            m_CountdownNumber.Node.Active = true;
        }
        else PauseManager.Instance.Resume();
        ListenToBackButton(true);
    }

    void UpdateNumber(int countdownTime)
    {
        m_CountdownNumber.Text = countdownTime.ToString(CultureInfo.InvariantCulture);
        m_PreviousTime = countdownTime;
        AudioManager.Current?.PlayUISFX(m_NumberSFX);
    }

    void OnResumeTimerUpdate()
    {
        int secondsLeft = (int)MathF.Ceiling(m_ResumeTimer.TimeLeft);
        if (secondsLeft != m_PreviousTime) UpdateNumber(secondsLeft);
    }

    void OnResumeTimerDone()
    {
        Time.ResetScale();
        m_CountdownNumber.Node.Active = false;
        m_CountdownText.Node.Active = true;
        AudioManager.Current?.PlayUISFX(m_GoSFX);
        this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(m_CountdownText, 0, TEXT_FADE_TIME, () =>
        {
            m_CountdownText.Node.Active = false;
            FadeExtensions.SetRendererAlpha(m_CountdownText, 1, false);
        }), true);
        PauseManager.Instance.Resume();
        Revive();
    }

    // Remembered here: the flow forgets the purchase when the next view opens, or still reports it long after the horse has restarted.
    bool HasBoughtHearts => PlayerStateId == ePlayerStateId.FAILEDRUN_CHECK_STATE && !PayoffController.IsInPayoff
        && (hasBoughtHearts |= ReturnedFromInsertCoins("SUCCESS"));
    bool hasBoughtHearts;

    // Restarts the horse after hearts were bought.
    void Revive()
    {
        if (!HasBoughtHearts) return;
        hasBoughtHearts = false;
        m_Player.Context.Saver.OnHeartsUsed();
        m_Player.InputDisabled = false;
        m_Player.Behaviour?.SetFailedRun(false);
        m_Player.Context.SetCurrentState(ePlayerStateId.ACCELERATION_STATE);
        m_Player.Context.StartGracePeriod();
        m_PetalMeter?.Show();
        m_PowerUpMeter?.ShowPanel();
        m_EmberUI?.Show();
    }

    public void TriggerPauseMenu()
    {
        OnPauseButtonFired();
        m_CountdownNumber.Node.Active = m_CountdownText.Node.Active = false;
        m_ResumeTimer.Stop();
    }

    /// <summary>Pauses the ride when the window loses focus, but only while nothing covers the ride.</summary>
    protected override void OnFocused(bool on) => OnAway(!on);
    protected override void OnSuspended(bool on) => OnAway(on);

    void OnAway(bool isAway)
    {
        if (m_GameSceneView == null || m_GameSceneView.State != ViewStateId.Opened || Flow?.CurrentView != m_GameSceneView) return;
        if (isAway) OnPause();
        else if (!m_ResumeTimer.IsStarted) OnResume();                                     // a restored window also gains focus
    }

    protected override void OnDestroyed()
    {
        if (m_GameSceneView is not null) m_GameSceneView.OnFocusGainingSequence -= OnResume;
        if (m_PauseButton != null) m_PauseButton.ButtonFiredResponse -= OnPauseButtonFired;
        ListenToBackButton(false);
        m_ResumeTimer.OnUpdate = m_ResumeTimer.OnDone = null;
        PauseManager.Current?.Resume();
    }
}
