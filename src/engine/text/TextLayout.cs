namespace Engine;

// start of each line
public static class TextLayout
{
    public static int[] Lines(string text, Font font, float size, float width) => default!;
}
