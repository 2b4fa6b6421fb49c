namespace Vorel.UI.Components.Text;

/// <summary>A paragraph laid out word by word. In its text, a word that starts with "/" is replaced by a line break, "^" indents, "@" makes a
/// word bold, "#3" inserts an image.</summary>
public class TextArea : Component
{
    public const int MultipleSpacesCount = 10;
    const int Indentation = 4;                                      // in spaces
    static readonly Property top = "_PositionTop", bottom = "_PositionBottom";

    [Stored] public string DefaultText = "";
    [Stored] public float CharacterSize = 1;
    [Stored] public Color LetterColor = new(0, 0, 0, 1);
    [Stored] public float LineHeight = 50;

    /// <summary>Scenes may set these two, but the layout ignores them.</summary>
    [Stored] public bool UseMultipleSpaces;
    [Stored] public Color TextColor = new(0, 0, 0, 1);
    [Stored] public Vector3 BoldTextOffset;
    [Stored] public List<Node> TextObjects = [];
    [Stored] public bool ShouldAlignCenter;
    [Stored] public float TextObjectOffsetY;
    [Stored] public Shader? ClippingTextMeshShader, ClippingImageShader;
    [Stored] public Node? ClippingShaderTop, ClippingShaderBottom;

    /// <summary>Templates with left-aligned 3D texts.</summary>
    [Stored] public Node NormalTextPrefab = null!, BoldTextPrefab = null!;

    /// <summary>Its width determines the line width.</summary>
    [Stored] public BoxCollider TextBounds = null!;

    readonly List<Node> lines = [];

    public string Text { get; protected set; } = "";
    public string[] Words { get; private set; } = [];
    public List<Node> TextMeshes { get; private set; } = [];
    public int LineCount => lines.Count;
    protected float WordSpacing = 1;

    float Width => TextBounds.Bounds.Size.X;

    protected override void OnCreated()
    {
        Destroy(Node.Get<WorldText>());
        var probe = Copy(NormalTextPrefab, Node);
        WordSpacing = WidthOf(probe, "a a") - 2 * WidthOf(probe, "a");
        DestroyNow(probe);

        LoadDefaultText();
        Build();
        if (Node.Get<BoxCollider>() is not { } box) return;
        float height = GetFlowTextHeight();
        box.Size = new(Width, height, box.Bounds.Size.Z);
        box.Center = new(0, LineHeight - height / 2, 0);
    }

    static float WidthOf(Node word, string text)
    {
        var worldText = word.Find<WorldText>()!;
        worldText.Text = text;
        return worldText.Bounds.Size.X;
    }

    public void SetText(string newText)
    {
        Text = newText;
        Build();
    }

    public float GetFlowTextHeight() => LineHeight * (LineCount + 1);
    public virtual void LoadDefaultText() => Text = DefaultText;
    protected virtual string ParseAndReplaceText(string text) => text;
    protected virtual float GetLineBreakIndentation() => 0;

    public virtual void Build()
    {
        Clear();
        Text = ParseAndReplaceText(Text);
        Words = Text.Split(' ', '\n');
        float x = 0;
        NewLine();
        foreach (string rawWord in Words)
        {
            string word = rawWord;
            if (word.StartsWith('/'))
            {
                NewLine();
                x = 0;
                continue;
            }
            if (word.StartsWith('^'))
            {
                word = word[1..];
                x += Indentation * WordSpacing;
            }
            x = word.StartsWith('#') ? PlaceImage(word, x) : PlaceWord(word, x);
        }
        if (ShouldAlignCenter) CenterLines();
    }

    // Inline images belong to the area and are kept when its lines are destroyed.
    void Clear()
    {
        foreach (var image in TextObjects)
            if (image != null && lines.Contains(image.Parent!)) image.SetParent(Node);
        foreach (var line in lines) DestroyNow(line);
        lines.Clear();
        TextMeshes = [];
    }

    void NewLine()
    {
        lines.Add(new Node($"Line{-lines.Count}", Node));
        lines[^1].LocalPosition = new(-Width / 2, (1 - lines.Count) * LineHeight, 0);
    }

    float PlaceWord(string word, float x)
    {
        bool isBold = word.StartsWith('@');
        if (isBold) word = word[1..];
        var node = Copy(isBold ? BoldTextPrefab : NormalTextPrefab, lines[^1]);
        node.LocalScale = new(CharacterSize);
        float width = word == "" ? 0 : WidthOf(node, word);
        node.Find<WorldText>()!.Text = word;
        if (x > 0 && x + width > Width)
        {
            NewLine();
            node.SetParent(lines[^1], keepWorld: false);
            x = GetLineBreakIndentation();
        }
        node.LocalPosition = new Vector3(x, 0, 0) + (isBold ? BoldTextOffset : Vector3.Zero);
        var worldText = node.Find<WorldText>()!;
        worldText.Color = LetterColor;
        Clip(worldText, ClippingTextMeshShader);
        TextMeshes.Add(node);
        return x + width + WordSpacing + (isBold ? BoldTextOffset.X : 0);
    }

    float PlaceImage(string word, float x)
    {
        int index = word.Length > 1 ? word[1] - '0' : -1;
        if (index < 0 || index >= TextObjects.Count)
        {
            Log.Info($"The text \"{Node.Name}\" has no image {word}");
            return x;
        }
        var image = TextObjects[index];
        var renderers = image.FindAll<Renderer>();
        float width = renderers.Length == 0 ? 0 : renderers.Max(renderer => renderer.Bounds.Size.X);
        image.SetParent(lines[^1], keepWorld: false);
        image.LocalPosition = new(x + width / 2, TextObjectOffsetY, 0);
        foreach (var renderer in renderers) Clip(renderer, ClippingImageShader);
        return x + width + WordSpacing;
    }

    void Clip(Renderer renderer, Shader? shader)
    {
        if (shader == null) return;
        if (renderer.SharedMaterial == null) renderer.Material = new(shader);
        else renderer.Material.Shader = shader;
        renderer.Material.Set(top, ClippingShaderTop?.Position.Y ?? float.MaxValue);
        renderer.Material.Set(bottom, ClippingShaderBottom?.Position.Y ?? float.MinValue);
    }

    void CenterLines()
    {
        foreach (var line in lines)
        {
            var renderers = line.FindAll<Renderer>();
            if (renderers.Length == 0) continue;
            var bounds = renderers[0].Bounds;
            foreach (var renderer in renderers) bounds.Include(renderer.Bounds);
            line.Position += new Vector3(TextBounds.Bounds.Center.X - bounds.Center.X, 0, 0);
        }
    }
}

/// <summary>A text area that shows a localized text.</summary>
public class LocalizedTextArea : TextArea
{
    [Stored] public string LocalizedKey = "";

    public override void LoadDefaultText()
    {
        Text = LocalizedTextUtility.GetLocalizedText(LocalizedKey, LocalizedKey);
        if (Text != "") return;
        Text = DefaultText;
        Log.Info($"LocalizedTextArea, LoadDefaultText: \"{Node.Name}\", invalid key \"{LocalizedKey}\", using default text string: \"{DefaultText}\"");
    }
}
