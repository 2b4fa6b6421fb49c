using SkiaSharp;
using Vorel.Sprites;

namespace Velmora.Stage;

/// <summary>Packs painted sprites into atlases. Each is painted in units of the design screen around its center, y down;
/// in the game its center lies on its node. The atlas is registered at its path as a template with `VorelSpriteAtlasData`.</summary>
sealed class AtlasMaker
{
    const int PixelsPerUnit = 2;                                    // atlas pixels per screen unit
    const int MaxSize = 2048, Padding = 4;
    const int FullSizeFrom = 800;                                   // height of the window in pixels; below it, half the resolution is enough

    sealed class PackedSprite(string name, int width, int height, Action<SKCanvas> paint, int border)
    {
        public readonly string Name = name;
        public readonly int Border = border * PixelsPerUnit;
        public readonly int Width = width * PixelsPerUnit, Height = height * PixelsPerUnit;
        public readonly Action<SKCanvas> Paint = paint;
        public int Page, X, Y;
    }

    readonly List<PackedSprite> sprites = [];
    readonly List<(int width, int height)> pages = [];
    readonly string path;

    AtlasMaker(string path) => this.path = path;

    public static void Register(AssetRegistry registry, string path, Action<AtlasMaker> fill)
    {
        AtlasMaker atlas = new(path);
        fill(atlas);
        atlas.Pack();
        for (int i = 0; i < atlas.pages.Count; i++) atlas.RegisterPage(registry, i);
        registry.AddTemplate(path, atlas.Template);
        // the same sprites for canvases
        foreach (var it in atlas.sprites) registry.AddAsset($"{path}/{it.Name}", () => atlas.SpriteOf(it));
    }

    Engine.Canvases.Sprite SpriteOf(PackedSprite it) =>
        new(Resources.LoadRequired<Texture>(PagePath(it.Page))!, new(it.X, pages[it.Page].height - it.Y - it.Height, it.Width, it.Height), new(it.Border),
            100 * PixelsPerUnit) { Name = it.Name };

    /// <summary>border: keeps its size when the sprite is stretched on a canvas.</summary>
    public void Add(string name, int width, int height, Action<SKCanvas> paint, int border = 0) => sprites.Add(new(name, width, height, paint, border));

    // Packs the tallest sprites first, in rows from the top; a full page is followed by the next.
    void Pack()
    {
        int x = Padding, y = Padding, rowHeight = 0, pageWidth = 0;
        foreach (var it in sprites.OrderByDescending(sprite => sprite.Height).ThenBy(sprite => sprite.Name, StringComparer.Ordinal))
        {
            if (it.Width > MaxSize - 2 * Padding || it.Height > MaxSize - 2 * Padding)
                throw new ArgumentException($"{it.Name} does not fit into the atlas {path}: at most {MaxSize - 2 * Padding} pixels a side");
            if (x + it.Width + Padding > MaxSize) (x, y, rowHeight) = (Padding, y + rowHeight + Padding, 0);
            if (y + it.Height + Padding > MaxSize)
            {
                pages.Add((pageWidth, y));
                x = Padding;
                y = Padding;
                rowHeight = pageWidth = 0;
            }
            it.Page = pages.Count;
            it.X = x;
            it.Y = y;
            x += it.Width + Padding;
            rowHeight = Math.Max(rowHeight, it.Height);
            pageWidth = Math.Max(pageWidth, x);
        }
        pages.Add((pageWidth, y + rowHeight + Padding));
    }

    string PagePath(int page) => $"{path}/Page{page}";

    void RegisterPage(AssetRegistry registry, int page)
    {
        registry.AddTexture(PagePath(page), pages[page].width, pages[page].height, canvas =>
        {
            foreach (var it in sprites)
            {
                if (it.Page != page) continue;
                canvas.Save();
                canvas.ClipRect(new SKRect(it.X, it.Y, it.X + it.Width, it.Y + it.Height));
                canvas.Translate(it.X + it.Width / 2f, it.Y + it.Height / 2f);
                canvas.Scale(PixelsPerUnit);
                it.Paint(canvas);
                canvas.Restore();
            }
        }, fullSizeFrom: FullSizeFrom);
        registry.AddAsset(PagePath(page), () =>
        {
            Material material = new(Shader.Find("sprite")!);
            material.Texture = Resources.LoadRequired<Texture>(PagePath(page));
            return material;
        });
    }

    Node Template()
    {
        var node = new Node(path[(path.LastIndexOf('/') + 1)..]);
        var data = node.Add<VorelSpriteAtlasData>();
        data._atlasName = node.Name;
        var resolution = new AtlasDataResolution(1);
        foreach (var it in sprites)
        {
            data.Sprites.Add(it.Name);
            resolution.SpriteDataList.Add(it.Name, DataOf(it));
        }
        resolution.SpriteDataList.BeforeStore();
        data.Resolutions.Add(resolution);
        return node;
    }

    SpriteData DataOf(PackedSprite it)
    {
        var (width, height) = pages[it.Page];
        float x = it.Width / 2f / PixelsPerUnit, y = it.Height / 2f / PixelsPerUnit;
        float left = (float)it.X / width, right = (float)(it.X + it.Width) / width;
        float top = 1 - (float)it.Y / height, bottom = 1 - (float)(it.Y + it.Height) / height;
        return new()
        {
            Name = it.Name,
            Vertices = [new(-x, -y, 0), new(x, -y, 0), new(-x, y, 0), new(x, y, 0)],
            Uvs = [new(left, bottom), new(right, bottom), new(left, top), new(right, top)],
            Material = PagePath(it.Page),
            Anchor = VorelSpriteAnchor.MiddleCenter
        };
    }
}
