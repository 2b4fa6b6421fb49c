namespace Vorel.UI.Components.Text;

/// <summary>A label that shrinks, and optionally wraps, until it fits its node's box collider.</summary>
public class BoundedText : Component
{
    [Stored] public bool IsMultiline;
    [Stored] public float CharacterSizeMin = 0.02f;
    [Stored] public float MultilineCharacterSizeStep = 0.5f;
    [Stored] public Color TextColor = new(0, 0, 0, 1);
    [Stored] public bool IgnoreTextColor;
    [Stored] public bool _cancelRefreshIfTextSizeIsZero;

    TextSizeCalculator? _textSizeCalculator;
    WorldText? worldText;
    bool _isInitialized;

    public float DefaultCharacterSize { get; set; }

    /// <summary>The text as last fitted.</summary>
    public string CurrentText { get; private set; } = "";
    public event Action? OnTextRefreshed;

    protected override void OnFirstFrame() => Initialize();

    public void Initialize()
    {
        if (_isInitialized) return;
        _isInitialized = true;
        worldText = Node.Get<WorldText>();
        if (worldText == null) return;
        DefaultCharacterSize = worldText.Scale;
        CurrentText = worldText.Text;
        _textSizeCalculator = new(worldText);
        Refresh();
        if (!IgnoreTextColor) SetTextColor(TextColor, useMaterialColor: true);
    }

    public virtual void UpdateText(string text)
    {
        Initialize();
        if (worldText == null || worldText.Text == text) return;
        worldText.Scale = DefaultCharacterSize;
        worldText.Text = ParseAndReplaceText(text);
        Refresh();
    }

    protected virtual string ParseAndReplaceText(string text) => text;

    public void SetTextColor(Color newTextColor, bool useMaterialColor)
    {
        Initialize();
        TextColor = newTextColor;
        if (worldText == null) return;
        if (useMaterialColor && worldText.SharedMaterial != null) worldText.Material.Tint = newTextColor;
        else worldText.Color = newTextColor;
    }

    public void ForceRefresh() => Refresh();

    /// <summary>Refits the label if other code has changed its text directly.</summary>
    protected override void OnLateFrame()
    {
        if (worldText == null || worldText.Text == CurrentText) return;
        worldText.Scale = DefaultCharacterSize;
        Refresh();
    }

    protected override void OnDestroyed() => _textSizeCalculator = null;

    void Refresh()
    {
        if (worldText == null || _textSizeCalculator is not { } calculator) return;
        if (_cancelRefreshIfTextSizeIsZero && calculator.Height == 0 && calculator.Width == 0) return;

        if (Node.Get<BoxCollider>() is { } box)
        {
            var boxSize = box.IsLive ? box.Bounds.Size : box.Size * Node.WorldScale;
            var rotation = Node.Rotation;
            Node.Rotation = Quaternion.Identity;
            calculator.Reset();
            Fit(worldText, calculator, Math.Abs(boxSize.X), Math.Abs(boxSize.Y));
            Node.Rotation = rotation;
        }
        CurrentText = worldText.Text;
        OnTextRefreshed?.Invoke();
    }

    void Fit(WorldText label, TextSizeCalculator calculator, float width, float height)
    {
        string text = label.Text;
        label.Text = LocalizedTextUtility.FormatMultiline(text, width, calculator.WidthCalculator);
        if (!IsMultiline) label.Text = label.Text.Replace('\n', ' ');
        while (IsMultiline && height < calculator.Height && label.Scale > CharacterSizeMin)
        {
            float smaller = MultilineCharacterSizeStep > 0 ? label.Scale - MultilineCharacterSizeStep : 0;
            label.Scale = Math.Max(CharacterSizeMin, smaller);
            calculator.Reset();
            label.Text = LocalizedTextUtility.FormatMultiline(text, width, calculator.WidthCalculator);
        }

        float textWidth = calculator.Width;
        if (textWidth > width) label.Scale = Math.Min(label.Scale, Math.Max(CharacterSizeMin, label.Scale * width / textWidth));
    }
}
