// Steps that show how it is done: the fairy brushes and feeds, and two bubbles move as fingers do to resize an item.
using VelMora.Extensions;
using Vorel.Sprites;
using Vorel.Types.Coroutines;
using Vorel.Utilities;

namespace Velmora;

public class ActivityBrushFtuxState : ActivityFtuxState
{
    public const float WAIT_TIME = 0.2f;

    [Stored] public Node m_BrushAnimationLocation = null!;
    readonly Timer m_WaitTimer = new(WAIT_TIME);

    public override void OnBegin()
    {
        m_WaitTimer.OnDone = Demonstrate;
        Demonstrate();
        Reminder.Task = VoiceoverResourcesData.FTUX_05_GROOMING_HINT;
        base.OnBegin();
    }

    void Demonstrate() => Fairy?.PlayBrushCharacter(m_BrushAnimationLocation.Position, true);

    public override void UpdateState()
    {
        m_WaitTimer.Update();
        if (Fairy is { IsPlaying: false } && !m_WaitTimer.IsStarted) m_WaitTimer.Start();
        base.UpdateState();
    }

    public override void StartEndingSequence(Action? onDone)
    {
        m_WaitTimer.Stop();
        Reminder.End(VoiceoverResourcesData.FTUX_05_GROOMING_HINT);
        base.StartEndingSequence(onDone);
    }
}

public class ActivityFoodFtuxState : ActivityFtuxState
{
    public const float WAIT_TIME = 2;

    [Stored] public FoodGameController m_FoodGameController = null!;
    [Stored] public Node m_FairyFoodItem = null!, m_EndTransform = null!;
    [Stored] public Vector3 m_OffsetFairyGuideItem = new(-100, 0, -70);
    [Stored] public float m_CarrySpeed = 300;                                               // slow enough to follow
    readonly Timer m_WaitTimer = new(WAIT_TIME);

    public override void OnBegin()
    {
        m_WaitTimer.OnDone = Demonstrate;
        Demonstrate();
        Reminder.Task = VoiceoverResourcesData.FTUX_09_FEEDING_HINT;
        base.OnBegin();
    }

    void Demonstrate()
    {
        if (!m_FoodGameController.HasItem || Fairy is not { } fairy) return;
        fairy.FadeInIdle(m_FoodGameController.Node.Position + m_OffsetFairyGuideItem, true, () =>
        {
            fairy.SetFairyGuideSpeed(m_CarrySpeed);
            fairy.PlayDragItem(m_FairyFoodItem, m_EndTransform.Position, FairyGuideContext.ePointDirection.RIGHT, () =>
            {
                PutFoodBack();
                fairy.FairyGuideFadeOut(m_WaitTimer.Start, false);
            });
        });
    }

    void PutFoodBack()
    {
        if (Fairy is { } fairy) fairy.SetFairyGuideSpeed(fairy.m_FairySpeed);
        m_FairyFoodItem.Active = false;
        m_FairyFoodItem.SetParent(Node);
        m_FairyFoodItem.LocalPosition = Vector3.Zero;
    }

    public override void UpdateState()
    {
        base.UpdateState();
        m_WaitTimer.Update();
    }

    public override void StartEndingSequence(Action? onDone)
    {
        m_WaitTimer.Stop();
        Tween.KillAll(m_FairyFoodItem);
        PutFoodBack();
        Reminder.End(VoiceoverResourcesData.FTUX_09_FEEDING_HINT);
        base.StartEndingSequence(onDone);
    }
}

public class ActivityDecorFtuxState : ActivityFtuxState
{
    public const float WAIT_TIME = 0.5f, FADE_TIME = 0.2f;

