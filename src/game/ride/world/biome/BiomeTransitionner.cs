using System.Collections;
using Vorel.Audio;
using Vorel.Cameras;
using Vorel.Patterns.GameEvents;
using Vorel.Types.Coroutines;
using Vorel.Utilities;

namespace Velmora;

/// <summary>The transition through a portal: the light grows until the screen is white, the biomes are swapped, and the light fades again.</summary>
[Order(1)]                                           // after the weather, which removes its sun at night
public sealed partial class BiomeTransitionner : Component
{
    const float CLEAR_WEATHER_TIME = 1.5f;
    const float LastWeatherDistance = 240, ClearWeatherDistance = 90;                     // to the end of the biome's road
    const float FULL_FLARE_BRIGHTNESS = 60;
    const float DEFAULT_CAMERA_ASPECT_FOR_FLARE = 1.333f;
    const float FLARE_FADE_TIME = 1.2f;

    [Stored] public TransitionFlare? m_FallbackFlare;
    [Stored] public Sound? m_TransitionSFX;
    [Stored] public float m_FullFlareBrightness = FULL_FLARE_BRIGHTNESS;
    [Stored] public float m_FlareFadeInTime = FLARE_FADE_TIME, m_FlareFadeOutTime = FLARE_FADE_TIME;

    WeatherController? m_Weather;
    bool m_IsFadingIn = true, isPending;
    TransitionFlare? activeFlare;                    // the flare that grew must also be the one that fades
    Timer? m_FadeTimer;
    float? endOfRoad;                                // depth; null before it is known, and once the weather clears

    public Action? EndCurrentBiome { get; set; }
    public Action? StartNextBiome { get; set; }
    /// <summary>True while the screen is white: the old biome is gone and the next one is not visible yet.</summary>
    public bool IsBetweenBiomes { get; private set; }

    /// <summary>A wider screen needs a brighter flare.</summary>
    protected override void OnCreated()
    {
        if (CameraManager.Current?.GUICamera is { } camera)
            m_FullFlareBrightness = m_FullFlareBrightness / DEFAULT_CAMERA_ASPECT_FOR_FLARE * camera.Aspect;
    }

    protected override void OnLateFrame()
    {
        m_FadeTimer?.Update();
        if (IsBetweenBiomes && m_IsFadingIn) OnFadeTimerUpdate();          // the old sun is gone, but the screen must stay white
        if (endOfRoad is { } depth) UpdateLastWeather(depth - FrameUpdateVariables.CenteredPosition.Z);
    }

    /// <summary>Ends the flare at once, so that a pause shows the new biome.</summary>
    public void FinishFlare()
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

    public void OnEndOfBiomeInitiated(object sender, object[] args)
    {
        if (args is [float depth]) endOfRoad ??= depth;                    // the road is laid on beyond a portal, perhaps up to another
        else StartPreBiomeTransitionEvents();
    }

    public void OnPortalCollision(object sender, object[] args)
    {
        endOfRoad = null;
        StartBiomeTransition();
    }

    // The end is known long before the rider gets there. Until then the weather stays, but none begins that would have to clear at once.
    void UpdateLastWeather(float distance)
    {
        if (distance > LastWeatherDistance) return;
        if (distance > ClearWeatherDistance)
        {
            m_Weather?.KeepWeather();
            return;
        }
        endOfRoad = null;
        StartPreBiomeTransitionEvents();
    }

    void StartPreBiomeTransitionEvents()
    {
        isPending = true;
        if (m_Weather != null) m_Weather.ClearWeather(CLEAR_WEATHER_TIME, OnWeatherCleared);
        else OnWeatherCleared();
    }

    // Ignored if the next biome is already there: its weather continues.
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
        if (IsBetweenBiomes || m_FadeTimer is not { IsStarted: false }) return;
        activeFlare = WeatherFlare is { IsEnabled: true } flare ? flare : StartFallbackFlare();
        isPending = m_IsFadingIn = true;
        m_FadeTimer.Start(m_FlareFadeInTime);
        OnFadeTimerUpdate();                                               // the portal's own light disappears in this frame
    }

    TransitionFlare? StartFallbackFlare()
    {
        if (m_FallbackFlare == null) return null;
        m_FallbackFlare.IsEnabled = true;
        m_FallbackFlare.Initialize(m_FullFlareBrightness, true);
        return m_FallbackFlare;
    }

    void OnFadeTimerUpdate()
    {
        float ratio = m_IsFadingIn ? m_FadeTimer!.Ratio : 1 - m_FadeTimer!.Ratio, whiteness = ratio * ratio * ratio;
        if (activeFlare is not { IsEnabled: true })                        // the sun may be gone in the new biome and must not return this white
        {
            activeFlare?.LerpBrightness(0);
            activeFlare = StartFallbackFlare();
        }
        activeFlare?.LerpBrightness(whiteness);
        WhitenInterface(whiteness);
    }

    void OnFadeTimerDone()
    {
        OnFadeTimerUpdate();
        if (m_IsFadingIn) OnFadeInComplete();
        else OnBiomeTransitionDone();
    }

    public void OnFadeInComplete() => this.StartStoppableCoroutine(TransitionBetweenBiomes(), true);

    // The screen is white: the one moment for slow work.
    IEnumerator TransitionBetweenBiomes()
    {
        IsBetweenBiomes = true;
        EndCurrentBiome?.Invoke();
        yield return null;
        yield return Resources.UnloadUnused(isCovered: true);
        yield return null;
        StartNextBiome?.Invoke();
        Resources.ScheduleTrim();
        Resources.WarmUp();
        while (Resources.IsWarmingUp)
        {
            Host.ReuseLastFrame();
            yield return null;
        }
        m_IsFadingIn = false;
        m_FadeTimer!.Start(m_FlareFadeOutTime);
        while (m_Weather is { IsBiomeStarting: true }) yield return null;  // a pause would keep the old sky over the new biome
        IsBetweenBiomes = false;
    }

    void OnBiomeTransitionDone()
    {
        isPending = false;
        if (m_Weather != null) m_Weather.IsPaused = false;
        if (m_FallbackFlare != null) m_FallbackFlare.IsEnabled = false;
    }
}
