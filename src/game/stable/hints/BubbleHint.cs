using Vorel.Utilities;

namespace Velmora;

/// <summary>A thought of the horse: bubbles grow one after another, and the last one shows an item.</summary>
public class BubbleHint : Component
{
    public static readonly Vector3 MIN_SCALE = Vector3.Zero, MAX_SCALE = Vector3.One, PUNCH_SCALE = new(0.5f, 0.5f, 1);
    public const float DEFAULT_DURATION = 5, SCALE_TIME = 0.3f, PUNCH_TIME = 1;

    [Stored] public List<Node> m_ItemAnchors = [];
    [Stored] public List<Hover> m_Bubbles = [];
    [Stored] public Particles? m_PoofParticles;
    readonly Timer m_Timer = new(DEFAULT_DURATION);
    Action? m_OnBubbleDone;
    Node? m_CurrentItem;
    string m_CurrentItemID = "";

    public bool IsShowing { get; private set; }

    protected override void OnCreated()
    {
        m_Timer.OnDone = () => Hide(false);
        foreach (var bubble in m_Bubbles) bubble.Node.LocalScale = MIN_SCALE;
    }

    [Pausable] protected override void OnFrame() => m_Timer.Update();

    protected override void OnDestroyed()
    {
        m_Timer.OnDone = null;
        foreach (var bubble in m_Bubbles)
            if (bubble != null) Tween.KillAll(bubble.Node);
    }

    public void Show(Node? itemToBeDisplayed, Vector3 position, float duration, string itemId, int anchorIndex, Action? onDone)
    {
        foreach (var bubble in m_Bubbles)
        {
            Tween.KillAll(bubble.Node);
            bubble.Node.LocalScale = MIN_SCALE;
        }
        if (m_CurrentItem != null && m_CurrentItemID != itemId)
        {
            Destroy(m_CurrentItem);
            m_CurrentItem = null;
        }
        if (m_CurrentItem == null && itemToBeDisplayed != null && m_ItemAnchors.Count > 0)
        {
            m_CurrentItem = Copy(itemToBeDisplayed, m_ItemAnchors[anchorIndex < m_ItemAnchors.Count && anchorIndex >= 0 ? anchorIndex : 0]);
            m_CurrentItem.LocalPosition = Vector3.Zero;
            m_CurrentItem.LocalScale = Vector3.One;
            m_CurrentItem.Active = true;
            foreach (var sprite in m_CurrentItem.FindAll<Vorel.Sprites.VorelSprite>(true)) sprite.Alpha = 1;
        }
        m_Timer.Stop();
        (m_CurrentItemID, m_OnBubbleDone) = (itemId, onDone);
        Node.Position = position;
        IsShowing = true;
        for (int i = 0; i < m_Bubbles.Count; i++)
        {
            var bubble = m_Bubbles[i];
            bool isLast = i == m_Bubbles.Count - 1;
            Tween.Scale(bubble.Node, MAX_SCALE, SCALE_TIME).Delay(SCALE_TIME * i).With(Ease.InQuad).OnComplete(() =>
            {
                Tween.Punch(bubble.Node, PUNCH_SCALE, PUNCH_TIME, scale: true);
                bubble.IsHovering = true;
                if (isLast) m_Timer.Start(duration);
            });
        }
    }

    public void StopBubbleHint(bool immediate)
    {
        m_OnBubbleDone = null;
        Hide(immediate);
    }

    public void Hide(bool immediate)
    {
        if (!IsShowing) return;
        IsShowing = false;
        m_Timer.Stop();
        for (int i = m_Bubbles.Count - 1; i >= 0; i--)
        {
            var bubble = m_Bubbles[i];
            bool isFirst = i == 0;
            Tween.KillAll(bubble.Node);
            if (immediate)
            {
                m_PoofParticles?.Play();
                bubble.Node.LocalScale = MIN_SCALE;
                if (isFirst) OnHidden();
                continue;
            }
            Tween.Scale(bubble.Node, MIN_SCALE, SCALE_TIME).Delay(SCALE_TIME * (m_Bubbles.Count - 1 - i)).With(Ease.InQuad).OnComplete(() =>
            {
                bubble.IsHovering = false;
                if (isFirst) OnHidden();
            });
        }
    }

    void OnHidden()
    {
        m_Bubbles[0].IsHovering = false;
        Pending.Take(ref m_OnBubbleDone)?.Invoke();
    }
}
