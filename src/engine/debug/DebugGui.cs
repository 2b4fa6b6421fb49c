namespace Engine;

/// <summary>Small debug windows, drawn on top of everything. Call it in each frame; positions are pixels from the bottom left.</summary>
public static class DebugGui
{
    const float RowHeight = 22, FontSize = 15, Padding = 6;
    static readonly Color panel = new(0.12f, 0.09f, 0.16f, 0.85f), bar = new(0.35f, 0.25f, 0.5f, 0.95f), textColor = new(1, 1, 1);

    static readonly List<(Rect rect, Color color)> boxes = [];
    static readonly List<(string text, Vector2 at, Color color)> texts = [];
    static readonly TextLayout layout = new();
    static Rect contentRect;                         // free space in the current window, or on the screen
    static readonly List<Rect> windows = [];
    static Vector2 pointer, pointerDelta;
    static int frame = -1;
    static int? dragged;                             // the window's index in the frame: its title may change meanwhile
    static Material? material;

    static DebugGui() => Statics.OnReset(() =>
    {
        boxes.Clear();
        texts.Clear();
        windows.Clear();
        (frame, dragged, material) = (-1, null, null);
    });

    public static void Window(string title, ref Rect rect, Action content)
    {
        Begin();
        var titleBar = new Rect(rect.X, rect.Y + rect.Height - RowHeight, rect.Width, RowHeight);
        if (!Input.IsDown(0)) dragged = null;
        else if (Input.JustPressed(0))                              // a finger had no position before: it drags from the next frame on
        {
            if (titleBar.Contains(Input.MousePosition)) dragged = windows.Count;
        }
        else if (dragged == windows.Count)
        {
            rect = rect with { X = rect.X + pointerDelta.X, Y = rect.Y + pointerDelta.Y };
            titleBar = titleBar with { X = titleBar.X + pointerDelta.X, Y = titleBar.Y + pointerDelta.Y };
        }
        windows.Add(rect);
        boxes.Add((rect, panel));
        boxes.Add((titleBar, bar));
        texts.Add((title, new(titleBar.X + Padding, titleBar.Y + RowHeight), textColor));
        var before = contentRect;
        contentRect = new(rect.X + Padding, rect.Y, rect.Width - Padding * 2, rect.Height - RowHeight - 2);
        try { content(); }
        finally { contentRect = before; }
    }

    public static void Label(string text, Color? color = null)
    {
        var row = NextRow();
        texts.Add((text, new(row.X, row.Y + RowHeight), color ?? textColor));
    }

    public static bool Button(string text)
    {
        var row = NextRow();
        bool isOver = row.Contains(Input.MousePosition);
        boxes.Add((row with { Height = RowHeight - 3 }, isOver && Input.IsDown(0) ? panel : bar));
        texts.Add((text, new(row.X + Padding, row.Y + RowHeight - 1), textColor));
        return isOver && Input.JustReleased(0);
    }

    public static bool Toggle(string text, bool on) => Button((on ? "● " : "○ ") + text) ? !on : on;

    public static void Box(Rect rect, Color color)
    {
        Begin();
        boxes.Add((rect, color));
    }

    /// <summary>Text centered in a rectangle.</summary>
    public static void Caption(string text, Rect rect)
    {
        Begin();
        texts.Add((text, new(rect.X + (rect.Width - text.Length * FontSize * 0.5f) / 2, rect.Y + (rect.Height + FontSize) / 2), textColor));
    }

    // The next row from the top.
    static Rect NextRow()
    {
        Begin();
        contentRect.Height -= RowHeight;
        return new(contentRect.X, contentRect.Y + contentRect.Height, contentRect.Width, RowHeight);
    }

    static void Begin()
    {
        if (frame == Time.Frame) return;
        frame = Time.Frame;
        boxes.Clear();
        texts.Clear();
        windows.Clear();
        (pointerDelta, pointer) = (Input.MousePosition - pointer, Input.MousePosition);
        contentRect = new(Padding, 0, 360, Host.Height - Padding);
    }

    /// <summary>True where a debug window keeps presses from what is below it.</summary>
    internal static bool Covers(Vector2 position) => frame >= Time.Frame - 1 && windows.Exists(it => it.Contains(position));

    internal static bool IsVisible => frame == Time.Frame && boxes.Count + texts.Count > 0;

    internal static void Draw(DrawList list)
    {
        material ??= new(Shader.Find("sprite")!);
        var textMaterial = WorldText.TextMaterial;
        textMaterial.Texture = GlyphAtlas.Texture;
        list.AddCustom(material, static batch =>
        {
            foreach (var (p, color) in boxes)
                batch.AddQuad(VertexAt(p.X, p.Y, color), VertexAt(p.X, p.Y + p.Height, color), VertexAt(p.X + p.Width, p.Y + p.Height, color),
                    VertexAt(p.X + p.Width, p.Y, color));
        });
        if (Font.Default is not null)
            list.AddCustom(textMaterial, static batch =>
            {
                foreach (var (text, at, color) in texts)
                {
                    layout.Update(text, Font.Default!, FontSize, 0, 1, tags: false);
                    WorldText.WriteGlyphs(batch, layout, default, FontSize, 0, color, Matrix4x4.CreateTranslation(at.X, at.Y, 0));
                }
            });
    }

    static GpuVertex VertexAt(float x, float y, Color color) => new(new(x, y, 0), -Vector3.UnitZ, color, default);
}
