using Engine.Canvases;
using Vorel.UI;

namespace Vorel.Legal.UI;

/// <summary>Updates itself whenever its rectangle is resized.</summary>
public abstract class ResizedComponent : Component
{
    bool isUpdating;

    protected override void OnEnabled()
    {
        if (Node.Rect is { } rect) rect.Resized += OnResized;
        OnResized();
    }

    protected override void OnDisabled() { if (Node.Rect is { } rect) rect.Resized -= OnResized; }

    void OnResized()
    {
        if (isUpdating) return;
        isUpdating = true;
        Apply();
        isUpdating = false;
    }

    protected abstract void Apply();
}

/// <summary>Keeps its height at a fixed share of a container's height.</summary>
public class RelativeHeightScaler : ResizedComponent
{
    [Stored] public Node? _containerRect;
    [Stored] public float _percentOfContainer;
    AnchoredRect? _rectTransform;

    /// <summary>Stores the current ratio. Meant for building screens.</summary>
    public void CacheCurrentValues()
    {
        if (_containerRect == null || _containerRect.Rect is not { ExtraSize.Y: not 0 } container) return;
        _rectTransform = Node.Rect;
        _percentOfContainer = _rectTransform!.ExtraSize.Y / container.ExtraSize.Y;
    }

    protected override void Apply() => Scale();

    public void Scale()
    {
        if (_containerRect == null || _containerRect.Rect is not { } container || (_rectTransform ??= Node.Rect) is not { } own) return;
        own.ExtraSize = own.ExtraSize with { Y = container.ExtraSize.Y * _percentOfContainer };
    }
}

public class UIScaleToParent : ResizedComponent
{
    AnchoredRect? _rectTransform;
    public AnchoredRect? RectTransform => _rectTransform ??= Node.Rect;
    protected override void Apply() => FitToParent();

    public void FitToParent()
    {
        if (Node.Parent?.Rect is { } parent && RectTransform is { } own) own.ExtraSize = own.ExtraSize with { Y = parent.ExtraSize.Y };
    }
}

/// <summary>Underlines a link across the width of its text.</summary>
public class UnderlineResizer : ResizedComponent
{
    const float WidthFactor = 1.15f, OffsetY = 5;

    [Stored] public VUIText? _text;
    [Stored] public Line? _underlineRenderer;

    protected override void Apply() => Resize();

    /// <summary>Width of the text on a single line.</summary>
    public float CalculateWidth() => _text == null ? 0 : ((IMeasurable)_text).GetPreferredSize(0);
    public float GetWidth() => _text == null ? 0 : Math.Min(_text.Node.Rect!.Size.X, CalculateWidth() * WidthFactor);

    public void Resize()
    {
        if (_underlineRenderer == null) return;
        float half = GetWidth() / 2;
        _underlineRenderer.Points = [new(-half, OffsetY, -1), new(half, OffsetY, -1)];
    }
}

public class AspectRatioHeightScaler : Component
{
    protected override void OnCreated()
    {
        if (IsEqualToScreenOrientation() && Node.Rect is { } rect) rect.ExtraSize = new(0, rect.ExtraSize.Y * Host.Height / Host.Width);
    }

    public static bool IsEqualToScreenOrientation() => Host.Width < Host.Height;
}
