using System.Collections;
using VelMora.Extensions;
using Vorel.Audio;
using Vorel.Patterns.GameEvents;
using Vorel.Patterns.States;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>Follows the rider. Each framing is a state; the ride updates the camera once per frame.</summary>
public sealed class RideCamera : Context
{
    public const string AIR_SFX_TAG = "AIR_SFX_TAG";
    const float BIG_AIR_LOW_PASS_AUDIO_VALUE = 2000;
    static readonly CustomGameEvent[] ObservedEvents =
    [
        CustomGameEvent.OnDynamicObstacleTriggered, CustomGameEvent.OnObstacleHit, CustomGameEvent.OnRespawnRequired,
        CustomGameEvent.OnHeavyLanding, CustomGameEvent.OnCameraObstacleHit, CustomGameEvent.OnHillSlideFailed,
    ];

    [Stored] public Camera m_Camera = null!;
    [Stored] public CameraShake? m_ShakeEffect;
    [Stored] public Renderer m_BlackScreen = null!;
    [Stored] public float m_FadeInTime = 1, m_PauseTime = 1, m_FadeOutTime = 1;
    [Stored] public Sound? m_HeavyLandingSFX, m_BigAirSFXStart, m_BigAirSFXLoop, m_BigAirSFXEnd;
    [Stored] public bool m_DrawLookAt, m_DrawForward;

    PlayerController m_Player = null!;
    Vector3 m_RespawnPathPoint;
    bool m_IsInitialized;

    public PlayerController Player => m_Player;
    public Camera PerspectiveCamera => m_Camera;
    public Vector3 SlowDownPlayerPosition => m_RespawnPathPoint;
    public RideCameraState? CameraState => CurrentState as RideCameraState;
    public bool IsScreenBlack => m_BlackScreen.Node.Active;       // after a fall
    public bool DrawLookAt => m_DrawLookAt;
    public bool DrawForward => m_DrawForward;

    /// <summary>Called for every biome.</summary>
    public void Initialize(PlayerController player)
    {
        m_Player = player;
        if (!m_IsInitialized)
            foreach (var gameEvent in ObservedEvents) GameEvents.Register(gameEvent, this);
        m_IsInitialized = true;
        FadeExtensions.SetRendererAlpha(m_BlackScreen, 0, false);
        m_BlackScreen.Node.Active = false;
        SetCurrentState(eCameraStateId.BASE_STATE);
        CameraState?.SetInitialValues();
    }

    public void UpdateCamera() => CameraState?.UpdateCamera();

    /// <summary>Switches to another framing, which eases in from the current camera values.</summary>
    public override void SetCurrentState(string stateId)
    {
        if (GetState(stateId) is not { } next)
        {
            Log.Error($"The ride camera has no state {stateId}");
            return;
        }
        if (CameraState is { } from && next is RideCameraState to) to.CopyFrom(from);
        if (next is not RideCameraLeapEndState) StopBigAirSFX(false);                     // the leap may have ended before the landing
        base.SetCurrentState(stateId);
    }

    public void ToggleSideCamera() => SetCurrentState(CurrentState is SideCameraState ? eCameraStateId.BASE_STATE : eCameraStateId.SIDE_STATE);

    public void OnDynamicObstacleTriggered(object sender, object[] args) => m_ShakeEffect?.StartShake();
    public void OnObstacleHit(object sender, object[] args) => m_ShakeEffect?.StartShake();
    public void OnHillSlideFailed(object sender, object[] args) => SetCurrentState(eCameraStateId.BASE_STATE);

    public void OnHeavyLanding(object sender, object[] args)
    {
        m_ShakeEffect?.StartShake();
        StopBigAirSFX(false);
        AudioManager.Current?.PlaySFX(m_HeavyLandingSFX);
    }

    public void OnCameraObstacleHit(object sender, object[] args)
    {
        if (args is [CameraTriggerObstacle trigger, ..]) CameraState?.CameraTrigger(trigger.CameraState);
    }

    /// <summary>After a fall the view slows down, fades to black and shows the rider beyond the gap.
    /// The fade back continues even under a popup.</summary>
    public void OnRespawnRequired(object sender, object[] args)
    {
        if (args is [float depth, ..]) m_RespawnPathPoint = FrameUpdateVariables.FindPathPointAtDepth(depth);
        SetCurrentState(eCameraStateId.SLOWDOWN_STATE);
    }

    public void FadeInBlackScreen()
    {
        m_BlackScreen.Node.Active = true;
        this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(m_BlackScreen, 1, m_FadeInTime, StartRespawnSequence), true);
    }

    public void StartRespawnSequence() => this.StartStoppableCoroutine(Respawn(), true);

    IEnumerator Respawn()
    {
        for (float elapsed = 0; elapsed <= m_PauseTime; elapsed += Time.Delta) yield return null;
        this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(m_BlackScreen, 0, m_FadeOutTime, () => m_BlackScreen.Node.Active = false));
        FrameUpdateVariables.SetCurrentPathRatioToDepth(m_RespawnPathPoint);
        SetCurrentState(eCameraStateId.BASE_STATE);
        GameEvents.Fire(CustomGameEvent.OnRespawned, this);
    }

    public void PlayBigAirSFX()
    {
        CustomAudioManager.Instance.EnableInGameLowPassFilter(BIG_AIR_LOW_PASS_AUDIO_VALUE);
        if (AudioManager.Current is { } audio && !audio.IsLoopingSFXOn(AIR_SFX_TAG))
            audio.PlayLoopingSFX(AIR_SFX_TAG, m_BigAirSFXStart, m_BigAirSFXLoop, m_BigAirSFXEnd, 1, false);
    }

    public void StopBigAirSFX(bool immediate)
    {
        if (AudioManager.Current is not { } audio) return;
        CustomAudioManager.Current?.DisableLowPassFilter();
        if (immediate) audio.RemoveLoopingSFX(AIR_SFX_TAG);
        else audio.StopLoopingSFX(AIR_SFX_TAG, false);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        foreach (var gameEvent in ObservedEvents) GameEvents.Unregister(gameEvent, this);
        StopBigAirSFX(true);
    }
}
