using Vorel.ResourceLoader;
using Vorel.Utilities;

namespace Velmora;

/// <summary>Controls weather and time of day: draws the next weather, keeps it for a while, and fades to it. Changes run one at a time.</summary>
public sealed partial class WeatherController : DayCycleController
{
    public const string WEATHER_KEY_FORMAT = "{0}Weather";
    public const string SKY_LOADING_KEY_FORMAT = "Prefabs/Scenes/GameScene/Weather/Skies/{0}/{1}";

    const float BiomeStartFadeTime = 0.1f;

    public delegate void OnWeatherChangedDelegate(eWeatherId currentWeather);

    /// <summary>A queued change to another weather, or to the sky of a new time of day.</summary>
    public sealed class FadeRequest
    {
        public float FadeTime = 1;
        public eTimeOfDay? TimeOfDay;
        public eWeatherId? WeatherId;
        public bool IsRunning;
        public Action? OnRequestDone;
    }

    public OnWeatherChangedDelegate? m_OnWeatherChangedDelegate;

    [Stored] public float m_FadeTime = 3, m_DayChangeTime = 3;
    [Stored] public SkyboxController m_SkyboxController = null!;
    [Stored] public WeatherRendererController m_RendererController = null!;
    [Stored] public FogController m_FogController = null!;
    [Stored] public Node? m_WeatherAnchor;
    [Stored] public Loader? m_WeatherLoader;

    WeatherEffect? m_PreviousWeatherEffect, m_CurrentWeatherEffect;
    eWeatherId m_CurrentWeatherId = eWeatherId.NONE;
    OrderedDictionary<string, WeatherFrequency> m_WeatherValues = [], previousWeatherValues = [];   // of this biome and the previous one
    Sky? m_PrevSky, m_CurrentSky;
    readonly HashSet<Node?> keptTemplates = [];                                         // kept in memory, so that none has to be built again
    readonly Timer m_WeatherTimer = new(0, false), m_FadeTimer = new(0, false);
    readonly Queue<FadeRequest> m_TimeOfDayRequests = [];
    FadeRequest? m_WeatherRequest, m_CurrentFadeRequest;
    bool m_IsPaused, m_IsWaitingOnDynamicSegment, m_CanTransitionWeather = true;

    public event Action? OnPostInitialize;

    public bool CanTransitionWeather { get => m_CanTransitionWeather; set => m_CanTransitionWeather = value; }
    public eWeatherId CurrentWeatherId => m_CurrentWeatherId;
    public WeatherEffect? CurrentWeather => m_CurrentWeatherEffect;
    public List<string> PossibleWeather => [.. m_WeatherValues.Keys];
    public bool IsPaused { get => m_IsPaused; set => m_IsPaused = value; }
    public bool IsWeatherTransitioning => m_CurrentFadeRequest is { WeatherId: not null, IsRunning: true };
    public bool IsDayTransitioning => m_CurrentFadeRequest is { TimeOfDay: not null, IsRunning: true };
    /// <summary>True while a new biome is still waiting for its own time of day.</summary>
    public bool IsBiomeStarting => m_CurrentFadeRequest is { FadeTime: BiomeStartFadeTime }
        || m_TimeOfDayRequests.TryPeek(out var next) && next.FadeTime == BiomeStartFadeTime;
    public bool IsWaitingOnDynamicSegment { set => m_IsWaitingOnDynamicSegment = value; }
    Node Anchor => m_WeatherAnchor ?? Node;

    protected override void OnCreated()
    {
        m_FadeTimer.OnUpdate = OnFadeTimerUpdate;
        m_FadeTimer.OnDone = OnFadeDone;
        m_FadeTimer.StartTime = m_FadeTime;      // TimeLeft stays 0: before the first fade, all effects are complete
    }

    public void Initialize(IReadOnlyDictionary<string, WeatherFrequency> weatherValues, float distanceToCover)
    {
        Initialize(distanceToCover);
        UpdateWeatherFrequencyValues(weatherValues);
        m_RendererController.GatherMutableRenderers();
        OnPostInitialize?.Invoke();
        Node.Position = Vector3.Zero;
    }

    /// <summary>A weather that both biomes share keeps its accumulated probability.</summary>
    public void UpdateWeatherFrequencyValues(IReadOnlyDictionary<string, WeatherFrequency> newWeatherValues)
    {
        var table = new OrderedDictionary<string, WeatherFrequency>();
        foreach (var (id, values) in newWeatherValues)
        {
            if (m_WeatherValues.TryGetValue(id, out var known)) values.Probability.CurrentProbability = known.Probability.CurrentProbability;
            table.Add(id, values);
        }
        (previousWeatherValues, m_WeatherValues) = (m_WeatherValues, table);
        foreach (string id in table.Keys) keptTemplates.Add(m_WeatherLoader?.GetAsset<Node>(GetWeatherLoadingKey(id)));  // preloads while covered
    }

