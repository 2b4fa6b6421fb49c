using Engine.Canvases;
using Vorel.UI;

namespace Vorel.Legal.UI;

/// <summary>Does its work whenever its rectangle has changed.</summary>
public abstract class ResizedComponent : Component
{
    bool isAtWork;

    protected override void OnEnabled()
    {
        if (Node.Rect is { } rect) rect.Resized += OnResized;
        OnResized();
    }

    protected override void OnDisabled() { if (Node.Rect is { } rect) rect.Resized -= OnResized; }

    void OnResized()
    {
        if (isAtWork) return;
        isAtWork = true;
        Apply();
        isAtWork = false;
    }

    protected abstract void Apply();
}

/// <summary>Always the same part of a container's height.</summary>
public class RelativeHeightScaler : ResizedComponent
{
    [Stored] public Node? _containerRect;
    [Stored] public float _percentOfContainer;
    RectPlace? _rectTransform;

    /// <summary>For those who build screens: keeps the present proportion.</summary>
    public void CacheCurrentValues()
    {
        if (_containerRect == null || _containerRect.Rect is not { SizeDelta.Y: not 0 } container) return;
        _rectTransform = Node.Rect;
        _percentOfContainer = _rectTransform!.SizeDelta.Y / container.SizeDelta.Y;
    }

    protected override void Apply() => Scale();

    public void Scale()
    {
        if (_containerRect == null || _containerRect.Rect is not { } container || (_rectTransform ??= Node.Rect) is not { } own) return;
        own.SizeDelta = own.SizeDelta with { Y = container.SizeDelta.Y * _percentOfContainer };
    }
}

public class UIScaleToParent : ResizedComponent
{
    RectPlace? _rectTransform;
    public RectPlace? RectTransform => _rectTransform ??= Node.Rect;
    protected override void Apply() => FitToParent();

    public void FitToParent()
    {
        if (Node.Parent?.Rect is { } parent && RectTransform is { } own) own.SizeDelta = own.SizeDelta with { Y = parent.SizeDelta.Y };
    }
}

/// <summary>A line below a link, as wide as its words.</summary>
public class UnderlineResizer : ResizedComponent
{
    const float Excess = 1.15f, Height = 5;

    [Stored] public VUIText? _text;
    [Stored] public Line? _underlineRenderer;

    protected override void Apply() => Resize();

    /// <summary>The words in one line.</summary>
    public float CalculateWidth() => _text == null ? 0 : ((IWishes)_text).Wish(0);
    public float GetWidth() => _text == null ? 0 : Math.Min(_text.Node.Rect!.Size.X, CalculateWidth() * Excess);

    public void Resize()
    {
        if (_underlineRenderer == null) return;
        float half = GetWidth() / 2;
        _underlineRenderer.Points = [new(-half, Height, -1), new(half, Height, -1)];
    }
}

public class AspectRatioHeightScaler : Component
{
    protected override void OnCreated()
    {
        if (IsEqualToScreenOrientation() && Node.Rect is { } rect) rect.SizeDelta = new(0, rect.SizeDelta.Y * Host.Height / Host.Width);
    }

    public static bool IsEqualToScreenOrientation() => Host.Width < Host.Height;
}
