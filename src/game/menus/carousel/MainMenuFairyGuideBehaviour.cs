using Vorel.Achievements;
using Vorel.Audio.Voiceovers;
using Vorel.Cameras;
using Vorel.Curves;
using Vorel.Flow;
using Vorel.Patterns.Observer;
using Vorel.UI.Scrollers;
using Vorel.Utilities;

namespace Velmora;

/// <summary>Rests in an upper corner, follows the carousel when it turns, and points at what is new.</summary>
public class MainMenuFairyGuideBehaviour : FairyGuideBehaviour
{
    public enum eState { IDLE, MOVE_TO_IDLE, IDLE_LOOK_AT, SCROLLING_ON_SCREEN, SCROLLING_OFF_SCREEN, MOVE_TO_TRANSITION, TROPHY_BUTTON_POINT }

    public static readonly Vector3 FAIRY_GUIDE_SCALE = new(175);
    public const float FAIRY_GUIDE_SPEED = 450, SCREEN_EDGE_BUFFER = 100, IDLE_TIME = 8;
    const float CelebrationSpeed = 900, LeavingSpeed = 1300;

    [Stored] public CarouselScrollItemController m_ScrollItemController = null!;
    [Stored] public Node m_OffscreenAnchor = null!, m_CenterRightAnchor = null!, m_CenterLeftAnchor = null!, m_TopRightAnchor = null!, m_TopLeftAnchor = null!;
    [Stored] public Node m_TrophyAnchor = null!, m_TrophyAnchorFromOffScreenTrophy = null!, m_OffScreenTrophyAnchor = null!, m_FlyingLookAt = null!;
    [Stored] public BezierPath? m_LoopAroundStable;
    [Stored] public Node? m_PulseHintTransform;
    [Stored] public PulseTapHint? m_PulseHint;
    readonly Timer m_IdleTimer = new();
    Node? m_SelectedItemContainer;
    Vector3 m_LastSelectedItemPosition;
    bool m_IsFTUX, isCelebrating;
    eState m_State;

    FairyGuideContext? Guide => m_FairyGuide;

    /// <summary>True while she flies around the stable. Whatever comes next waits for her.</summary>
    public bool IsCelebrating => isCelebrating;

    public override void Initialize()
    {
        base.Initialize();
        if (Guide is not { } guide) return;
        m_IsFTUX = CustomAchievementManager.Instance.GetNbRewardsEarned() == 0;
        guide.ResizeFairyGuide(FAIRY_GUIDE_SCALE);
        guide.FlightSpeed = FAIRY_GUIDE_SPEED;
        guide.IdleAt(m_OffscreenAnchor.Position, true);
        guide.Node.SetLayer(Layers.IndexOf("UI"), includeChildren: true);
        m_IdleTimer.OnDone = OnIdleTimerDone;
        m_IdleTimer.Start(IDLE_TIME);
        Host.Resized += OnResized;
    }

    protected override void OnDestroyed()
    {
        Host.Resized -= OnResized;
        base.OnDestroyed();
    }

    // Moves her along with the corners, which follow the window's edges.
    void OnResized()
    {
        if (!isCelebrating && m_State is (eState.IDLE or eState.MOVE_TO_IDLE)) MoveToIdle(true);
        if (m_PulseHint?.OnDoneDelegate == null) return;            // the trophy button moves too
        MoveToTrophyAnchor(Space.World, false, null);
        PlayPulseHint();
    }

    public override void OnNotify(ISubject subject, object args)
    {
        if (m_State == eState.TROPHY_BUTTON_POINT || isCelebrating) return;
        switch (args)
        {
            case ViewStateId.Opened when subject is View: MoveToIdle(true); break;
            case CarouselItemManager.eScrollerNotification.SCROLL_STARTED: StartFollowing(); break;
            case CarouselItemManager.eScrollerNotification.SCROLL_TOUCH_MOVE when m_SelectedItemContainer == null: StartFollowing(); break;
            case CarouselItemManager.eScrollerNotification.SCROLL_TOUCH_END: m_SelectedItemContainer = null; break;
            case CarouselItemManager.eScrollerNotification.SNAPPED:
                m_SelectedItemContainer = null;
                MoveToIdle(false);
                break;
        }
    }

    public void MoveToIdle(bool force)
    {
        if (!force && m_State is not (eState.IDLE_LOOK_AT or eState.SCROLLING_ON_SCREEN or eState.SCROLLING_OFF_SCREEN)) return;
        m_State = eState.MOVE_TO_IDLE;
        bool isRight = CurrentFairyPosition.X > 0;
        var node = m_IsFTUX ? isRight ? m_CenterRightAnchor : m_CenterLeftAnchor : isRight ? m_TopRightAnchor : m_TopLeftAnchor;
        FlyAndPoint(node.Position, isRight ? FairyGuideContext.ePointDirection.LEFT : FairyGuideContext.ePointDirection.RIGHT, Space.World,
            () => m_State = eState.IDLE);
    }

    void FlyAndPoint(Vector3 position, FairyGuideContext.ePointDirection direction, Space space, Action? onDone)
    {
        isCelebrating = false;
        if (Guide is not { } guide) return;
        guide.PointDirection = direction;
        guide.FlightSpeed = FAIRY_GUIDE_SPEED;
        guide.MoveToPosition(position, eFairyGuideStateId.TAP_ME_STATE, onDone, space);
    }

