using System.Collections;
using VelMora.Extensions;
using Vorel.Extensions;
using Vorel.Patterns.GameEvents;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>The horse as it runs in a ride. The rider tells it what happens; it animates, blinks after a hit and reports what it touches.</summary>
public class InGameCharacterBehaviour : CharacterBehaviour
{
    public const float MAX_ANIMATOR_SPEED = 1.25f, FLICKER_TRIGGER_TIME = 0.02f;
    public const string CHARACTER_TRANSFORM_NAME = "Bip001 Spine1", BODY_COLLIDER_BONE_NAME = "Bip001 Spine1", JUMP_ROOT_NAME = "Bip001";
    public const bool CAN_SLIDE_JUMP = false;
    public const float FLIGHT_BONE_OFFSET = 2.21f, NORMAL_BONE_OFFSET = 1.12f;
    public static readonly Vector3 BODY_COLLIDER_CENTER = new(-0.4f, 0, 0), BODY_COLLIDER_SIZE = new(1.3f, 1.25f, 0.6f);

    const string PathItemTag = "PathItem";
    const float BlinkTime = 1, FailedRunValue = 2, MaxStrideSync = 0.35f;

    [Stored] public bool m_IsColliderTrigger;
    [Stored] public Vector3 m_ColliderCenter = BODY_COLLIDER_CENTER, m_ColliderSize = BODY_COLLIDER_SIZE;

    InGameAnimatorData m_AnimatorData = new();
    bool m_IsJumping, m_IsSliding;
    readonly List<Renderer> m_Renderers = [];
    StoppableCoroutine? m_Blinking;
    Node? m_CharacterTransform, m_JumpRootTransform;
    Vector3 m_JumpRootPosition;

    public InGameAnimatorData AnimatorData => m_AnimatorData;
    public Node? CharacterTransform => m_CharacterTransform;
    public bool IsChangingLanes
    {
        get;
        set
        {
            if (field && !value) m_Animator?.ClearTrigger(m_AnimatorData.LaneChangeHash);  // drops a lane change that was never shown
            field = value;
        }
    }
    public float CurrentLaneOffset { get; private set; }
    public float JumpTime => m_AnimatorData.JumpingDuration;
    public float LaneChangeTime => m_AnimatorData.LaneChangeDuration;

    /// <summary>Height of the flight above the lane.</summary>
    public float FlightOffset { get; set; }
    public bool IsFlying => FlightOffset > 0;

    /// <summary>Called for every track item that the horse touches.</summary>
    public Action<PathItem>? OnItemContact { get; set; }

    public bool IsFlyingAnimPlaying => m_Animator != null &&
        (m_Animator.IsFading() ? m_Animator.TransitionName() : m_Animator.GetState().Tag) == InGameAnimatorData.FLY_ANIMATION_TAG;

    /// <summary>Creates a horse at its rider's anchor. Returns null if there is no template for this id.</summary>
    public static InGameCharacterBehaviour? Create(eCharacterId characterId, CharacterData characterData, Node anchor)
    {
        string asset = characterId.Value.EnumToAssetName();
        if (Resources.Load<Node>(string.Format(RESOURCE_PATH_FORMAT, IN_GAME_ID, asset)) is not { } template) return null;
        var horse = Copy(template, anchor);
        horse.Name = asset + IN_GAME_ID;
        horse.LocalPosition = Vector3.Zero;
        var behaviour = horse.Get<InGameCharacterBehaviour>();
        behaviour?.Initialize(characterId, characterData);
        return behaviour;
    }

