// An item that is no longer held floats in place, and after a while returns to its shelf.

namespace Velmora;

public partial class StableTouchableGameController
{
    const float ReturnTime = 0.45f, VanishTime = 0.18f, FloatHeight = 12, FloatSpeed = 2.6f;

    Node? returningItem;                                                                    // on its way to the shelf
    float idleTime, floatPhase;

    /// <summary>Called whenever the item stops being held, for whatever reason.</summary>
    protected virtual void Release()
    {
        if (!IsHeld) return;
        (IsHeld, idleTime, m_DeltaDrag) = (false, 0, 0);
        m_TouchableComponent?.TouchHandler.ClaimedTouches.Clear();                          // the finger may still be down
        NotifyObservers(StableHintManager.USER_INACTIVE);
    }

    /// <summary>Leaves the item floating where it is.</summary>
    public virtual void Float()
    {
        Release();
        RepositionCollider();
    }

    public void PutBack()
    {
        ReturnToTray();
        NotifyNoCurrentItem();
    }

    /// <summary>Seconds for which a floating item waits to be picked up.</summary>
    protected virtual float IdleTimeout => float.PositiveInfinity;

    [Pausable] protected override void OnFrame()
    {
        if (IsHeld || m_CurrentItem is not { Exists: true } node) return;
        if (m_SceneBounds is { Bounds: var room })                                          // the window may have become narrower
            Node.Position = Node.Position with { X = Math.Clamp(Node.Position.X, room.Min.X, room.Max.X) };
        float before = MathF.Sin(floatPhase);
        floatPhase = (floatPhase + Time.Delta * FloatSpeed) % MathF.Tau;
        node.LocalPosition += new Vector3(0, (MathF.Sin(floatPhase) - before) * FloatHeight, 0);
        idleTime += Time.Delta;
        if (idleTime > IdleTimeout) FlyToTray();
    }

    protected virtual void FlyToTray()
    {
        if (m_StableBaseTrayItem is not { Exists: true } item || DetachItem() is not { } node) return;
        PutBack();
        returningItem = node;
        Tween.Move(node, PositionOf(item) with { Z = node.Position.Z }, ReturnTime).With(Ease.InOutQuad).OnComplete(() => ShrinkAndDestroy(node));
    }

    /// <summary>Detaches the item, so that it can finish its way while the next one appears.</summary>
    protected Node? DetachItem()
    {
        var node = m_CurrentItem.IfExists();
        m_CurrentItem = null;
        if (node == null) return null;
        Tween.KillAll(node);
        node.SetParent(Node.Parent);
        return node;
    }

    static void ShrinkAndDestroy(Node? node)
    {
        if (node is not { Exists: true }) return;
        Tween.KillAll(node);
        Tween.Scale(node, default, VanishTime).With(Ease.InQuad).OnComplete(() => Destroy(node));
    }

    // The shelf may have scrolled meanwhile, so the position is clamped to its edges.
    Vector3 PositionOf(StableBaseTrayItem item)
    {
        var position = item.ToBeDisplayed is { Exists: true } displayNode ? displayNode.Position : Node.Position;
        return m_ReturnToTrayBoxColliders is [{ Exists: true, Bounds: var shelf }, ..] ? Vector3.Clamp(position, shelf.Min, shelf.Max) : position;
    }
}
