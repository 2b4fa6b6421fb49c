using System.Globalization;
using Vorel.Configurations;
using Vorel.Patterns.GameEvents;
using Vorel.Patterns.Observer;

namespace Velmora;

/// <summary>The rider: turns swipes into lane changes and jumps, and places the horse on the road in each frame.
/// It does not move forward by itself. Its node stays on the center of the road; only a child anchor moves to the side lanes.</summary>
public sealed partial class PlayerController : Observer, IRunner
{
    public static readonly Vector3 OFFSET_FROM_PATH = PathMeshGenerator.DEFAULT_POSITION_OFFSET + new Vector3(0, 0.02f, 0);

    const string CONFIG_KEY_JUMP_UPWARDS_VELOCITY_RANGE = "JumpUpwardsVelocityRange";

    [Stored] public SwipeDetector m_SwipeDetector = null!;
    [Stored] public Node m_MovementAnchor = null!, m_InclineAnchor = null!, m_CharacterAnchor = null!;
    [Stored] public Node? m_SpecializedAnchor, m_ShadowTransform;
    [Stored] public Renderer? m_ShadowRenderer;
    [Stored] public PlayerSFXController m_PlayerSFXController = null!;
    [Stored] public JumpDetectionCollider? m_JumpDetection;
    [Stored] public List<PlayerRunningVFX> m_DustVFX = [];

    InGameCharacterBehaviour? m_Behaviour;
    CharacterBrushTrail? m_BrushTrail;
    PlayerContext? m_Context;
    Vector3 m_PreviousPosition;
    bool m_IsSideMode;

    public PlayerContext Context => (m_Context ??= Node.Get<PlayerContext>())!;
    public InGameCharacterBehaviour? Behaviour => m_Behaviour;
    public Node MovementAnchor => m_MovementAnchor;
    public Vector3 MovementAnchorPosition => m_MovementAnchor.Position;
    public SwipeDetector SwipeDetector => m_SwipeDetector;
    public List<PlayerRunningVFX> RunningVFX => m_DustVFX;
    public float StartHeight => m_StartHeight;

    public bool IsJumping => m_TotalJumpTime >= 0;
    public bool IsFalling => m_TotalFallTime >= 0;
    public bool IsFlying => m_Behaviour?.IsFlying ?? false;
    public bool IsAirborne => IsJumping || IsFalling || IsFlying;
    bool IRunner.IsJumpingOrFalling => IsJumping || IsFalling;
    float IRunner.Height => CurrentHeightAboveGround;
    Node IRunner.InclineAnchor => m_InclineAnchor;
    public bool IsSliding => m_IsSliding && (Context == null || Context.PowerupContext?.CanHillSlide != false);
    public bool IsRespawning
    {
        get => Context != null && Context.IsRespawning;
        set { if (Context != null) Context.IsRespawning = value; }
    }
    public bool InputDisabled { get; set; }

    /// <summary>In side view there is one lane, and only jumps count.</summary>
    public bool IsSideMode
    {
        get => m_IsSideMode;
        set
        {
            if (m_IsSideMode == value) return;
            m_IsSideMode = value;
            if (!value) return;
            if (m_TargetPosition.X < 0) GoRight();
            else if (m_TargetPosition.X > 0) GoLeft();
        }
    }

    /// <summary>Called once for every biome.</summary>
    public void Initialize(RideDefinition rideDefinition, Vector3 initialPosition)
    {
        Node.Position = initialPosition + OFFSET_FROM_PATH;
        m_StartHeight = Node.Position.Y - PathOffset;             // a jump through a portal continues from the ground of the new biome
        m_SwipeDetector.Initialize();
        m_SwipeDetector.RegisterObserver(this);
        BuildCharacter(rideDefinition.CharacterId, rideDefinition.CharacterData);
        foreach (var dirt in m_Behaviour?.Node.FindAll<CharacterDirtControllerComponent>() ?? [])
        {
            dirt.IsDirtHidden = rideDefinition.IsFTUX;
            dirt.LoadDirt();
        }
        StartContext(rideDefinition);
        m_JumpDetection?.Initialize(rideDefinition.CharacterId);
        RegisterEvents(false);
        RegisterEvents(true);
        if (m_ShadowAlphaDict.TryGetValue(FrameUpdateVariables.CurrentBiomeId, out var alpha)) m_ShadowAlpha = alpha;
    }

    void RegisterEvents(bool on)
    {
        foreach (var gameEvent in new[] { CustomGameEvent.OnObstacleHit, CustomGameEvent.OnRespawned, CustomGameEvent.OnBreakAwayInitiated })
            if (on) GameEvents.Register(gameEvent, this);
            else GameEvents.Unregister(gameEvent, this);
    }

