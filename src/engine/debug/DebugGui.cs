namespace Engine;

/// <summary>Small windows for developers, drawn over everything. Call it each frame; places are pixels from the bottom left.</summary>
public static class DebugGui
{
    const float Line = 22, Em = 15, Edge = 6;
    static readonly Color panel = new(0.12f, 0.09f, 0.16f, 0.85f), bar = new(0.35f, 0.25f, 0.5f, 0.95f), plain = new(1, 1, 1);

    static readonly List<(Area place, Color color)> boxes = [];
    static readonly List<(string text, Vector2 at, Color color)> texts = [];
    static readonly Setting setting = new();
    static Area inside;                              // what is left of the present window; none: the whole picture
    static readonly List<Area> windows = [];
    static Vector2 pointer, moved;
    static int frame = -1;
    static int? dragged;                             // the window's number in this frame: its title may change meanwhile
    static Material? paper;

    static DebugGui() => Statics.OnReset(() =>
    {
        boxes.Clear();
        texts.Clear();
        windows.Clear();
        (frame, dragged, paper) = (-1, null, null);
    });

    public static void Window(string title, ref Area place, Action content)
    {
        Begin();
        var head = new Area(place.X, place.Y + place.Height - Line, place.Width, Line);
        if (!Input.IsDown(0)) dragged = null;
        else if (Input.WentDown(0))                                 // a finger was nowhere before: it moves from the next frame on
        {
            if (head.Has(Input.Mouse)) dragged = windows.Count;
        }
        else if (dragged == windows.Count)
        {
            place = place with { X = place.X + moved.X, Y = place.Y + moved.Y };
            head = head with { X = head.X + moved.X, Y = head.Y + moved.Y };
        }
        windows.Add(place);
        boxes.Add((place, panel));
        boxes.Add((head, bar));
        texts.Add((title, new(head.X + Edge, head.Y + Line), plain));
        var before = inside;
        inside = new(place.X + Edge, place.Y, place.Width - Edge * 2, place.Height - Line - 2);
        try { content(); }
        finally { inside = before; }
    }

    public static void Label(string text, Color? color = null)
    {
        var row = Next();
        texts.Add((text, new(row.X, row.Y + Line), color ?? plain));
    }

    public static bool Button(string text)
    {
        var row = Next();
        bool isOver = row.Has(Input.Mouse);
        boxes.Add((row with { Height = Line - 3 }, isOver && Input.IsDown(0) ? panel : bar));
        texts.Add((text, new(row.X + Edge, row.Y + Line - 1), plain));
        return isOver && Input.WentUp(0);
    }

    public static bool Toggle(string text, bool on) => Button((on ? "● " : "○ ") + text) ? !on : on;

    public static void Box(Area place, Color color)
    {
        Begin();
        boxes.Add((place, color));
    }

    /// <summary>Words in the middle of a place.</summary>
    public static void Caption(string text, Area place, Color? color = null)
    {
        Begin();
        texts.Add((text, new(place.X + (place.Width - text.Length * Em * 0.5f) / 2, place.Y + (place.Height + Em) / 2), color ?? plain));
    }

    // The next line from the top.
    static Area Next()
    {
        Begin();
        inside.Height -= Line;
        return new(inside.X, inside.Y + inside.Height, inside.Width, Line);
    }

    static void Begin()
    {
        if (frame == Time.Frame) return;
        frame = Time.Frame;
        boxes.Clear();
        texts.Clear();
        windows.Clear();
        (moved, pointer) = (Input.Mouse - pointer, Input.Mouse);
        inside = new(Edge, 0, 360, Host.Height - Edge);
    }

    /// <summary>Whoever presses there presses nothing below.</summary>
    internal static bool Covers(Vector2 place) => frame >= Time.Frame - 1 && windows.Exists(it => it.Has(place));

    internal static bool IsSeen => frame == Time.Frame && boxes.Count + texts.Count > 0;

    internal static void Draw(DrawList list)
    {
        paper ??= new(Shader.Find("sprite")!);
        var letters = WorldText.Plain;
        letters.Picture = GlyphAtlas.Picture;
        list.Paint(paper, static soup =>
        {
            foreach (var (p, color) in boxes)
                soup.Quad(Corner(p.X, p.Y, color), Corner(p.X, p.Y + p.Height, color), Corner(p.X + p.Width, p.Y + p.Height, color),
                    Corner(p.X + p.Width, p.Y, color));
        });
        if (Font.Usual is not null)
            list.Paint(letters, static soup =>
            {
                foreach (var (text, at, color) in texts)
                {
                    setting.Set(text, Font.Usual!, Em, 0, 1, tags: false);
                    WorldText.WriteLetters(soup, setting, default, Em, 0, color, Matrix4x4.CreateTranslation(at.X, at.Y, 0));
                }
            });
    }

    static Vertex Corner(float x, float y, Color color) => new(new(x, y, 0), -Vector3.UnitZ, color, default);
}
