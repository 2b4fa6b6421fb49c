namespace Scroller.Rotation;

/// <summary>An element of a wheel. A coroutine can wait until it has loaded.</summary>
public class ScrollableObject : Component, IWait
{
    [Stored] public string m_ID = "";
    protected bool m_IsVisible;

    public string ID { get => m_ID; set => m_ID = value; }
    public bool IsVisible => m_IsVisible;
    public virtual bool IsLoading => false;
    public bool IsOver => !IsLoading;

    protected override void OnCreated()
    {
        if (m_ID.Length == 0) m_ID = Node.Name;
    }

    public virtual void OnFocusChanged(bool isFocused) { }

    public virtual void Show()
    {
        m_IsVisible = true;
        Node.Active = true;
    }

    public virtual void Hide()
    {
        m_IsVisible = false;
        Node.Active = false;
    }

    public virtual void OnChangedParent(Node parentTransform)
    {
        Node.SetParent(parentTransform);
        (Node.LocalRotation, Node.LocalPosition) = (Quaternion.Identity, Vector3.Zero);
    }
}

/// <summary>A position on the wheel's rim. Takes an element inside the visible arc, and returns it outside.</summary>
public class RotationScrollItemContainer : Component, IWait
{
    const float MaxAngle = 270;

    protected ScrollableObject? m_ScrollableObject;
    protected bool m_Isvisible;

    public ScrollableObject? ScrollableObject => m_ScrollableObject;
    public bool IsVisible => m_Isvisible;
    public bool KeepVisible { get; set; }
    public int ScrollIndex { get; set; }
    public RotationScroller? ParentScroller { get; set; }
    public bool IsLoading => ScrollableObject is { IsLoading: true };
    public bool IsOver => !IsLoading;

    public void UpdateVisibility()
    {
        if (Time.IsPaused || (KeepVisible && m_Isvisible)) return;
        bool isInView = CalculateVisiablity();
        if (isInView && !m_Isvisible) OnItemBecameVisible(GetScrollableObject());
        else if (!isInView && m_Isvisible) OnItemBecameInvisible();
    }

    public bool CalculateVisiablity()
    {
        if (ParentScroller == null) return false;
        float angle = (Node.Angles.Z + 450) % 360;
        if (angle < 0) angle += 360;
        if (angle >= MaxAngle) angle -= 360;
        return MathF.Abs(angle - ParentScroller.BaseAngle) < ParentScroller.VisibleAngle / 2;
    }

    public void OnItemBecameVisible()
    {
        if (!m_Isvisible) OnItemBecameVisible(GetScrollableObject());
    }

    public virtual void OnItemBecameVisible(ScrollableObject? target)
    {
        if (m_Isvisible) return;
        m_ScrollableObject = target;
        ParentScroller?.OnElementVisibiltyChanged(target, true);
        if (target == null) return;
        target.Show();
        target.OnChangedParent(Node);
        m_Isvisible = true;
    }

    public virtual void OnItemBecameInvisible()
    {
        if (!m_Isvisible) return;
        if (ScrollableObject is { } shown)
        {
            ParentScroller?.OnElementVisibiltyChanged(shown, false);
            TakeBackScrollableObject(shown);
            shown.Hide();
            m_ScrollableObject = null;
        }
        m_Isvisible = false;
    }

    public virtual ScrollableObject? GetScrollableObject() => ParentScroller?.GetScrollableObject();
    public virtual void TakeBackScrollableObject(ScrollableObject scrollableObject) => ParentScroller?.TakeBackScrollableObject(scrollableObject);
}
