namespace Engine.Canvases;

/// <summary>A part of a texture, shown on canvases. With borders, its corners keep their size when it is stretched.</summary>
public sealed class Sprite : EngineObject
{
    public Sprite(Texture texture, float pixelsPerUnit = 100) : this(texture, new(0, 0, texture.Width, texture.Height), default, pixelsPerUnit) { }

    /// <summary>Area in pixels from the bottom left. Border: left, bottom, right, top.</summary>
    public Sprite(Texture texture, Rect area, Vector4 border = default, float pixelsPerUnit = 100) =>
        (Texture, SourceRect, Border, PixelsPerUnit, Name) = (texture, area, border, pixelsPerUnit, texture.Name);

    public Texture Texture { get; }
    public Rect SourceRect { get; }
    public Vector4 Border { get; }
    public float PixelsPerUnit { get; }

    /// <summary>Size on a canvas, where 100 pixels per unit are the standard.</summary>
    public Vector2 Size => new Vector2(SourceRect.Width, SourceRect.Height) * Scale;
    internal float Scale => 100 / MathF.Max(PixelsPerUnit, 1e-3f);
}

/// <summary>Shows a sprite, or a plain color without one. Sliced if the sprite has borders.</summary>
public class Image : Graphic, IMeasurable
{
    [Stored] Sprite? sprite;
    [Stored] bool keepsAspectRatio;

    public Sprite? Sprite { get => sprite.IfExists(); set => Set(ref sprite, value); }
    public bool KeepsAspectRatio { get => keepsAspectRatio; set => Set(ref keepsAspectRatio, value); }

    private protected override Texture? Texture => Sprite?.Texture.IfExists();

    float IMeasurable.GetPreferredSize(int axis) => Sprite?.Size[axis] ?? -1;

    private protected override void BuildMesh(Mesh mesh, Rect area)
    {
        var sprite = Sprite;
        if (sprite is { Exists: true } && keepsAspectRatio && sprite.Size is { X: > 0, Y: > 0 } size)
        {
            float k = MathF.Min(area.Width / size.X, area.Height / size.Y);
            var fit = size * k;
            area = new(area.X + (area.Width - fit.X) / 2, area.Y + (area.Height - fit.Y) / 2, fit.X, fit.Y);
        }
        Span<float> x = stackalloc float[4], y = stackalloc float[4], u = stackalloc float[4], v = stackalloc float[4];
        var border = sprite is null || keepsAspectRatio ? default : sprite.Border;
        int columns = Slice(x, u, area.X, area.Width, border.X, border.Z, sprite, 0);
        int rows = Slice(y, v, area.Y, area.Height, border.Y, border.W, sprite, 1);
        mesh.Positions = new Vector3[columns * rows];
        var uv = new Vector2[columns * rows];
        mesh.Indices = new int[(columns - 1) * (rows - 1) * 6];
        int at = 0;
        for (int r = 0; r < rows; r++)
            for (int c = 0; c < columns; c++)
            {
                int i = r * columns + c;
                (mesh.Positions[i], uv[i]) = (new(x[c], y[r], 0), new(u[c], v[r]));
                if (r == rows - 1 || c == columns - 1) continue;
                foreach (int vertex in (ReadOnlySpan<int>)[i, i + columns, i + columns + 1, i, i + columns + 1, i + 1]) mesh.Indices[at++] = vertex;
            }
        mesh.SetUv(0, uv);
    }

    // Computes the cuts along one axis, on the canvas and in the texture. Returns their number.
    static int Slice(Span<float> positions, Span<float> uvs, float from, float length, float lowBorder, float highBorder, Sprite? sprite, int axis)
    {
        float sourceStart = 0, sourceLength = 1, textureSize = 1;
        if (sprite is { Exists: true })
        {
            (sourceStart, sourceLength) = axis == 0 ? (sprite.SourceRect.X, sprite.SourceRect.Width) : (sprite.SourceRect.Y, sprite.SourceRect.Height);
            textureSize = axis == 0 ? sprite.Texture.Width : sprite.Texture.Height;
        }
        (positions[0], uvs[0]) = (from, sourceStart / textureSize);
        if (lowBorder + highBorder <= 0)
        {
            (positions[1], uvs[1]) = (from + length, (sourceStart + sourceLength) / textureSize);
            return 2;
        }
        float scale = sprite!.Scale, shrink = MathF.Min(1, length / ((lowBorder + highBorder) * scale));
        (positions[1], uvs[1]) = (from + lowBorder * scale * shrink, (sourceStart + lowBorder) / textureSize);
        (positions[2], uvs[2]) = (from + length - highBorder * scale * shrink, (sourceStart + sourceLength - highBorder) / textureSize);
        (positions[3], uvs[3]) = (from + length, (sourceStart + sourceLength) / textureSize);
        return 4;
    }
}
