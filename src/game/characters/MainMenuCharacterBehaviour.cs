using VelMora.Extensions;
using Vorel.Utilities;

namespace Velmora;

/// <summary>A horse on the carousel. It follows its item's anchor, steps forward when chosen and rears after a while.</summary>
public class MainMenuCharacterBehaviour : CharacterBehaviour
{
    public const float TIME_FOR_FULL_MOVE = 0.5f, DEFAULT_CAMERA_SCALE_FACTOR = 170;
    public static readonly Vector3 ROTATION = new(5, 180, 0);

    [Stored] public Vector2 m_UniqueAnimationDelay;
    [Stored] public Vector3 m_ForwardPosition;
    [Stored] public Sound? m_ForwardSFX;

    const float DoorwayScale = 0.74f;                                                       // scale while it passes the doorway
    const float GaitDeceleration = 15;                                                      // per second: the legs slow down to a stand instead of stopping at once
    const float CallCooldown = 1.4f;                                                        // quick swipes do not play every horse's call

    static float s_nextCall;

    readonly Timer m_UniqueAnimationTimer = new();
    MainMenuAnimatorData m_AnimatorData = new();
    Vector3 m_StartPosition;
    Node? m_CharacterAnchor, m_CharacterRoot;
    Tween? moveTween;
    bool m_IsForward, m_IsMoving;
    float gait, targetGait;

    public float CameraDependentScaleFactor { get; set; } = DEFAULT_CAMERA_SCALE_FACTOR;
    public bool FollowAnchor { get; set; } = true;
    public bool IsReady => m_IsForward;

    static MainMenuCharacterBehaviour() => Statics.OnReset(() => s_nextCall = 0);

    protected override void OnCreated()
    {
        m_Animator = Node.Find<Animator>();
        m_AnimatorData = new();
        m_UniqueAnimationTimer.OnDone += PlayChooseMe;
    }

    public void Initialize(Node characterAnchor, eCharacterId characterId, CharacterData? characterData)
    {
        m_CharacterAnchor = characterAnchor;
        m_CharacterRoot = Node.FindTransform(CharacterArmour.CHARACTER_ROOT_TRANSFORM) ?? Node;
        Node.Angles = ROTATION;
        m_StartPosition = characterAnchor.LocalPosition;
        UpdatePosition();
        base.Initialize(characterId, characterData);
    }

    // The horse and its anchor are drawn by different cameras, so its position is converted to the same place on screen.
    void UpdatePosition()
    {
        var anchor = m_CharacterAnchor!.Position;
        var position = new Vector3(anchor.X / CameraDependentScaleFactor, anchor.Y, Node.Parent?.Position.Z ?? 0);
        Node.Position = position;
        m_CharacterRoot!.Position = position with { Z = anchor.Z };
    }

    public void MoveForward(bool immediate)
    {
        if (m_IsForward) return;
        m_IsForward = true;
        Move(m_ForwardPosition, immediate, m_AnimatorData.m_NeutralWalk);
        if (immediate || Time.Now < s_nextCall || !Say(m_ForwardSFX)) return;
        s_nextCall = Time.Now + CallCooldown;
        moveTween?.OnComplete(Nod);
    }

    public void MoveBackward(bool immediate)
    {
        if (!m_IsForward) return;
        m_IsForward = false;
        Move(m_StartPosition, immediate, -m_AnimatorData.m_NeutralWalk);
    }

    void Move(Vector3 target, bool immediate, float speed)
    {
        if (m_CharacterAnchor == null) return;
        moveTween?.Kill();   // else an older move could end last and leave the horse in the wrong place
        if (immediate)
        {
            m_IsMoving = false;
            SetSpeed(0);
            SetGait(0);
            m_CharacterAnchor.Position = target;
            return;
        }
        SetSpeed(speed);
        float distance = Vector3.Distance(m_StartPosition, m_ForwardPosition), progress = distance > 0
            ? Vector3.Distance(m_StartPosition, m_CharacterAnchor.Position) / distance : 0;
        float time = TIME_FOR_FULL_MOVE * Math.Clamp(m_IsForward ? 1 - progress : progress, 0, 1);
        m_IsMoving = true;
        moveTween = Tween.Move(m_CharacterAnchor, target, time, local: true).With(Ease.InQuad).OnComplete(OnMoveDone);
    }

    void OnMoveDone()
    {
        m_IsMoving = false;
        SetSpeed(0);
        if (m_IsForward) m_UniqueAnimationTimer.Start(Rng.Range(m_UniqueAnimationDelay.X, m_UniqueAnimationDelay.Y));
    }

    /// <summary>Hides the horse and moves its anchor to this local position.</summary>
    public void Hide(Vector3 position)
    {
        moveTween?.Kill();
        m_CharacterAnchor?.LocalPosition = position;
        Node.Active = false;
    }

    /// <summary>Walks the horse from inside its house to the front.</summary>
    public void WalkOut(Vector3 startPosition, float seconds)
    {
        Node.Active = true;
        if (m_CharacterAnchor == null) return;
        moveTween?.Kill();
        m_CharacterAnchor.LocalPosition = startPosition;
        var scale = Node.LocalScale;
        Node.LocalScale = scale * DoorwayScale;
        Tween.Scale(Node, scale, seconds).With(Ease.InCubic);
        (m_IsForward, m_IsMoving) = (true, true);
        SetSpeed(m_AnimatorData.m_NeutralTrot);
        Speak();
        moveTween = Tween.Move(m_CharacterAnchor, m_ForwardPosition, seconds, local: true).With(Ease.InOutQuad).OnComplete(() =>
        {
            OnMoveDone();
            PlayChooseMe();
        });
    }

    void SetSpeed(float speed)
    {
        targetGait = speed;
        if (speed != 0) SetGait(speed);
    }

    void SetGait(float speed)
    {
        gait = speed;
        m_Animator?.Set(m_AnimatorData.SpeedHash, speed);
    }

    public void PlayChooseMe() => m_Animator?.Trigger(m_AnimatorData.ChooseMeHash);

    public void SetAnimatorSpeed(float speed) => m_Animator?.Speed = speed;

    public void ToggleAnimations(bool isActive) => m_Animator?.Enabled = isActive;

    public void Refresh()
    {
        foreach (var component in CharacterComponents) component.Refresh();
    }

    protected override void OnFrame()
    {
        if (gait != targetGait) SetGait(Maths.Towards(gait, targetGait, GaitDeceleration * Time.Delta));
        if (m_IsForward && !m_IsMoving && !Time.IsPaused) m_UniqueAnimationTimer.Update();
    }

    protected override void OnLateFrame()
    {
        if (FollowAnchor && m_CharacterAnchor != null) UpdatePosition();
    }

    public override void LowEndOptimization() => m_EnableHairMovement = false;

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        moveTween?.Kill();
        m_UniqueAnimationTimer.OnDone -= PlayChooseMe;
    }
}
