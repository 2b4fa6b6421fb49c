using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Vorel.UI.Components.Text;

public delegate void OnCreditsOverDelegate();

/// <summary>Scrolls the credits up between two heights. Only the lines near the visible area exist. Players can drag and fling them.</summary>
public class Credits : Component, ITouchable
{
    const string Folder = "XML/Credits/EN/";
    const int MaxLines = 100;
    const float ImageSpacing = 1.2f, LineSpacing = 1.5f;
    static readonly Property top = "_PositionTop", bottom = "_PositionBottom";

    [Stored] public string FileName = "";

    /// <summary>Template of a line. Contains a 3D text.</summary>
    [Stored] public Node CreditsTextLineObj = null!;

    /// <summary>Lines appear at the bottom limit and disappear at the top limit. They are visible between the two clip limits.</summary>
    [Stored] public Node? TopLimitTransform, BottomLimitTransform, TopClipLimitTransform, BottomClipLimitTransform;
    [Stored] public float ScrollSpeed = 50;
    [Stored] public float SectionNameTextSize = 10, HeadingTextSize = 10, NameTextSize = 10, CopyrightTextSize = 10;
    [Stored] public Color TextColor = new(1, 1, 1, 1);
    [Stored] public bool IsAutoScroll, IsLooping;
    [Stored] public Shader? ClippingTextMeshShader, ClippingImageShader;
    [Stored] public Node[] ImageObjects = [];
    [Stored] public TouchPriority TouchPriority = TouchPriority.Interface6;

    readonly List<Node> lines = [];                                 // from top to bottom
    List<CreditsInfo>? entries;
    int nextEntryIndex;
    Coroutine? autoScrollCoroutine;
    KineticDrag drag;
    TouchableComponent? touchable;

    public OnCreditsOverDelegate? OnCreditsOver { get; set; }

    protected override void OnFirstFrame()
    {
        touchable = new(this, swallowsTouches: false);
        touchable.RegisterTouchComponent(TouchPriority);
    }

    protected override void OnDestroyed()
    {
        touchable?.UnregisterTouchComponent();
        OnCreditsOver = null;
    }

    public void StartCredits(OnCreditsOverDelegate? creditsOverCallBack)
    {
        entries ??= CreditsFile.Read(Folder + FileName);
        OnCreditsOver = creditsOverCallBack;
        FlushCredits();
        float y = (IsAutoScroll ? BottomLimitTransform : TopLimitTransform)?.Position.Y ?? 0;
        while (nextEntryIndex < Math.Min(entries.Count, MaxLines))
        {
            var line = CreateLine(entries[nextEntryIndex]);
            if (line != null)
            {
                float height = HeightOf(line);
                // a blank line before each heading
                if (lines.Count > 0) y -= HeightOf(lines[^1]) + (entries[nextEntryIndex].TextType == CreditsTextType.Heading ? height : 0);
                line.Position = line.Position with { Y = y };
                lines.Add(line);
            }
            nextEntryIndex++;
        }
        if (IsAutoScroll) autoScrollCoroutine = Run(AutoScroll());
    }

    public void FlushCredits()
    {
        autoScrollCoroutine?.Stop();
        foreach (var line in lines) DestroyNow(line);
        lines.Clear();
        nextEntryIndex = 0;
    }

    /// <summary>Logs every entry, as a help for editing the file.</summary>
    public void ConsoleLog()
    {
        string separator = new('-', 47);
        foreach (var entry in entries ?? []) Log.Info($"{separator}\n|----- Type: {entry.TextType}\n|------- Text : {entry.Text}\n{separator}");
    }

    static float HeightOf(Node line) => line.Get<BoxCollider>()!.Bounds.Size.Y;

    Node? CreateLine(CreditsInfo entry)
    {
        bool isImage = entry.TextType == CreditsTextType.Image;
        if (isImage && (entry.ImageIndex < 0 || entry.ImageIndex >= ImageObjects.Length))
        {
            Log.Info($"The credits have no image {entry.ImageIndex}");
            return null;
        }
        var line = Copy(isImage ? ImageObjects[entry.ImageIndex] : CreditsTextLineObj, Node);
        line.LocalPosition = Vector3.Zero;
        line.Layer = Node.Layer;
        if (line.Get<WorldText>() is { } label && !isImage)
        {
            label.Text = entry.Text;
            label.Color = TextColor;
            label.Scale = entry.TextType switch
            {
                CreditsTextType.SectionTitle => SectionNameTextSize, CreditsTextType.Heading => HeadingTextSize,
                CreditsTextType.Copyright => CopyrightTextSize, _ => NameTextSize
            };
        }
        if (line.Get<Renderer>() is { } renderer)
        {
            var size = renderer.Bounds.Size / line.WorldScale;
            line.GetOrAdd<BoxCollider>().Size = size with { Y = size.Y * (isImage ? ImageSpacing : 1) };
            Clip(renderer, isImage ? ClippingImageShader : ClippingTextMeshShader);
        }
        else line.GetOrAdd<BoxCollider>();
        return line;
    }

    void Clip(Renderer renderer, Shader? shader)
    {
        if (shader == null) return;
        if (renderer.SharedMaterial == null) renderer.Material = new(shader);
        else renderer.Material.Shader = shader;
        renderer.Material.Set(top, TopClipLimitTransform?.Position.Y ?? float.MaxValue);
        renderer.Material.Set(bottom, BottomClipLimitTransform?.Position.Y ?? float.MinValue);
    }

    IEnumerator AutoScroll()
    {
        yield return null;
        while (lines.Count > 0)
        {
            if (lines[0].Position.Y > (TopLimitTransform?.Position.Y ?? float.MaxValue)) ReplaceTop();
            MoveWithDelta(ScrollSpeed * Time.Delta);
            yield return null;
        }
        var onOver = OnCreditsOver;
        onOver?.Invoke();
        // without entries the credits would restart forever
        if (IsLooping && entries!.Count > 0) StartCredits(onOver);
        else OnCreditsOver = null;
    }

    void ReplaceTop()
    {
        float bottomY = lines[^1].Position.Y;
        DestroyNow(lines[0]);
        lines.RemoveAt(0);
        if (nextEntryIndex >= entries!.Count || CreateLine(entries[nextEntryIndex++]) is not { } line) return;
        line.Position = line.Position with { Y = bottomY - LineSpacing * HeightOf(line) };
        lines.Add(line);
    }

    public static bool IsRunning4XResolution() => ScrollableView.IsRunning4XResolution();

    public void MoveWithDelta(float delta)
    {
        foreach (var line in lines) line.LocalPosition += new Vector3(0, delta, 0);
    }

    public virtual bool OnTouchBegan(TouchEvent touch)
    {
        autoScrollCoroutine?.Stop();
        drag.Begin(KineticDrag.GetPosition(touch));
        return true;
    }

    public virtual void OnTouchMoved(TouchEvent touch) => MoveWithDelta(drag.Move(KineticDrag.GetPosition(touch), isVertical: true, out _));

    public virtual void OnTouchEnded(TouchEvent touch)
    {
        drag.End();
        if (!drag.IsAutoMoving) ResumeScroll();
    }

    protected override void OnFrame()
    {
        if (!drag.IsAutoMoving) return;
        MoveWithDelta(drag.UpdateInertia());
        if (!drag.IsAutoMoving) ResumeScroll();
    }

    void ResumeScroll()
    {
        if (!IsAutoScroll || entries == null) return;
        autoScrollCoroutine?.Stop();                                // may have been restarted during the drag
        autoScrollCoroutine = Run(AutoScroll());
    }
}
