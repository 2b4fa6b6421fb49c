using System.Collections;
using Vorel.Extensions;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>A single change, from loading to the end of its fade.</summary>
public partial class WeatherController
{
    void ProcessFadeRequest()
    {
        if (m_CurrentFadeRequest is not { IsRunning: false } request || !m_CanTransitionWeather) return;
        request.IsRunning = true;
        if (request.TimeOfDay != null) this.StartStoppableCoroutine(LoadSky(), true);
        else if (request.WeatherId is not null) TriggerNextWeather(request.WeatherId.Value);
        else m_CurrentFadeRequest = null;
    }

    void TriggerNextWeather(string nextWeather)
    {
        if (nextWeather == m_CurrentWeatherId.Value)
        {
            OnFadeDone();
            return;
        }
        m_CurrentWeatherId = nextWeather;
        m_WeatherTimer.OnDone = null;
        m_WeatherTimer.Stop();
        ChangeWeather();
    }

    void ChangeWeather()
    {
        if (m_CurrentWeatherEffect != null && m_CurrentWeatherEffect.WeatherId == m_CurrentWeatherId)
        {
            OnFadeDone();
            return;
        }
        m_PreviousWeatherEffect = m_CurrentWeatherEffect;
        LoadWeather(m_CurrentWeatherId, OnWeatherLoaded);
    }

    void LoadWeather(eWeatherId weather, Action<string, Node?> onDone)
    {
        string key = GetWeatherLoadingKey(weather);
        if (m_WeatherLoader == null) onDone(key, null);
        else this.StartStoppableCoroutine(m_WeatherLoader.LoadAndAssignAssetAsChildrenAsync(key, Anchor, onDone, true, false, false), true);
    }

    static string GetWeatherLoadingKey(eWeatherId weather) => string.Format(WEATHER_KEY_FORMAT, weather.Value.EnumToAssetName());

    void OnWeatherLoaded(string weatherId, Node? weatherObject)
    {
        if (weatherObject?.Find<WeatherEffect>(includeInactive: true) is not { } effect)
        {
            OnWeatherMissing(weatherId);
            return;
        }
        m_CurrentWeatherEffect = effect;
        keptTemplates.Add(m_WeatherLoader!.GetAsset<Node>(weatherId));
        effect.Initialize();
        effect.DayCycleUpdate(TimeOfDay, TimeOfDayRatio);
        m_PreviousWeatherEffect?.StopEffect(false, null);
        effect.StartEffect(m_CurrentFadeRequest is { FadeTime: <= 0 }, null);
        this.StartStoppableCoroutine(LoadSky(), true);
    }

    // A weather that cannot be loaded must not block those that follow, nor be retried in this biome.
    void OnWeatherMissing(string missing)
    {
        Log.Error("Could not load weather: " + missing);
        m_WeatherValues.Remove(m_CurrentWeatherId.Value);
        m_PreviousWeatherEffect = null;
        if (m_CurrentWeatherEffect != null) m_CurrentWeatherId = m_CurrentWeatherEffect.WeatherId;
        OnFadeDone();
    }

    IEnumerator LoadSky()
    {
        DestroyPreviousSky();
        m_PrevSky = m_CurrentSky;
        string path = string.Format(SKY_LOADING_KEY_FORMAT, m_CurrentWeatherId.Value.EnumToAssetName(), TimeOfDay.ToString().EnumToAssetName());
        var load = Resources.LoadAsync<Node>(path);
        yield return load;
        if (load.Result is { } template)
        {
            keptTemplates.Add(template);
            m_CurrentSky = Copy(template).Get<Sky>();
            m_CurrentSky!.Node.SetParent(Anchor, keepWorld: false);
            m_SkyboxController.BeginFade(m_CurrentSky);
        }
        else Log.Error("Could not find sky prefab at path: " + path);
        OnSkyLoaded();
    }

    void OnSkyLoaded()
    {
        if (m_CurrentWeatherEffect is { } effect)
        {
            m_FogController.BeginFade(effect.FogDensity, effect.FogColors[TimeOfDay]);
            var tint = effect.EnvironmentColors[TimeOfDay];
            m_RendererController.BeginFadeToTargetColor(tint.Color, tint.AdditiveRatio, tint.DesaturationRatio);
            effect.BeginDayFade();
        }
        m_PreviousWeatherEffect?.BeginDayFade();
        if (m_CurrentFadeRequest is { WeatherId: not null, FadeTime: <= 0 }) OnFadeDone();
        else m_FadeTimer.Start(m_CurrentFadeRequest?.FadeTime ?? 0);
    }

    void OnFadeTimerUpdate()
    {
        float ratio = m_FadeTimer.Ratio;
        m_PreviousWeatherEffect?.OnFadeUpdate(ratio);
        m_CurrentWeatherEffect?.OnFadeUpdate(ratio);
        FadeEnvironment(ratio);
    }

    void FadeEnvironment(float ratio)
    {
        // A new time of day changes the colors of the same weather.
        if (m_CurrentFadeRequest is { TimeOfDay: not null }) m_CurrentWeatherEffect?.DayFadeUpdate(ratio);
        m_SkyboxController.OnFadeUpdate(ratio);
        m_FogController.OnFadeUpdate(ratio);
        m_RendererController.OnFadeUpdate(ratio);
    }

    void OnFadeDone()
    {
        m_PreviousWeatherEffect?.OnFadeDone();
        m_CurrentWeatherEffect?.OnFadeDone();
        FadeEnvironment(m_FadeTimer.Ratio);
        DestroyPreviousSky();
        var request = m_CurrentFadeRequest;
        if (request is { WeatherId: not null }) OnWeatherChanged();
        request?.OnRequestDone?.Invoke();
        m_CurrentFadeRequest = null;
    }

    // in seconds; a broken table may give no duration, and the weather would change in every frame
    const float MinWeatherTime = 5;

    void OnWeatherChanged()
    {
        if (m_PreviousWeatherEffect != null) Destroy(m_PreviousWeatherEffect.Node);
        m_PreviousWeatherEffect = null;
        if (m_WeatherValues.TryGetValue(m_CurrentWeatherId.Value, out var values))
        {
            StartWeatherTimer(Math.Max(Rng.Range(values.DurationRange.X, values.DurationRange.Y), MinWeatherTime));
            m_OnWeatherChangedDelegate?.Invoke(m_CurrentWeatherId);
        }
        else if (m_WeatherValues.Count > 0)
        {
            if (!previousWeatherValues.ContainsKey(m_CurrentWeatherId.Value))   // else it was still fading in when the rider left its biome
                Log.Error("Current Weather Id does not exist in Weather Values. This should not happen.");
            AddWeatherRequest(false, null);
        }
        else StartWeatherTimer(MinWeatherTime);                                           // the next biome may have some
    }

    Action? onWeatherDone;

    void StartWeatherTimer(float seconds)
    {
        m_WeatherTimer.OnDone = onWeatherDone ??= OnWeatherDone;
        m_WeatherTimer.Start(seconds);
    }

    // A requested weather that is still waiting comes next; a randomly drawn one must not replace it.
    void OnWeatherDone()
    {
        if (m_WeatherRequest == null) AddWeatherRequest(false, null);
    }

    // Two times of day may share their textures; then only the node is destroyed.
    void DestroyPreviousSky()
    {
        if (m_PrevSky != null && m_PrevSky != m_CurrentSky)
        {
            if (m_PrevSky.IsSameSky(m_CurrentSky)) m_PrevSky.UnloadAssetsOnDestroy = false;
            Destroy(m_PrevSky.Node);
        }
        m_PrevSky = null;
    }
}