    protected override void OnLateFrame()
    {
        base.OnLateFrame();
        if (!m_IsPaused && FrameUpdateVariables.IsDisplacing) m_WeatherTimer.Update();        // stays as it is behind the game over screen
        UpdateFadeRequests();
        m_FadeTimer.Update();
        m_PreviousWeatherEffect?.DayCycleUpdate(TimeOfDay, TimeOfDayRatio);
        m_CurrentWeatherEffect?.DayCycleUpdate(TimeOfDay, TimeOfDayRatio);
    }

    public override void TriggerTimeOfDayChange()
    {
        base.TriggerTimeOfDayChange();
        if (m_CurrentWeatherEffect != null) AddFadeRequest(new() { TimeOfDay = TimeOfDay, FadeTime = m_DayChangeTime });
    }

    /// <summary>Shows a new biome in its own light from the start, not in that of the previous one.</summary>
    public override void BeginAt(float ratio)
    {
        base.BeginAt(ratio);
        if (m_TimeOfDayRequests.Count == 0 && m_CurrentWeatherEffect != null) AddFadeRequest(new() { TimeOfDay = TimeOfDay });  // even at the same time of day
        foreach (var request in m_TimeOfDayRequests) request.FadeTime = BiomeStartFadeTime;
        if (m_CurrentFadeRequest is not { TimeOfDay: not null } running) return;
        running.FadeTime = BiomeStartFadeTime;                                          // also ends a change that is already running
        m_FadeTimer.TimeLeft = MathF.Min(m_FadeTimer.TimeLeft, BiomeStartFadeTime);
    }

    public void StartWeather(bool immediate) => AddFadeRequest(new() { WeatherId = eWeatherId.FINE, FadeTime = immediate ? 0 : m_FadeTime });

    public void ClearWeather(float time, Action? onDone) => AddFadeRequest(new() { WeatherId = eWeatherId.FINE, FadeTime = time, OnRequestDone = onDone });

    /// <summary>No other weather follows the current one until it is cleared.</summary>
    public void KeepWeather() => m_WeatherTimer.Stop();

    /// <summary>Switches to the next weather in the table, for developers.</summary>
    public void CycleWeather()
    {
        if (m_WeatherValues.Count == 0) return;
        int next = (Math.Max(0, m_WeatherValues.IndexOf(m_CurrentWeatherId.Value)) + 1) % m_WeatherValues.Count;
        AddFadeRequest(new() { WeatherId = m_WeatherValues.GetAt(next).Key, FadeTime = m_FadeTime });
    }

    /// <summary>Makes the weather follow the rider and the ground.</summary>
    public void UpdatePosition()
    {
        var position = Node.Position + FrameUpdateVariables.TransversalMovement;
        Node.Position = position with { Y = FrameUpdateVariables.CenteredWorldElevation };
    }

    public void Clean() => m_RendererController.Clean();

    void AddWeatherRequest(bool immediate, Action? onDone) =>
        AddFadeRequest(new() { WeatherId = ChooseNextWeather(), FadeTime = immediate ? 0 : m_FadeTime, OnRequestDone = onDone });

    readonly OrderedDictionary<string, FrequencyCalculator> probabilities = [];

    string ChooseNextWeather()
    {
        if (m_WeatherValues.Count == 0) return eWeatherId.FINE.Value;
        probabilities.Clear();
        foreach (var (id, values) in m_WeatherValues) probabilities.Add(id, values.Probability);
        return FrequencyCalculator.ChooseNext(probabilities);
    }

    // Only one weather can wait. A newer request replaces it, and the callback of the replaced one runs at once.
    void AddFadeRequest(FadeRequest? request)
    {
        if (request == null) return;
        if (request.WeatherId is not null)
        {
            m_WeatherRequest?.OnRequestDone?.Invoke();
            m_WeatherRequest = request;
        }
        if (request.TimeOfDay != null) m_TimeOfDayRequests.Enqueue(request);
    }

    // The time of day changes before the weather. While others wait, a fade runs twice as fast.
    void UpdateFadeRequests()
    {
        if (m_CurrentFadeRequest == null)
        {
            if (m_TimeOfDayRequests.Count > 0) m_CurrentFadeRequest = m_TimeOfDayRequests.Dequeue();
            else if (m_WeatherRequest != null && !m_IsWaitingOnDynamicSegment && !m_IsPaused)
                (m_CurrentFadeRequest, m_WeatherRequest) = (m_WeatherRequest, null);
        }
        if (m_CurrentFadeRequest == null) return;
        if (m_TimeOfDayRequests.Count > 0 || m_WeatherRequest != null) m_FadeTimer.Update();
        if (m_CurrentFadeRequest is { IsRunning: false }) ProcessFadeRequest();
    }
}
