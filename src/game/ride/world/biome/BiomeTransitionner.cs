using System.Collections;
using Vorel.Audio;
using Vorel.Cameras;
using Vorel.Patterns.GameEvents;
using Vorel.Types.Coroutines;
using Vorel.Utilities;

namespace Velmora;

/// <summary>The way through a portal: the light swells until all is white, one world goes and the next one comes, the light falls again.</summary>
[Order(1)]                                           // after the weather, which takes its sun away at night
public sealed partial class BiomeTransitionner : Component
{
    const float CLEAR_WEATHER_TIME = 1.5f;
    const float FULL_FLARE_BRIGHTNESS = 60;
    const float DEFAULT_CAMERA_ASPECT_FOR_FLARE = 1.333f;
    const float FLARE_FADE_TIME = 1.2f;

    [Stored] public TransitionFlare? m_FallbackFlare;
    [Stored] public Sound? m_TransitionSFX;
    [Stored] public float m_FullFlareBrightness = FULL_FLARE_BRIGHTNESS;
    [Stored] public float m_FlareFadeInTime = FLARE_FADE_TIME, m_FlareFadeOutTime = FLARE_FADE_TIME;

    WeatherController? m_Weather;
    bool m_IsFadingIn = true, isPending;
    TransitionFlare? light;                          // the one that swells must also be the one that falls
    Timer? m_FadeTimer;

    public Action? EndCurrentBiome { get; set; }
    public Action? StartNextBiome { get; set; }
    /// <summary>All is white: one land is gone, and the next one is not to be seen yet.</summary>
    public bool IsBetweenLands { get; private set; }

    /// <summary>A wider picture needs more light.</summary>
    protected override void OnCreated()
    {
        if (CameraManager.Current?.GUICamera is { } camera)
            m_FullFlareBrightness = m_FullFlareBrightness / DEFAULT_CAMERA_ASPECT_FOR_FLARE * camera.Aspect;
    }

    protected override void OnLateFrame()
    {
        m_FadeTimer?.Update();
        if (IsBetweenLands && m_IsFadingIn) OnFadeTimerUpdate();           // the old sun took its light along, and all must stay white
    }

    /// <summary>Who pauses in the light sees the new land at once.</summary>
    public void EndLight()
    {
        if (m_IsFadingIn || m_FadeTimer is not { IsStarted: true } timer) return;
        timer.TimeLeft = 0;
        timer.Update();
    }

    protected override void OnDestroyed()
    {
        GameEvents.Unregister(CustomGameEvent.OnEndOfBiomeInitiated, this);
        GameEvents.Unregister(CustomGameEvent.OnPortalCollision, this);
        if (m_FadeTimer != null) m_FadeTimer.OnUpdate = m_FadeTimer.OnDone = null;
    }

    public void Initialize(WeatherController weather)
    {
        GameEvents.Register(CustomGameEvent.OnEndOfBiomeInitiated, this);
        GameEvents.Register(CustomGameEvent.OnPortalCollision, this);
        m_Weather = weather;
        GetUIMeshRenderers();
        m_FadeTimer = new(FLARE_FADE_TIME, false) { IsHandlingPauseManager = true, OnUpdate = OnFadeTimerUpdate, OnDone = OnFadeTimerDone };
        if (m_FallbackFlare == null) return;
        m_FallbackFlare.Initialize(m_FullFlareBrightness, true);
        m_FallbackFlare.IsEnabled = false;
    }

    public void OnEndOfBiomeInitiated(object sender, object[] args) => StartPreBiomeTransitionEvents();
    public void OnPortalCollision(object sender, object[] args) => StartBiomeTransition();

    void StartPreBiomeTransitionEvents()
    {
        isPending = true;
        if (m_Weather != null) m_Weather.ClearWeather(CLEAR_WEATHER_TIME, OnWeatherCleared);
        else OnWeatherCleared();
    }

    // Too late, when the next biome is already there: its weather goes on.
    void OnWeatherCleared()
    {
        if (m_Weather == null || !isPending) return;
        m_Weather.IsPaused = true;
        WeatherFlare?.Initialize(m_FullFlareBrightness, true);
    }

    TransitionFlare? WeatherFlare => m_Weather?.CurrentWeather?.TransitionFlare;

    void StartBiomeTransition()
    {
        AudioManager.Current?.PlaySFX(m_TransitionSFX);
        if (IsBetweenLands || m_FadeTimer is not { IsStarted: false }) return;
        light = WeatherFlare is { IsEnabled: true } flare ? flare : Fallback();
        isPending = m_IsFadingIn = true;
        m_FadeTimer.Start(m_FlareFadeInTime);
        OnFadeTimerUpdate();                                               // the gate's own light is gone with this picture
    }

    TransitionFlare? Fallback()
    {
        if (m_FallbackFlare == null) return null;
        m_FallbackFlare.IsEnabled = true;
        m_FallbackFlare.Initialize(m_FullFlareBrightness, true);
        return m_FallbackFlare;
    }

    void OnFadeTimerUpdate()
    {
        float left = m_IsFadingIn ? m_FadeTimer!.Ratio : 1 - m_FadeTimer!.Ratio, white = left * left * left;
        if (light is not { IsEnabled: true })                              // the sun is gone in the new land, and must not rise as white as it went
        {
            light?.LerpBrightness(0);
            light = Fallback();
        }
        light?.LerpBrightness(white);
        WashInterface(white);
    }

    void OnFadeTimerDone()
    {
        OnFadeTimerUpdate();
        if (m_IsFadingIn) OnFadeInComplete();
        else OnBiomeTransitionDone();
    }

    public void OnFadeInComplete() => this.StartStoppableCoroutine(TransitionBetweenBiomes(), true);

    // All is white: the one moment for the slow work.
    IEnumerator TransitionBetweenBiomes()
    {
        IsBetweenLands = true;
        EndCurrentBiome?.Invoke();
        yield return null;
        yield return Resources.UnloadUnused(isCovered: true);
        yield return null;
        StartNextBiome?.Invoke();
        Resources.Settle();
        Resources.Rehearse();
        while (Resources.IsRehearsing)
        {
            Host.KeepPicture();
            yield return null;
        }
        m_IsFadingIn = false;
        m_FadeTimer!.Start(m_FlareFadeOutTime);
        while (m_Weather is { IsLandBeginning: true }) yield return null;  // a pause would keep the old land's sky over the new one
        IsBetweenLands = false;
    }

    void OnBiomeTransitionDone()
    {
        isPending = false;
        if (m_Weather != null) m_Weather.IsPaused = false;
        if (m_FallbackFlare != null) m_FallbackFlare.IsEnabled = false;
    }
}
