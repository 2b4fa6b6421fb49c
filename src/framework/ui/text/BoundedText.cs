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
    WorldText? mesh;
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
        mesh = Node.Get<WorldText>();
        if (mesh == null) return;
        DefaultCharacterSize = mesh.Scale;
        CurrentText = mesh.Text;
        _textSizeCalculator = new(mesh);
        Refresh();
        if (!IgnoreTextColor) SetTextColor(TextColor, useMaterialColor: true);
    }

    public virtual void UpdateText(string text)
    {
        Initialize();
        if (mesh == null || mesh.Text == text) return;
        mesh.Scale = DefaultCharacterSize;
        mesh.Text = ParseAndReplaceText(text);
        Refresh();
    }

    protected virtual string ParseAndReplaceText(string text) => text;

    public void SetTextColor(Color newTextColor, bool useMaterialColor)
    {
        Initialize();
        TextColor = newTextColor;
        if (mesh == null) return;
        if (useMaterialColor && mesh.SharedMaterial != null) mesh.Material.Tint = newTextColor;
        else mesh.Color = newTextColor;
    }

    public void ForceRefresh() => Refresh();

    /// <summary>Refits the label if other code has changed its text directly.</summary>
    protected override void OnLateFrame()
    {
        if (mesh == null || mesh.Text == CurrentText) return;
        mesh.Scale = DefaultCharacterSize;
        Refresh();
    }

    protected override void OnDestroyed() => _textSizeCalculator = null;

    void Refresh()
    {
        if (mesh == null || _textSizeCalculator is not { } sizes) return;
        if (_cancelRefreshIfTextSizeIsZero && sizes.Height == 0 && sizes.Width == 0) return;

        if (Node.Get<BoxCollider>() is { } box)
        {
            var room = box.IsLive ? box.Bounds.Size : box.Size * Node.WorldScale;
            var turned = Node.Rotation;
            Node.Rotation = Quaternion.Identity;
            sizes.Reset();
            Fit(mesh, sizes, Math.Abs(room.X), Math.Abs(room.Y));
            Node.Rotation = turned;
        }
        CurrentText = mesh.Text;
        OnTextRefreshed?.Invoke();
    }

    void Fit(WorldText label, TextSizeCalculator sizes, float width, float height)
    {
        string text = label.Text;
        label.Text = LocalizedTextUtility.FormatMultiline(text, width, sizes.Measurer);
        if (!IsMultiline) label.Text = label.Text.Replace('\n', ' ');
        while (IsMultiline && height < sizes.Height && label.Scale > CharacterSizeMin)
        {
            float smaller = MultilineCharacterSizeStep > 0 ? label.Scale - MultilineCharacterSizeStep : 0;
            label.Scale = Math.Max(CharacterSizeMin, smaller);
            sizes.Reset();
            label.Text = LocalizedTextUtility.FormatMultiline(text, width, sizes.Measurer);
        }

        float used = sizes.Width;
        if (used > width) label.Scale = Math.Min(label.Scale, Math.Max(CharacterSizeMin, label.Scale * width / used));
    }
}
