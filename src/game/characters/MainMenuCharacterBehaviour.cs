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

    const float InDoor = 0.74f;                                                             // its size while it ducks through the door
    const float GaitChange = 15;                                                            // of its speed, a second: legs do not leap from step to stand
    const float CallsRest = 1.4f;                                                           // who leafs on quickly does not hear them all at once

    static float s_nextCall;

    readonly Timer m_UniqueAnimationTimer = new();
    MainMenuAnimatorData m_AnimatorData = new();
    Vector3 m_StartPosition;
    Node? m_CharacterAnchor, m_CharacterRoot;
    Tween? move;
    bool m_IsForward, m_IsMoving;
    float gait, wantedGait;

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
        Place();
        base.Initialize(characterId, characterData);
    }

    // The horse is filmed by another camera than its anchor: there the same place of the screen lies elsewhere.
    void Place()
    {
        var anchor = m_CharacterAnchor!.Position;
        var place = new Vector3(anchor.X / CameraDependentScaleFactor, anchor.Y, Node.Parent?.Position.Z ?? 0);
        Node.Position = place;
        m_CharacterRoot!.Position = place with { Z = anchor.Z };
    }

    public void MoveForward(bool immediate)
    {
        if (m_IsForward) return;
        m_IsForward = true;
        Move(m_ForwardPosition, immediate, m_AnimatorData.m_NeutralWalk);
        if (immediate || Time.Now < s_nextCall || !Say(m_ForwardSFX)) return;
        s_nextCall = Time.Now + CallsRest;
        move?.OnDone(Nod);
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
        move?.Kill();        // or an older move would end last, with the horse in the wrong place
        if (immediate)
        {
            m_IsMoving = false;
            SetSpeed(0);
            ShowGait(0);
            m_CharacterAnchor.Position = target;
            return;
        }
        SetSpeed(speed);
        float way = Vector3.Distance(m_StartPosition, m_ForwardPosition), done = way > 0
            ? Vector3.Distance(m_StartPosition, m_CharacterAnchor.Position) / way : 0;
        float time = TIME_FOR_FULL_MOVE * Math.Clamp(m_IsForward ? 1 - done : done, 0, 1);
        m_IsMoving = true;
        move = Tween.Move(m_CharacterAnchor, target, time, local: true).With(Ease.InQuad).OnDone(OnMoveDone);
    }

    void OnMoveDone()
    {
        m_IsMoving = false;
        SetSpeed(0);
        if (m_IsForward) m_UniqueAnimationTimer.Start(Dice.Range(m_UniqueAnimationDelay.X, m_UniqueAnimationDelay.Y));
    }

    /// <summary>Unseen, and elsewhere.</summary>
    public void Hide(Vector3 place)
    {
        move?.Kill();
        m_CharacterAnchor?.LocalPosition = place;
        Node.Active = false;
    }

    /// <summary>From deep in its house to the front, proud.</summary>
    public void ComeOut(Vector3 house, float seconds)
    {
        Node.Active = true;
        if (m_CharacterAnchor == null) return;
        move?.Kill();
        m_CharacterAnchor.LocalPosition = house;
        var size = Node.LocalScale;
        Node.LocalScale = size * InDoor;
        Tween.Scale(Node, size, seconds).With(Ease.InCubic);
        (m_IsForward, m_IsMoving) = (true, true);
        SetSpeed(m_AnimatorData.m_NeutralTrot);
        Speak();
        move = Tween.Move(m_CharacterAnchor, m_ForwardPosition, seconds, local: true).With(Ease.InOutQuad).OnDone(() =>
        {
            OnMoveDone();
            PlayChooseMe();
        });
    }

    void SetSpeed(float speed)
    {
        wantedGait = speed;
        if (speed != 0) ShowGait(speed);
    }

    void ShowGait(float speed)
    {
        gait = speed;
        m_Animator?.Set(m_AnimatorData.SpeedHash, speed);
    }

    public void PlayChooseMe() => m_Animator?.Pull(m_AnimatorData.ChooseMeHash);

    public void SetAnimatorSpeed(float speed) => m_Animator?.Speed = speed;

    public void ToggleAnimations(bool isActive) => m_Animator?.Enabled = isActive;

    public void Refresh()
    {
        foreach (var component in CharacterComponents) component.Refresh();
    }

    protected override void OnFrame()
    {
        if (gait != wantedGait) ShowGait(Maths.Towards(gait, wantedGait, GaitChange * Time.Delta));
        if (m_IsForward && !m_IsMoving && !Time.IsPaused) m_UniqueAnimationTimer.Update();
    }

    protected override void OnLateFrame()
    {
        if (FollowAnchor && m_CharacterAnchor != null) Place();
    }

    public override void LowEndOptimization() => m_EnableHairMovement = false;

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        move?.Kill();
        m_UniqueAnimationTimer.OnDone -= PlayChooseMe;
    }
}