    void StartFollowing()
    {
        string? id = m_ScrollItemController.GetSelectedComponent()?.ItemID;
        m_SelectedItemContainer = m_ScrollItemController.ItemContainers.Find(it => it.Get<ItemContainer>()?.ItemID == id);
        if (m_SelectedItemContainer == null || Guide is not { } guide) return;
        m_LastSelectedItemPosition = m_SelectedItemContainer.Position;
        m_State = eState.SCROLLING_ON_SCREEN;
        m_FlyingLookAt.Position = m_FlyingLookAt.Position with { Y = CurrentFairyPosition.Y };
        guide.CancelMovement();
        guide.ClearCallbacks();
        guide.SetIdleState();
        guide.SetLookAt(m_FlyingLookAt);
        guide.SetLookAtState(false);
        if (FairyGuide is { } fairy) fairy.IsHovering = false;
    }

    [Pausable] protected override void OnFrame()
    {
        if (m_State is eState.IDLE or eState.MOVE_TO_IDLE) Guide?.RemoveLookAt();
        else if (m_State == eState.SCROLLING_ON_SCREEN) Follow();
        m_IdleTimer.Update();
    }

    void Follow()
    {
        if (m_SelectedItemContainer == null || FairyGuide is not { Node: var fairy }) return;
        var position = m_SelectedItemContainer.Position;
        float x = fairy.Position.X + position.X - m_LastSelectedItemPosition.X;
        float edge = CameraManager.Instance.GUICamera is { } camera ? camera.Size * camera.Aspect + SCREEN_EDGE_BUFFER : float.PositiveInfinity;
        if (MathF.Abs(x) > edge)
        {
            x = Math.Clamp(x, -edge, edge);
            m_State = eState.SCROLLING_OFF_SCREEN;
        }
        fairy.Position = fairy.Position with { X = x };
        m_LastSelectedItemPosition = position;
    }

    void OnIdleTimerDone()
    {
        if (m_State is (eState.IDLE or eState.IDLE_LOOK_AT) && !VoiceoverManager.Instance.IsPlaying)
            Guide?.SetGigglingState(eFairyGuideStateId.TAP_ME_STATE, null);
        m_IdleTimer.Start(IDLE_TIME);
    }

    public void MoveOffscreen(Action? onDone)
    {
        isCelebrating = false;
        m_State = eState.MOVE_TO_TRANSITION;
        if (Guide is not { FairyGuide: not null } guide)
        {
            onDone?.Invoke();
            return;
        }
        guide.FlightSpeed = LeavingSpeed;
        guide.MoveToPosition(m_OffscreenAnchor.Position, eFairyGuideStateId.IDLE_STATE, onDone, Space.World);
    }

    public void MoveToTrophyAnchor(Space pathSpace, bool offScreenForStore, Action? onDone)
    {
        m_State = eState.TROPHY_BUTTON_POINT;
        FlyAndPoint((offScreenForStore ? m_TrophyAnchorFromOffScreenTrophy : m_TrophyAnchor).Position,
            FairyGuideContext.ePointDirection.RIGHT, pathSpace, onDone);
    }

    public void MoveAwayFromTrophyAnchor()
    {
        m_IsFTUX = false;
        StopPulseHint();
        MoveToIdle(true);
    }

    public void MoveTrophyOffScreen(Space pathSpace)
    {
        StopPulseHint();
        m_State = eState.TROPHY_BUTTON_POINT;
        Guide?.MoveToPosition(m_OffScreenTrophyAnchor.Position, eFairyGuideStateId.IDLE_STATE, () => m_State = eState.IDLE, pathSpace);
    }

    public void AdjustForStorePopup(bool trophyFtux)
    {
        if (trophyFtux) MoveTrophyOffScreen(Space.World);
        else MoveOffscreen(null);
    }

    public void PlayPulseHint()
    {
        if (m_PulseHint == null || m_PulseHintTransform == null) return;
        m_PulseHint.Node.Active = true;
        m_PulseHint.OnDoneDelegate = m_PulseHint.StartHint;                                // repeats until stopped
        m_PulseHint.StartHint(m_PulseHintTransform.Position);
    }

    public void StopPulseHint()
    {
        if (m_PulseHint == null) return;
        m_PulseHint.OnDoneDelegate = null;
        m_PulseHint.StopHint();
        m_PulseHint.Node.Active = false;
        m_PulseHint.Node.Position = default;
    }

    /// <summary>Flies once around the stable.</summary>
    public void Celebrate(Action onDone) => LoopAroundStable(CelebrationSpeed, onDone);

    /// <summary>Flies around the stable. onDone is called even if there is no path to fly.</summary>
    public void LoopAroundStable(float flightSpeed, Action? onDone)
    {
        if (m_LoopAroundStable == null || Guide is not { FairyGuide: not null } guide)
        {
            onDone?.Invoke();
            return;
        }
        m_LoopAroundStable.PreCalculatePoints();
        guide.FlightSpeed = flightSpeed;
        m_IdleTimer.Stop();
        guide.CancelMovement();
        guide.ClearCallbacks();
        isCelebrating = true;
        guide.FollowPath(m_LoopAroundStable, eFairyGuideStateId.IDLE_STATE, () =>
        {
            isCelebrating = false;
            m_IdleTimer.Start(IDLE_TIME);
            guide.FlightSpeed = FAIRY_GUIDE_SPEED;
            onDone?.Invoke();
        });
    }
}