    [Stored] public DecorationStickerOnStageManager? m_DecorationStickerOnStageManager;
    [Stored] public float m_PinchAnimationTime = 1.5f;
    [Stored] public int m_NumberOfPinchAnimations = 2;
    [Stored] public List<VorelSprite> m_PinchBubbles = [];
    [Stored] public Vector3 m_PinchOffset = new(200, 200, -50);
    /// <summary>Minimum height of the bubbles: touching them on an item half under the shelf would put it away.</summary>
    [Stored] public float m_MinHeight = float.MinValue;
    readonly Timer m_WaitTimer = new(WAIT_TIME);
    Node? m_DecorationObject;
    int m_CurrentPinchAnimationNumber;

    ActivityDecorFtuxContext? DecorContext => m_ActivityFtuxContext as ActivityDecorFtuxContext;

    public override void OnBegin()
    {
        if (m_CurrentPinchAnimationNumber < m_NumberOfPinchAnimations)
        {
            m_WaitTimer.OnDone = OnWaitTimerDone;
            m_WaitTimer.Start();
            StableSaveManager.Instance.DecorFtuxComplete = true;
            DecorContext?.LogCompleted();
        }
        else DecorContext?.NextActivityFtux();
        base.OnBegin();
    }

    void OnWaitTimerDone()
    {
        m_DecorationObject = DecorContext?.CurrentSticker.IfExists();
        if (m_CurrentPinchAnimationNumber >= m_NumberOfPinchAnimations || m_DecorationObject == null || m_PinchBubbles.Count < 2)
        {
            DecorContext?.NextActivityFtux();
            return;
        }
        m_CurrentPinchAnimationNumber++;
        Follow();
        foreach (var bubble in m_PinchBubbles)
        {
            bubble.Alpha = 0;
            bubble.Node.Active = true;
        }
        PlaceBubble(0, m_PinchOffset);
        PlaceBubble(1, -m_PinchOffset);
        Fade(1, Pinch);
    }

    // Keeps the bubbles on the item if it is moved meanwhile.
    void Follow()
    {
        if (m_DecorationObject is { Exists: true, Position: var position })
            Node.Position = new(position.X, MathF.Max(position.Y, m_MinHeight), Node.Position.Z);
    }

    void PlaceBubble(int index, Vector3 offset) => m_PinchBubbles[index].Node.LocalPosition = AtBubbleDepth(offset);
    Vector3 AtBubbleDepth(Vector3 offset) => offset with { Z = m_PinchBubbles[0].Node.LocalPosition.Z };

    void Fade(float alpha, Action onDone) => this.StartStoppableCoroutine(FadeExtensions.FadeVorelSprites(m_PinchBubbles, FADE_TIME, alpha, onDone), true);

    void Pinch() => Move(m_PinchBubbles[0].MeshRenderer.Bounds.Size / 2, -m_PinchBubbles[1].MeshRenderer.Bounds.Size / 2, Zoom);
    void Zoom() => Move(m_PinchOffset, -m_PinchOffset, () => Fade(0, m_WaitTimer.Start));

    void Move(Vector3 first, Vector3 second, Action onDone)
    {
        Tween.Move(m_PinchBubbles[0].Node, AtBubbleDepth(first), m_PinchAnimationTime, local: true).With(Ease.InOutQuad);
        Tween.Move(m_PinchBubbles[1].Node, AtBubbleDepth(second), m_PinchAnimationTime, local: true).With(Ease.InOutQuad).OnComplete(onDone);
    }

    public override void UpdateState()
    {
        m_WaitTimer.Update();
        if (m_DecorationObject is { Exists: false })                                        // it was put away during the lesson
        {
            m_DecorationObject = null;
            DecorContext?.NextActivityFtux();
        }
        Follow();
        base.UpdateState();
    }

    public override void StartEndingSequence(Action? onDone)
    {
        m_WaitTimer.Stop();
        StopCoroutines();
        foreach (var bubble in m_PinchBubbles)
        {
            Tween.KillAll(bubble.Node);
            bubble.Node.Active = false;
        }
        base.StartEndingSequence(onDone);
    }

    public override void Reset() => m_CurrentPinchAnimationNumber = 0;
}