    void BuildCharacter(eCharacterId characterId, CharacterData characterData)
    {
        if (m_Behaviour == null)
        {
            m_Behaviour = InGameCharacterBehaviour.Create(characterId, characterData, m_CharacterAnchor);
            if (m_Behaviour == null) Log.Error($"No template for the horse {characterId}");
            else
            {
                m_BrushTrail = m_Behaviour.Node.Find<CharacterBrushTrail>(true);
                m_PlayerSFXController.Horse = m_Behaviour;
            }
        }
        LoadJumpConfigValues();
    }

    void LoadJumpConfigValues()
    {
        if (ConfigurationManager.Instance.GetValue<System.Collections.ArrayList?>(CONFIG_KEY_JUMP_UPWARDS_VELOCITY_RANGE, null) is not { } range) return;
        if (range.Count > 0 && DataParser.TryParseFloat(range[0], out float low)) m_JumpVelocityRange.Min = low;
        if (range.Count > 1 && DataParser.TryParseFloat(range[1], out float high)) m_JumpVelocityRange.Max = high;
    }

    void StartContext(RideDefinition rideDefinition)
    {
        if (m_Behaviour == null) return;
        if (Context.CurrentState != null)
        {
            Context.OnTransitionInitialize();
            return;
        }
        Context.Initialize(rideDefinition, m_Behaviour);
        Context.RegisterObserver(this);
        m_Behaviour.OnItemContact += Context.OnPathItemCollision;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        RegisterEvents(false);
        if (m_Context is null) return;
        m_Context.UnregisterObserver(this);
        if (m_Behaviour is not null) m_Behaviour.OnItemContact -= m_Context.OnPathItemCollision;
    }

    /// <summary>Corrects the flying horse once its bones are posed.</summary>
    protected override void OnLateFrame() => m_Behaviour?.LateUpdateBehaviour();

    /// <summary>Handles swipes. In the lessons of the first ride only the requested one gets through, even while input is disabled.</summary>
    public override void OnNotify(ISubject subject, object args)
    {
        bool isPlayerInput = ReferenceEquals(subject, m_SwipeDetector) && !InputDisabled;
        if (isPlayerInput && IsRespawning)
        {
            m_SwipeDetector.Reset();                              // too early: it counts if the finger moves on after the fade
            return;
        }
        if ((isPlayerInput || subject is SegmentFTUXWaitForInputState) && args is SwipeDetector.eSwipeDirection direction) HandleInput(direction);
    }

    void HandleInput(SwipeDetector.eSwipeDirection direction)
    {
        switch (direction)
        {
            case SwipeDetector.eSwipeDirection.RIGHT when !m_IsSideMode: GoRight(); break;
            case SwipeDetector.eSwipeDirection.LEFT when !m_IsSideMode: GoLeft(); break;
            case SwipeDetector.eSwipeDirection.UP: Jump(); break;
            default: m_SwipeDetector.Reset(); break;
        }
    }

    public void OnObstacleHit(object sender, object[] args)
    {
        if (m_Behaviour == null) return;
        if (m_Behaviour.IsFlyingAnimPlaying) m_Behaviour.StartBlink();
        else m_Behaviour.TriggerCollision();
    }

    public void OnRespawned(object sender, object[] args)
    {
        if (m_LaneInterpolation.IsInterpolating)
        {
            m_TargetPosition.X = m_LaneInterpolation.CurrentRatio > 0.5f ? m_LaneInterpolation.TargetValue : m_LaneInterpolation.StartValue;
            m_LaneInterpolation.StartDurationInterpolation(m_TargetPosition.X, m_TargetPosition.X, 0);
        }
        if (m_Behaviour == null) return;
        m_Behaviour.Node.Get<KinematicBody>()?.MarkTeleported();  // so that it touches nothing on the way
        m_Behaviour.StartBlink();
    }

    public void OnBreakAwayInitiated(object sender, object[] args)
    {
        m_PlayerSFXController.StopGallopSFX(false);
        m_PlayerSFXController.ShouldGallop = false;
    }

    public override string ToString() => string.Create(CultureInfo.InvariantCulture,
        $"Player Values\n\nSPEED\nMax Speed: {(int)Context.MaxSpeed} m/s\nCurrent Speed: {FrameUpdateVariables.Speed:0.0} m/s\nSpeed Ratio: {Context.CurrentSpeedRatio:0.00}\n\nCurrent Movt: {FrameUpdateVariables.DeltaMovement.Length() / Time.Delta:0.0} m/s");
}
