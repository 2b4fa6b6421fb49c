using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Pictures of what belongs to one horse: its head for the meter, its armour, the things of its room.</summary>
sealed class HorseThings : StageModule
{
    public const int ArmourSize = 180, DecorationSize = 184;       // as fine as the page needs that sells them
    const float Drawn = 124, Clip = 51, HeadRadius = 34;

    public static string AtlasOf(Breed horse) => "Atlases/Stable/" + horse.Asset;
    public static string ArmourPicture(int part, eArmourId.eEnhancement kind) => $"Armour_{part}_{kind}";
    public static string DecorationPicture(int kind, bool isAwake = false) => $"Decoration_{kind}{(isAwake ? "Awake" : "")}";

    public override void Register(Catalogue catalogue)
    {
        foreach (var horse in Herd.All)
            AtlasMaker.Register(catalogue, AtlasOf(horse), atlas =>
            {
                atlas.Add("Head", 100, 100, canvas => Head(canvas, horse));
                foreach (var kind in Enum.GetValues<eArmourId.eEnhancement>())
                    for (int i = 0; i < 3; i++)
                    {
                        int part = i;
                        atlas.Add(ArmourPicture(part, kind), ArmourSize, ArmourSize, canvas => Armour(canvas, horse, part, kind));
                    }
                for (int i = 1; i <= Decorations.Kinds; i++)
                {
                    int kind = i;
                    Add(false);
                    if (Decorations.Wakes(kind)) Add(true);

                    void Add(bool isAwake) => atlas.Add(DecorationPicture(kind, isAwake), DecorationSize + 30, DecorationSize + 30,
                        canvas => Decorations.Draw(canvas, horse, kind, isAwake, DecorationSize * 0.96f));
                }
            });
    }

    static Shape Whole(Breed horse, out HorseModel model)
    {
        model = HorseShapes.Sculpt(horse, Detail.Menu).Make();
        return new Shape().Join(model.Skin).Join(model.Mane).Join(model.Tail).Join(model.Tuft);
    }

    static Matrix4x4 Turned(Vector3 middle, float yaw, float pitch = 0) =>
        Matrix4x4.CreateTranslation(-middle) * Matrix4x4.CreateRotationY(yaw) * Matrix4x4.CreateRotationX(pitch);

    // A face in a golden ring.
    static void Head(SKCanvas canvas, Breed horse)
    {
        using var ring = Brush.Circle(0, 0, HeadRadius);
        Brush.Shadow(canvas, ring, 5, 3);
        using var gold = Brush.Golden(-HeadRadius, HeadRadius);
        canvas.DrawPath(ring, gold);
        using var sky = Brush.Round(0, -6, 36, (0, Brush.Ink(0xF4FBFF)), (1, Brush.Ink(0xA8DCEC)));
        canvas.DrawCircle(0, 0, HeadRadius * 0.87f, sky);
        canvas.Save();
        using var inside = Brush.Circle(0, 0, HeadRadius * 0.87f);
        canvas.ClipPath(inside, SKClipOperation.Intersect, true);
        Face(canvas, horse, 58);
        canvas.Restore();
    }

    /// <summary>Head and neck about the middle; one unit of the horse is so wide.</summary>
    public static void Face(SKCanvas canvas, Breed horse, float size, float reach = 0.6f)
    {
        var whole = Whole(horse, out var model);
        var middle = horse.Stature.Fit(model.OnHead(0, 0.10f, 0.16f));
        Portrait.Draw(canvas, 0, 0, size, 0, false, new(-reach), new(reach), Turned(middle, MathF.PI - 0.6f), (whole, null));
    }

    /// <summary>The whole horse from its side, so wide from chest to tail.</summary>
    public static void Pony(SKCanvas canvas, Breed horse, float wide, float turn = 0)
    {
        var whole = Whole(horse, out _);
        Portrait.Draw(canvas, 0, 0, wide / 2, turn, false, new(-1.4f), new(1.4f), Turned(V(0, 1.25f, 0.15f), MathF.PI / 2 + 0.35f), (whole, null));
    }

    // The piece, large and in its colours, on the horse itself, a little paler than it is.
    static void Armour(SKCanvas canvas, Breed horse, int part, eArmourId.eEnhancement kind)
    {
        canvas.Scale(ArmourSize / Drawn);
        using var inside = Brush.Circle(0, 0, Clip);
        using var dish = Brush.Down(-Clip, Clip, (0, Brush.Ink(0xE4F6FF)), (1, Brush.Ink(0x9CD0E8)));
        canvas.DrawPath(inside, dish);
        canvas.ClipPath(inside, SKClipOperation.Intersect, true);
        var whole = Whole(horse, out var model);
        whole.Each((ref Corner c) => (c.Ink, c.Gloss, c.Glow) = (Mix(c.Ink, Hex(0xFFF4E8), 0.2f), 0, 0.2f));
        var armour = model.MakeArmour(part, kind, hasCrest: false);      // it would make the piece itself small
        using var enamel = new SKBitmap(ArmourPictures.Size, ArmourPictures.Size);
        using (var painter = new SKCanvas(enamel)) ArmourPictures.Paint(painter, horse, kind);
        Vector3 low = new(1e5f), high = new(-1e5f);
        foreach (var corner in armour.Corners) (low, high) = (Vector3.Min(low, corner.Place), Vector3.Max(high, corner.Place));
        var middle = (low + high) / 2;
        if (part == 0)
        {
            var front = Turned(middle, MathF.PI - 0.30f, -0.22f);
            Show(front, 30, (whole, null));
            Show(front, 36, (armour, enamel));                      // over the forelock
        }
        else if (part == 1) Show(Turned(middle + V(0, 0.30f, 0.22f), MathF.PI - 0.62f, -0.12f), 70, (whole, null), (armour, enamel));
        else
        {
            // as a mouse sees it: the boots near and large, and still a horse that wears them
            foreach (var shape in (Shape[])[whole, armour]) shape.Each((ref Corner c) =>
            {
                float y = c.Place.Y, near = Mix(1.7f, 0.72f, Smooth(0.2f, 1.7f, y));
                c.Place = V(c.Place.X * near, y * (0.78f + 0.36f * near), c.Place.Z * near);
            });
            Show(Turned(V(0, 0.80f, 0.12f), MathF.PI - 0.62f), 68, (whole, null), (armour, enamel));
        }

        // heart and fire differ by red and green alone, which not everybody sees
        var (_, _, ink, icon) = StableAtlas.Gains.First(it => it.kind == kind);
        Enamel.Button(canvas, -27, -27, 15, ink, icon);

        // wide: how much of the dish the piece would fill at this size
        void Show(Matrix4x4 view, float wide, params (Shape shape, SKBitmap? enamel)[] shapes)
        {
            var (left, right) = Portrait.Bounds(armour, view);
            float size = wide / MathF.Max(right.X - left.X, right.Y - left.Y), reach = Clip / size;
            Portrait.Draw(canvas, 0, 0, size, 0, shapes.Length == 1, new(-reach), new(reach), view, shapes);
        }
    }
}