    public override void Initialize(eCharacterId characterId, CharacterData? characterData)
    {
        Node.ChangeLayersRecursively("Character");
        base.Initialize(characterId, characterData);
        m_AnimatorData = new();
        m_Animator?.Set(m_AnimatorData.CanSlideJumpHash, CAN_SLIDE_JUMP);
        SetFailedRun(false);
        GameEvents.Register(CustomGameEvent.TriggerHeavyLanding, this);

        m_CharacterTransform = Node.FindTransform(CHARACTER_TRANSFORM_NAME);
        m_JumpRootTransform = Node.FindTransform(JUMP_ROOT_NAME);
        CollectRenderers();
        if (Node.FindTransform(BODY_COLLIDER_BONE_NAME) is not { } bone) return;
        var box = bone.Add<BoxCollider>();
        (box.IsTrigger, box.Center, box.Size) = (m_IsColliderTrigger, m_ColliderCenter, m_ColliderSize);
    }

    // Skips renderers whose materials are all covered by earlier ones, and the brush's sparkles: their flashing would hurt the eyes.
    void CollectRenderers()
    {
        var materials = new HashSet<Material>();
        m_Renderers.Clear();
        foreach (var renderer in Node.FindAll<Renderer>())
        {
            if (renderer is Particles) continue;
            bool isNew = false;
            foreach (var material in renderer.SharedMaterials)
                if (material != null) isNew |= materials.Add(material);
            if (isNew) m_Renderers.Add(renderer);
        }
    }

    public void UpdateBehaviour(float clampedLaneOffset, bool isSliding, bool isJumping)
    {
        CurrentLaneOffset = clampedLaneOffset;
        UpdateAnimatorSpeed();
        m_CharacterHair?.UpdateMovement();
        m_IsSliding = isSliding;
        m_Animator?.Set(m_AnimatorData.IsSlidingHash, isSliding);
        m_IsJumping = isJumping;
    }

    /// <summary>Scales the playback rate so that each gait plays at its normal rate at its neutral speed.</summary>
    public override void UpdateAnimatorSpeed()
    {
        if (m_Animator == null) return;
        float speed = FrameUpdateVariables.Speed;
        m_Animator.Set(m_AnimatorData.SpeedHash, speed);
        float neutral = speed > m_AnimatorData.m_GallopingThreshold ? m_AnimatorData.m_NeutralGallop
            : speed > m_AnimatorData.m_TrottingThreshold ? m_AnimatorData.m_NeutralTrot
            : speed >= Velmora.AnimatorData.IDLE_SPEED_THRESHOLD ? m_AnimatorData.m_NeutralWalk
            : 0;
        bool isRunning = neutral > 0 && !m_IsJumping && !IsChangingLanes && !m_IsSliding && !IsFlying;
        m_Animator.Speed = IsRejoicing ? MAX_ANIMATOR_SPEED / Time.Scale : isRunning ? MathF.Min(speed / neutral, MAX_ANIMATOR_SPEED) * StrideSyncFactor() : 1;
    }

    // Keeps the legs in step with the hoofbeats: slightly faster while they lag, slower while they lead.
    // Off in slow motion, where the sound keeps its normal speed.
    float StrideSyncFactor() => Time.Scale == 1 && HoofbeatPhase is { } phase && m_Animator!.GetState() is { Loops: true } state
        ? 1 + Math.Clamp(MathF.IEEERemainder(phase - state.Progress, 1) * 2, -MaxStrideSync, MaxStrideSync) : 1;

    /// <summary>Removes the lift that the flying clips give the root bone, as the rider already lifts the whole horse.
    /// Only the excess stays.</summary>
    public void LateUpdateBehaviour()
    {
        if (m_JumpRootTransform == null || !IsFlying) return;
        m_JumpRootPosition = m_JumpRootTransform.LocalPosition;
        m_JumpRootPosition.Y = MathF.Max(m_JumpRootPosition.Y - FLIGHT_BONE_OFFSET, 0) + NORMAL_BONE_OFFSET;
        m_JumpRootTransform.LocalPosition = m_JumpRootPosition;
    }

    public Vector3 JumpAnchorPosition() => (m_JumpRootTransform ?? Node).Position;

    public void TriggerJumpStart() => LeaveGround(m_AnimatorData.JumpStartHash);
    public void TriggerFallStart() => LeaveGround(m_AnimatorData.FallStartHash);

