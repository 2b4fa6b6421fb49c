using System.Text.RegularExpressions;
using Engine.Canvases;
using Vorel.Patterns.Pooling;
using Vorel.UI.Utilities;

namespace Vorel.UI;

/// <summary>Font and layout of pooled texts.</summary>
[Record]
public sealed class FontData
{
    [Stored] public Font? Font;
    [Stored] public float Size = 14, LineSpacing = 1, MinFontSize = 10, MaxFontSize = 40;
    [Stored] public FontStyle Style;
    [Stored] public bool IsBestFit, IsRichText = true, Wraps = true;
    [Stored] public Alignment Alignment = Alignment.TopLeft;

    public void Apply(VUIText text)
    {
        if (Font != null) text.Font = Font;
        text.FontSize = Size;
        text.LineSpacing = LineSpacing;
        text.IsRichText = IsRichText;
        text.Wraps = Wraps;
        text.Alignment = Alignment;
        (text.MinFontSize, text.MaxFontSize) = IsBestFit ? (MinFontSize, MaxFontSize) : (0, 0);
        text.SetStyle(Style);
    }
}

/// <summary>A long text, split into lines. A line with an img tag becomes an image.</summary>
public class VUITextContent : Component
{
    public static class Patterns
    {
        public static class GroupNames
        {
            public const string Src = "src";
        }

        public static readonly string Img = string.Format("""<img {0}=['"](?<{0}>[^"']*)?["']\s*/>""", GroupNames.Src);
    }

    public static class Expressions
    {
        public static readonly Regex Img = new(Patterns.Img, RegexOptions.IgnoreCase | RegexOptions.Compiled);
    }

    [Stored] public Alignment _textAlignment = Alignment.Center;
    [Stored] public FontData _fontData = new();
    [Stored] public VUIImagePool? _imagePool;
    [Stored] public VUITextPool? _textPool;
    Action? _layoutCompleted;
    CanvasElementEvents? _canvasElementEvents;

    public event Action? LayoutCompleted { add => _layoutCompleted += value; remove => _layoutCompleted -= value; }
    public string? Value { set => SetContent(value); }

    protected override void OnCreated()
    {
        GetOrAddEvents();
        SetFontData(_fontData);
    }

    CanvasElementEvents GetOrAddEvents()
    {
        if (_canvasElementEvents == null) _canvasElementEvents = Node.Get<CanvasElementEvents>() ?? Node.Add<CanvasElementEvents>();
        return _canvasElementEvents;
    }

    protected override void OnEnabled() => GetOrAddEvents().LayoutCompleted += OnLayoutCompleted;
    protected override void OnDisabled() => GetOrAddEvents().LayoutCompleted -= OnLayoutCompleted;

    public void SetFontData(FontData fontData)
    {
        if (_textPool == null) return;
        fontData.Alignment = _textAlignment;
        _textPool.FontData = _fontData;
    }

    public void ResetFontAlignment() => _fontData.Alignment = _textAlignment;

    public void SetContent(string? value)
    {
        ClearExistingContent();
        SetFontData(_fontData);                                      // OnCreated may not have run yet
        if (!string.IsNullOrEmpty(value))
            foreach (string line in value.Split('\n'))
            {
                if (Expressions.Img.Match(line) is { Success: true } image) AddChildImage(Node, LoadSprite(image.Groups[Patterns.GroupNames.Src].Value));
                else AddChildText(Node, line);
            }
        ForceLayoutRebuild();
    }

    public void ClearExistingContent()
    {
        foreach (var tag in Node.FindAll<GameObjectPoolTag>(includeInactive: true)) tag.Release();
    }

    public static Sprite? LoadSprite(string? path) => LoadTexture(path) is { } texture ? new(texture) { Name = texture.Name } : null;

    public static Texture? LoadTexture(string? filePath)
    {
        if (string.IsNullOrEmpty(filePath)) return null;
        var texture = Resources.Load<Texture>(Path.ChangeExtension(filePath, null));
        texture?.Name = Path.GetFileNameWithoutExtension(filePath);
        return texture;
    }

    public void AddChildImage(Node parent, Sprite? sprite)
    {
        if (sprite == null || _imagePool == null) return;
        var node = _imagePool.Get();
        node.Name = sprite.Name;
        node.SetParent(parent, keepWorld: false);
        node.SetLayer(parent.Layer, includeChildren: true);
        if (node.Get<VUIImage>() is { } image) image.Sprite = sprite;
    }

    public void AddChildText(Node parent, string? text)
    {
        if (text == null || _textPool == null) return;
        var node = _textPool.Get();
        node.SetParent(parent, keepWorld: false);
        node.SetLayer(parent.Layer, includeChildren: true);
        node.Get<VUIText>()?.SetValue(text);
    }

    public void ForceLayoutRebuild() => GetOrAddEvents().ForceRebuild();
    public void OnLayoutCompleted() => _layoutCompleted?.Invoke();
}

/// <summary>A pool of texts or images for VUITextContent, filled in advance, a few at a time.</summary>
public abstract class VUIContentPool : GameObjectPool
{
    [Stored] public bool _raycastTarget;
    [Stored] public float _fillInterval = 0.1f;
    [Stored] public int _fillCount;
    [Stored] public string _instanceName = "";

    protected override void OnCreated()
    {
        base.OnCreated();
        ContainerName = GetType().Name;
        ActionOnCreate += OnInstanceCreated;
        TemporalFill(_fillCount, _fillCount > 0 ? _fillInterval : 0);
    }

    protected override void OnDestroyed() => ActionOnCreate -= OnInstanceCreated;

    void OnInstanceCreated(Node node)
    {
        node.Name = _instanceName;
        SetupInstance(node);
    }

    protected abstract void SetupInstance(Node node);
}

public class VUITextPool : VUIContentPool
{
    public const string DefaultInstanceName = "Text";

    [Stored] public FontData _fontData = new();
    [Stored] public Color _color = new(1, 1, 1);

    public VUITextPool() => _instanceName = DefaultInstanceName;
    public FontData FontData { get => _fontData; set => _fontData = value; }

    protected override void SetupInstance(Node node)
    {
        var text = node.Add<VUIText>();
        _fontData.Apply(text);
        text.IsHitTestable = _raycastTarget;
        text.Color = _color;
    }
}

public class VUIImagePool : VUIContentPool
{
    public const string DefaultInstanceName = "Image";

    [Stored] public bool _preserveAspect = true;

    public VUIImagePool() => _instanceName = DefaultInstanceName;

    protected override void SetupInstance(Node node)
    {
        var image = node.Add<VUIImage>();
        image.KeepsAspectRatio = _preserveAspect;
        image.IsHitTestable = _raycastTarget;
    }
}
