namespace Vorel.UI.Scrollers;

/// <summary>Which edge of an item is aligned with the tray's axis.</summary>
public enum ScrollDataItemAlignment { Center, LeftOrBottom, RightOrTop }

/// <summary>One entry of a tray: what is displayed for it, and its sounds and touch feedback.</summary>
public class ScrollDataItem : Component, IComparable
{
    [Stored] public Node? ToBeDisplayed;                                                    // inactive while no container shows it
    [Stored] public Collider? ItemCollider;                                                 // determines the size, if set
    [Stored] public Sound? SfxDown, SfxTouchBegin, SfxTouchEnded, SfxTap;
    [Stored] public ScrollDataItemAlignment Alignment;
    [Stored] public float AlignmentPadding;
    [Stored] public string? _itemID;
    [Stored] public Node? _highlightItem;
    [Stored] public bool _itemIsHighlighted;
    [Stored] public bool _showInTray = true;
    [Stored] public bool _enableItemTappedFeedback;
    [Stored] public Vector3 _feedbackPositionOffset, _feedbackScaleOffset;

    public virtual string? ItemID { get => _itemID; set => _itemID = value; }
    public bool ItemIsHighlighted { get => _itemIsHighlighted; set => _itemIsHighlighted = value; }
    public bool ShowInTray { get => _showInTray; set => _showInTray = value; }
    public bool ItemTappedFeedbackEnabled => _enableItemTappedFeedback;
    public Vector3 FeedbackPositionOffset => _feedbackPositionOffset;
    public Vector3 FeedbackScaleOffset => _feedbackScaleOffset;

    public Node? GetHighlightItem() => _highlightItem;

    /// <summary>Compares by node name.</summary>
    public virtual int CompareTo(object? obj)
    {
        if (obj is ScrollDataItem other) return string.Compare(Node.Name, other.Node.Name, StringComparison.CurrentCulture);
        if (obj != null) Log.Warning("CompareTo: Object is not an ScrollDataItem");
        return 0;
    }

    public virtual void HighlightItem(bool enable)
    {
        _itemIsHighlighted = enable;
        _highlightItem?.Active = enable;
    }
}