    void LeaveGround(int trigger)
    {
        if (m_Animator == null) return;
        m_Animator.Set(m_AnimatorData.JumpHeavyLandHash, false);
        m_Animator.ClearTrigger(m_AnimatorData.JumpLandHash);
        m_Animator.Trigger(trigger);
    }

    public void TriggerJumpLand()
    {
        if (m_Animator == null) return;
        m_Animator.ClearTrigger(m_AnimatorData.JumpStartHash);
        m_Animator.ClearTrigger(m_AnimatorData.FallStartHash);
        m_Animator.Trigger(m_AnimatorData.JumpLandHash);
    }

    /// <summary>Offsets the gait, so that horses side by side do not run in step.</summary>
    public void ShiftStride(float offset)
    {
        if (m_Animator?.GetState() is { } state) m_Animator.Play(state.PathHash, at: (state.Progress + offset) % 1);
    }

    public void ClearJumpTrigger() => m_Animator?.ClearTrigger(m_AnimatorData.JumpStartHash);

    public void TriggerLaneChange(float direction)
    {
        if (m_Animator == null) return;
        m_Animator.Set(m_AnimatorData.DirectionHash, direction);
        if (!m_IsJumping) m_Animator.Trigger(m_AnimatorData.LaneChangeHash);
    }

    public void TriggerCollision()
    {
        m_Animator?.Trigger(m_AnimatorData.CollisionHash);
        StartBlink();
    }

    /// <summary>Rears up. Slow motion does not slow this animation.</summary>
    public void Rejoice()
    {
        IsRejoicing = true;
        m_Animator?.Trigger(m_AnimatorData.RejoiceHash);
    }

    public bool IsRejoicing { get; set; }

    /// <summary>Progress of the audible stride, 0 to 1; null while no hooves sound.</summary>
    public float? HoofbeatPhase { get; set; }

    public void StartFlight() => m_Animator?.Trigger(m_AnimatorData.FlyStartHash);

    public void EndFlight()
    {
        if (m_Animator == null) return;
        m_Animator.ClearTrigger(m_AnimatorData.LaneChangeHash);
        m_Animator.Trigger(m_AnimatorData.FlyEndHash);
    }

    /// <summary>Called by name, for the ride event of the same name.</summary>
    public void TriggerHeavyLanding(object sender, object[] args) => m_Animator?.Set(m_AnimatorData.JumpHeavyLandHash, true);

    public void SetFailedRun(bool isFailedRun) => m_Animator?.Set(m_AnimatorData.IsFailedRunHash, isFailedRun ? FailedRunValue : -FailedRunValue);

    public void StartBlink()
    {
        m_Blinking?.Stop();
        m_Blinking = this.StartStoppableCoroutine(Blink(), true);
    }

    IEnumerator Blink()
    {
        float elapsed = 0, sinceToggle = FLICKER_TRIGGER_TIME, alpha = 1;
        while (true)
        {
            sinceToggle += Time.Delta;
            if (sinceToggle >= FLICKER_TRIGGER_TIME)
            {
                sinceToggle = 0;
                FadeExtensions.SetRendererAlpha(m_Renderers, alpha, true);
                alpha = 1 - alpha;
            }
            yield return null;
            elapsed += Time.Delta;
            if (elapsed <= BlinkTime) continue;
            FadeExtensions.SetRendererAlpha(m_Renderers, 1, true);
            m_Blinking = null;
            yield break;
        }
    }

    protected override void OnContact(Collider mine, Collider other)
    {
        if (OnItemContact == null || !other.IsTrigger || other.Node.Tag != PathItemTag) return;
        if (other.Node.Get<PathItemCollision>()?.PathItem is { } item) OnItemContact(item);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        FadeExtensions.SetRendererAlpha(m_Renderers, 1, true);
        GameEvents.Unregister(CustomGameEvent.TriggerHeavyLanding, this);
    }
}
