namespace Engine;

public static class TextLayout
{
    static readonly Setting setting = new();

    /// The start of each line when a text of this size is broken at this width.
    public static int[] Lines(string text, Font font, float size, float width)
    {
        setting.Set(text, font, size, size > 0 ? width / size : 0, 1, tags: false);
        var starts = new int[setting.Lines.Count];
        for (int i = 0; i < starts.Length; i++) starts[i] = setting.Lines[i].start;
        return starts;
    }
}
