using SkiaSharp;
using Vorel.Sprites;

namespace Velmora.Stage;

/// <summary>Packs painted pictures into atlases. A picture is painted in units of the design screen around its middle, y down;
/// in the game its middle lies on its node. The atlas is found at its path as a template with `VorelSpriteAtlasData`.</summary>
sealed class AtlasMaker
{
    const int Density = 2;                                          // pixels of the atlas for one unit of the screen
    const int Largest = 2048, Gap = 4;
    const int FineFrom = 800;                                       // pixels of the window's height: below, one of the atlas for one unit is enough

    sealed class Picture(string name, int width, int height, Action<SKCanvas> paint, int border)
    {
        public readonly string Name = name;
        public readonly int Border = border * Density;
        public readonly int Width = width * Density, Height = height * Density;
        public readonly Action<SKCanvas> Paint = paint;
        public int Page, X, Y;
    }

    readonly List<Picture> pictures = [];
    readonly List<(int width, int height)> pages = [];
    readonly string path;

    AtlasMaker(string path) => this.path = path;

    public static void Register(Catalogue catalogue, string path, Action<AtlasMaker> fill)
    {
        AtlasMaker atlas = new(path);
        fill(atlas);
        atlas.Pack();
        for (int i = 0; i < atlas.pages.Count; i++) atlas.RegisterPage(catalogue, i);
        catalogue.Template(path, atlas.Template);
        // the same pictures for canvases
        foreach (var it in atlas.pictures) catalogue.Asset($"{path}/{it.Name}", () => atlas.SpriteOf(it));
    }

    Engine.Canvases.Sprite SpriteOf(Picture it) =>
        new(Resources.Need<Texture>(PagePath(it.Page))!, new(it.X, pages[it.Page].height - it.Y - it.Height, it.Width, it.Height), new(it.Border),
            100 * Density) { Name = it.Name };

    /// <summary>With a border, the corners keep their size when the picture is stretched on a canvas.</summary>
    public void Add(string name, int width, int height, Action<SKCanvas> paint, int border = 0) => pictures.Add(new(name, width, height, paint, border));

    // Highest first, in rows from the top; a full page is followed by the next.
    void Pack()
    {
        int x = Gap, y = Gap, row = 0, width = 0;
        foreach (var it in pictures.OrderByDescending(picture => picture.Height).ThenBy(picture => picture.Name, StringComparer.Ordinal))
        {
            if (it.Width > Largest - 2 * Gap || it.Height > Largest - 2 * Gap) throw new ArgumentException($"{it.Name} is too large for {path}");
            if (x + it.Width + Gap > Largest) (x, y, row) = (Gap, y + row + Gap, 0);
            if (y + it.Height + Gap > Largest)
            {
                pages.Add((width, y));
                x = Gap;
                y = Gap;
                row = width = 0;
            }
            it.Page = pages.Count;
            it.X = x;
            it.Y = y;
            x += it.Width + Gap;
            row = Math.Max(row, it.Height);
            width = Math.Max(width, x);
        }
        pages.Add((width, y + row + Gap));
    }

    string PagePath(int page) => $"{path}/Page{page}";

    void RegisterPage(Catalogue catalogue, int page)
    {
        catalogue.Picture(PagePath(page), pages[page].width, pages[page].height, canvas =>
        {
            foreach (var it in pictures)
            {
                if (it.Page != page) continue;
                canvas.Save();
                canvas.ClipRect(new SKRect(it.X, it.Y, it.X + it.Width, it.Y + it.Height));
                canvas.Translate(it.X + it.Width / 2f, it.Y + it.Height / 2f);
                canvas.Scale(Density);
                it.Paint(canvas);
                canvas.Restore();
            }
        }, fineFrom: FineFrom);
        catalogue.Asset(PagePath(page), () =>
        {
            Material material = new(Shader.Find("sprite")!);
            material.Picture = Resources.Need<Texture>(PagePath(page));
            return material;
        });
    }

    Node Template()
    {
        var node = new Node(path[(path.LastIndexOf('/') + 1)..]);
        var data = node.Add<VorelSpriteAtlasData>();
        data._atlasName = node.Name;
        var resolution = new AtlasDataResolution(1);
        foreach (var it in pictures)
        {
            data.Sprites.Add(it.Name);
            resolution.SpriteDataList.Add(it.Name, DataOf(it));
        }
        resolution.SpriteDataList.BeforeStore();
        data.Resolutions.Add(resolution);
        return node;
    }

    SpriteData DataOf(Picture it)
    {
        var (width, height) = pages[it.Page];
        float x = it.Width / 2f / Density, y = it.Height / 2f / Density;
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
