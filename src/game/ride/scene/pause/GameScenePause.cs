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

/// <summary>Stops the ride for the pause menu or when the window is left, and counts down before it goes on.</summary>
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
    bool waitsForLight;

    /// <summary>Without it the ride goes on at once.</summary>
    public bool IsActive { get; set; } = true;
    public bool CanPause { get; set; } = true;

    /// <summary>From 1 at the start of the countdown to 0.</summary>
    public float CountdownLeft => 1 - m_ResumeTimer.Ratio;

    static FlowManager? Flow => FlowManager.Current;
    static bool Came(string action) => Flow is { LastActiveViewKey: "INSERT_COINS" } flow && flow.LastUsedActionKey == action;
    string? RiderState => m_Player.Context.CurrentState?.StateId;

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
        if (!waitsForLight || IsHidden) return;
        waitsForLight = false;
        OnPauseButtonFired();
    }

    // All is white between two lands and black after a fall: no picture for a page to lie on.
    bool IsHidden => m_GameSceneView is { m_Transitionner.IsBetweenLands: true } or { m_Camera.IsDark: true };

    /// <summary>The back key comes here too, even while an offer lies over the ride: then it answers the offer.</summary>
    public void OnPauseButtonFired()
    {
        if (m_GameSceneView != null && Flow is { CurrentView: { } front } flow && front != m_GameSceneView)
        {
            if (front is DoubleEmbersPopupView offer) offer.m_CloseButton.OnButtonFire();
            else if (flow.CurrentViewNode?.DefaultAction is { Length: > 0 } answer) flow.TriggerAction(answer);
            return;
        }
        if (m_GameSceneView == null || !CanPause || RiderState == ePlayerStateId.SUCCESSFULRUN_STATE
            || (m_Player.Context.PreviousStateId == ePlayerStateId.FAILEDRUN_STATE && !HasNewHearts)) return;
        if (waitsForLight = IsHidden) return;
        AdvertisementHelper.PreloadAdvertisement(GameConstants.ADVERTISEMENT_PAUSE_LOCATION, false);
        OnPause();
        if (m_Screenshot != null) m_Screenshot.TakeScreenshot(GoToPauseMenu);
        else GoToPauseMenu(null);
    }

    void GoToPauseMenu(Texture? picture)
    {
        var parameters = new FlowParameters { ["PlayerContext"] = m_Player.Context };
        if (picture != null) parameters["Screenshot"] = picture;
        if (Flow?.TriggerAction(FLOW_ACTION_GO_TO_PAUSE_MENU, parameters) == false && !Flow.IsBusy) OnResume();      // nothing to show: the ride goes on
    }

    public void OnPause()
    {
        if (Came("FAIL")) return;
        waitsForLight = false;
        m_ResumeTimer.Stop();
        m_CountdownNumber.Node.Active = false;
        m_GameSceneView?.m_Transitionner.EndLight();
        PauseManager.Instance.Pause();
        ListenToBackButton(false);
    }

    public void OnResume()
    {
        if (Came("FAIL")) return;
        if (IsActive && (!m_Player.Context.IsEndOfRunState || HasNewHearts))               // a ride that is over only goes on to its end
        {
            m_CountdownText.Node.Active = false;
            Time.RunOn();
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
        int left = (int)MathF.Ceiling(m_ResumeTimer.TimeLeft);
        if (left != m_PreviousTime) UpdateNumber(left);
    }

    void OnResumeTimerDone()
    {
        Time.RunOn();
        m_CountdownNumber.Node.Active = false;
        m_CountdownText.Node.Active = true;
        AudioManager.Current?.PlayUISFX(m_GoSFX);
        this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(m_CountdownText, 0, TEXT_FADE_TIME, () =>
        {
            m_CountdownText.Node.Active = false;
            FadeExtensions.SetRendererAlpha(m_CountdownText, 1, false);
        }), true);
        PauseManager.Instance.Resume();
        Continue();
    }

    // The flow forgets the purchase with the next page, and remembers it when the horse has long set out.
    bool HasNewHearts => RiderState == ePlayerStateId.FAILEDRUN_CHECK_STATE && !PayoffController.IsInPayoff && (hasNewHearts |= Came("SUCCESS"));
    bool hasNewHearts;

    // After bought hearts the horse sets out again.
    void Continue()
    {
        if (!HasNewHearts) return;
        hasNewHearts = false;
        m_Player.Context.Book.OnHeartsUsed();
        m_Player.InputDisabled = false;
        m_Player.Behaviour?.SetFailedRun(false);
        m_Player.Context.SetCurrentState(ePlayerStateId.ACCELERATION_STATE);
        m_Player.Context.Spare();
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

    /// <summary>Only while nothing lies over the ride.</summary>
    protected override void OnFocused(bool on) => OnAway(!on);
    protected override void OnSuspended(bool on) => OnAway(on);

    void OnAway(bool isAway)
    {
        if (m_GameSceneView == null || m_GameSceneView.State != ViewStateId.Opened || Flow?.CurrentView != m_GameSceneView) return;
        if (isAway) OnPause();
        else if (!m_ResumeTimer.IsStarted) OnResume();                                     // a window that was put away comes back and gains focus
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
