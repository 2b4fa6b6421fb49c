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
    int next;
    Coroutine? roll;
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
        while (next < Math.Min(entries.Count, MaxLines))
        {
            var line = CreateLine(entries[next]);
            if (line != null)
            {
                float height = HeightOf(line);
                // a blank line before each heading
                if (lines.Count > 0) y -= HeightOf(lines[^1]) + (entries[next].TextType == CreditsTextType.Heading ? height : 0);
                line.Position = line.Position with { Y = y };
                lines.Add(line);
            }
            next++;
        }
        if (IsAutoScroll) roll = Run(Roll());
    }

    public void FlushCredits()
    {
        roll?.Stop();
        foreach (var line in lines) DestroyNow(line);
        lines.Clear();
        next = 0;
    }

    /// <summary>Logs every entry, as a help for editing the file.</summary>
    public void ConsoleLog()
    {
        string rule = new('-', 47);
        foreach (var entry in entries ?? []) Log.Info($"{rule}\n|----- Type: {entry.TextType}\n|------- Text : {entry.Text}\n{rule}");
    }

    static float HeightOf(Node line) => line.Get<BoxCollider>()!.Bounds.Size.Y;

    Node? CreateLine(CreditsInfo entry)
    {
        bool isPicture = entry.TextType == CreditsTextType.Image;
        if (isPicture && (entry.ImageIndex < 0 || entry.ImageIndex >= ImageObjects.Length))
        {
            Log.Info($"The credits have no image {entry.ImageIndex}");
            return null;
        }
        var line = Copy(isPicture ? ImageObjects[entry.ImageIndex] : CreditsTextLineObj, Node);
        line.LocalPosition = Vector3.Zero;
        line.Layer = Node.Layer;
        if (line.Get<WorldText>() is { } label && !isPicture)
        {
            label.Text = entry.Text;
            label.Color = TextColor;
            label.Scale = entry.TextType switch
            {
                CreditsTextType.SectionTitle => SectionNameTextSize, CreditsTextType.Heading => HeadingTextSize,
                CreditsTextType.Copyright => CopyrightTextSize, _ => NameTextSize
            };
        }
        if (line.Get<Renderer>() is { } face)
        {
            var size = face.Bounds.Size / line.WorldScale;
            line.GetOrAdd<BoxCollider>().Size = size with { Y = size.Y * (isPicture ? ImageSpacing : 1) };
            Clip(face, isPicture ? ClippingImageShader : ClippingTextMeshShader);
        }
        else line.GetOrAdd<BoxCollider>();
        return line;
    }

    void Clip(Renderer face, Shader? shader)
    {
        if (shader == null) return;
        if (face.SharedMaterial == null) face.Material = new(shader);
        else face.Material.Shader = shader;
        face.Material.Set(top, TopClipLimitTransform?.Position.Y ?? float.MaxValue);
        face.Material.Set(bottom, BottomClipLimitTransform?.Position.Y ?? float.MinValue);
    }

    IEnumerator Roll()
    {
        yield return null;
        while (lines.Count > 0)
        {
            if (lines[0].Position.Y > (TopLimitTransform?.Position.Y ?? float.MaxValue)) ReplaceTop();
            MoveWithDelta(ScrollSpeed * Time.Delta);
            yield return null;
        }
        var over = OnCreditsOver;
        over?.Invoke();
        // without entries the credits would restart forever
        if (IsLooping && entries!.Count > 0) StartCredits(over);
        else OnCreditsOver = null;
    }

    void ReplaceTop()
    {
        float low = lines[^1].Position.Y;
        DestroyNow(lines[0]);
        lines.RemoveAt(0);
        if (next >= entries!.Count || CreateLine(entries[next++]) is not { } line) return;
        line.Position = line.Position with { Y = low - LineSpacing * HeightOf(line) };
        lines.Add(line);
    }

    public static bool IsRunning4XResolution() => ScrollableView.IsRunning4XResolution();

    public void MoveWithDelta(float delta)
    {
        foreach (var line in lines) line.LocalPosition += new Vector3(0, delta, 0);
    }

    public virtual bool OnTouchBegan(TouchEvent touch)
    {
        roll?.Stop();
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
        roll?.Stop();                                               // may have been restarted during the drag
        roll = Run(Roll());
    }
}
