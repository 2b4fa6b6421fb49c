using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Sprites that belong to one horse: its head for the meter, its armor, and its decorations.</summary>
sealed class HorseAtlases : StageModule
{
    public const int ArmourSize = 180, DecorationSize = 184;       // as detailed as the purchase popup needs
    const float DesignSize = 124, DishRadius = 51, HeadRadius = 34;

    public static string AtlasOf(Breed horse) => "Atlases/Stable/" + horse.Asset;
    public static string ArmourSprite(int part, eArmourId.eEnhancement kind) => $"Armour_{part}_{kind}";
    public static string DecorationSprite(int kind, bool isAwake = false) => $"Decoration_{kind}{(isAwake ? "Awake" : "")}";

    public override void Register(AssetRegistry registry)
    {
        foreach (var horse in Herd.All)
            AtlasMaker.Register(registry, AtlasOf(horse), atlas =>
            {
                atlas.Add("Head", 100, 100, canvas => Head(canvas, horse));
                foreach (var kind in Enum.GetValues<eArmourId.eEnhancement>())
                    for (int i = 0; i < 3; i++)
                    {
                        int part = i;
                        atlas.Add(ArmourSprite(part, kind), ArmourSize, ArmourSize, canvas => Armour(canvas, horse, part, kind));
                    }
                for (int i = 1; i <= Decorations.KindCount; i++)
                {
                    int kind = i;
                    Add(false);
                    if (Decorations.HasAwakeSprite(kind)) Add(true);

                    void Add(bool isAwake) => atlas.Add(DecorationSprite(kind, isAwake), DecorationSize + 30, DecorationSize + 30,
                        canvas => Decorations.Draw(canvas, horse, kind, isAwake, DecorationSize * 0.96f));
                }
            });
    }

    static MeshBuilder MakeHorse(Breed horse, out HorseModel model)
    {
        model = HorseMeshes.ModelOf(horse, Detail.Menu).Make();
        return new MeshBuilder().Merge(model.BodyMesh).Merge(model.Mane).Merge(model.Tail).Merge(model.Forelock);
    }

    static Matrix4x4 ViewMatrix(Vector3 center, float yaw, float pitch = 0) =>
        Matrix4x4.CreateTranslation(-center) * Matrix4x4.CreateRotationY(yaw) * Matrix4x4.CreateRotationX(pitch);

    // A face in a golden ring.
    static void Head(SKCanvas canvas, Breed horse)
    {
        using var ring = Paints.Circle(0, 0, HeadRadius);
        Paints.Shadow(canvas, ring, 5, 3);
        using var gold = Paints.GoldGradient(-HeadRadius, HeadRadius);
        canvas.DrawPath(ring, gold);
        using var sky = Paints.RadialGradient(0, -6, 36, (0, Paints.FromRgb(0xF4FBFF)), (1, Paints.FromRgb(0xA8DCEC)));
        canvas.DrawCircle(0, 0, HeadRadius * 0.87f, sky);
        canvas.Save();
        using var inside = Paints.Circle(0, 0, HeadRadius * 0.87f);
        canvas.ClipPath(inside, SKClipOperation.Intersect, true);
        Face(canvas, horse, 58);
        canvas.Restore();
    }

    /// <summary>Head and neck, centered; size: the width of one unit of the horse.</summary>
    public static void Face(SKCanvas canvas, Breed horse, float size, float extent = 0.6f)
    {
        var whole = MakeHorse(horse, out var model);
        var center = horse.Stature.Deform(model.HeadPoint(0, 0.10f, 0.16f));
        Portrait.Draw(canvas, 0, 0, size, 0, false, new(-extent), new(extent), ViewMatrix(center, MathF.PI - 0.6f), (whole, null));
    }

    /// <summary>The whole horse from the side. width: from chest to tail.</summary>
    public static void SideView(SKCanvas canvas, Breed horse, float width)
    {
        var whole = MakeHorse(horse, out _);
        Portrait.Draw(canvas, 0, 0, width / 2, 0, false, new(-1.4f), new(1.4f), ViewMatrix(V(0, 1.25f, 0.15f), MathF.PI / 2 + 0.35f), (whole, null));
    }

    // The piece, large and in full color, on the horse itself, which is a little paler than usual.
    static void Armour(SKCanvas canvas, Breed horse, int part, eArmourId.eEnhancement kind)
    {
        canvas.Scale(ArmourSize / DesignSize);
        using var inside = Paints.Circle(0, 0, DishRadius);
        using var dish = Paints.VerticalGradient(-DishRadius, DishRadius, (0, Paints.FromRgb(0xE4F6FF)), (1, Paints.FromRgb(0x9CD0E8)));
        canvas.DrawPath(inside, dish);
        canvas.ClipPath(inside, SKClipOperation.Intersect, true);
        var whole = MakeHorse(horse, out var model);
        whole.ForEach((ref Vertex c) => (c.Color, c.Gloss, c.Glow) = (Mix(c.Color, Hex(0xFFF4E8), 0.2f), 0, 0.2f));
        var armour = model.MakeArmour(part, kind, hasCrest: false);      // a crest would make the piece itself small
        using var enamel = new SKBitmap(ArmourTextures.Size, ArmourTextures.Size);
        using (var painter = new SKCanvas(enamel)) ArmourTextures.Paint(painter, horse, kind);
        Vector3 min = new(1e5f), max = new(-1e5f);
        foreach (var vertex in armour.Vertices) (min, max) = (Vector3.Min(min, vertex.Position), Vector3.Max(max, vertex.Position));
        var center = (min + max) / 2;
        if (part == 0)
        {
            var front = ViewMatrix(center, MathF.PI - 0.30f, -0.22f);
            Show(front, 30, (whole, null));
            Show(front, 36, (armour, enamel));                      // over the forelock
        }
        else if (part == 1) Show(ViewMatrix(center + V(0, 0.30f, 0.22f), MathF.PI - 0.62f, -0.12f), 70, (whole, null), (armour, enamel));
        else
        {
            // seen from below, like a mouse would: the boots near and large, and still a horse that wears them
            foreach (var mesh in (MeshBuilder[])[whole, armour]) mesh.ForEach((ref Vertex c) =>
            {
                float y = c.Position.Y, scale = Mix(1.7f, 0.72f, SmoothStep(0.2f, 1.7f, y));
                c.Position = V(c.Position.X * scale, y * (0.78f + 0.36f * scale), c.Position.Z * scale);
            });
            Show(ViewMatrix(V(0, 0.80f, 0.12f), MathF.PI - 0.62f), 68, (whole, null), (armour, enamel));
        }

        // an icon as well: heart and fire differ only in red and green, which not everybody can tell apart
        var (_, _, color, icon) = StableAtlas.Enhancements.First(it => it.kind == kind);
        RoundSprites.Button(canvas, -27, -27, 15, color, icon);

        // width: the larger of the piece's width and height on the dish
        void Show(Matrix4x4 view, float width, params (MeshBuilder shape, SKBitmap? enamel)[] meshes)
        {
            var (boundsMin, boundsMax) = Portrait.Bounds(armour, view);
            float size = width / MathF.Max(boundsMax.X - boundsMin.X, boundsMax.Y - boundsMin.Y), extent = DishRadius / size;
            Portrait.Draw(canvas, 0, 0, size, 0, meshes.Length == 1, new(-extent), new(extent), view, meshes);
        }
    }
}
