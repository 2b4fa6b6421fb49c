using Vorel.UI.Components.Text;
using static Velmora.DayCycleController;

namespace Velmora.Stage;

/// <summary>The studio's logo: a shoot comes out of the ground and opens, and the name grows beside it.</summary>
sealed class SplashVideo : VideoScene
{
    public const string Scene = "SplashFilm", Brief = "SplashFilmBrief";
    public const float Length = 3.8f, BriefLength = 2;
    const string StudioName = "Vorel", Stalk = "Shapes/Videos/Stalk", Leaf = "Shapes/Videos/Leaf", Flower = "Shapes/Videos/Flower";
    const float Gap = 0.16f;                                        // between letters

    [Stored] public Node StalkNode = null!, FlowerNode = null!;
    [Stored] public List<Node> Leaves = [], Letters = [];
    [Stored] public WorldText Subtitle = null!;
    [Stored] public float Pace = 1;

    public static void Register(AssetRegistry registry)
    {
        Vector3 low = Hex(0x4F9A50), high = Hex(0x8CCB5A);
        registry.AddMesh(Stalk, () => new MeshBuilder { Gloss = 0 }.Loft([V(0, 0, 0), V(0.12f, 0.9f, 0), V(0, 1.9f, 0)], t => 0.075f - 0.02f * t,
            t => Mix(low, high, t), 10, 8).ToMesh());
        for (int i = 0; i < 2; i++)
        {
            int side = i * 2 - 1;
            registry.AddMesh(Leaf + i, () => new MeshBuilder
                { Gloss = 0.1f }.Leaf([default, V(side * 0.45f, 0.30f, -0.1f), V(side * 0.95f, 0.22f, -0.1f)], V(0, 0.4f, -1),
                t => 0.24f * MathF.Sin(MathF.PI * (0.05f + t * 0.93f)), t => Mix(low, high, t), 8, 0.25f).ToMesh());
        }
        registry.AddMesh(Flower, () => new MeshBuilder
            { Gloss = 0.1f }.FlatBlossom(default, V(0, 0.15f, -1), 0.82f, 5, 20, Hex(0xF06A9A), Hex(0xF06A9A), Hex(0xFFC2DA))
            .Dome(V(0, 0.01f, -0.07f), V(0.21f, 0, 0), V(0, 0.21f, 0), 0.11f, [(1, Hex(0xFFD35A), Hex(0xE8A83A))], 32).BendNormalsUp(0.5f).ToMesh());
        registry.AddScene(Scene, () => Build(Scene, Length));
        registry.AddScene(Brief, () => Build(Brief, BriefLength));
    }

    static void Build(string scene, float length)
    {
        var root = new Node(scene);
        var video = root.Add<SplashVideo>();
        video.Pace = Length / length;
        video.Camera = CreateCamera(root, 34);
        video.Camera.Sky = null;
        (video.Camera.ClearMode, video.Camera.ClearColor) = (ClearMode.Color, new(1, 1, 1));

        var lit = new Material(Shader.Find("lit untextured")!);
        video.StalkNode = AddPart(Stalk, V(0, -0.1f, 0));
        for (int i = 0; i < 2; i++) video.Leaves.Add(AddPart(Leaf + i, V(0.06f, 0.45f + i * 0.28f, 0)));
        video.FlowerNode = AddPart(Flower, V(0, 1.85f, -0.12f));
        Node AddPart(string shape, Vector3 position) => AddMesh(root, shape[(shape.LastIndexOf('/') + 1)..], Resources.LoadRequired<Mesh>(shape)!, lit, position);

        WorldText[] letters = [.. StudioName.Select(it => AddText(root, it.ToString(), V(0, -1.0f, 0), 1.9f, 0x5A2E63))];
        float x = -(letters.Sum(it => it.Bounds.Size.X) + Gap * (StudioName.Length - 1)) / 2;
        foreach (var letter in letters)
        {
            float width = letter.Bounds.Size.X;
            letter.Node.LocalPosition = V(x + width / 2, -1.0f, 0);
            x += width + Gap;
            video.Letters.Add(letter.Node);
        }
        video.Subtitle = AddText(root, LocalizedTextUtility.GetLocalizedText("SIGN_PRESENTS", ""), V(0, -2.15f, 0), 0.5f, 0xA8839E);
        video.AddFadeOverlay();
    }

    static WorldText AddText(Node root, string text, Vector3 position, float size, int color)
    {
        var label = new Node(text, root) { LocalPosition = position }.Add<WorldText>();
        label.Text = text;
        label.Alignment = Alignment.Center;
        label.FontSize = 10;
        label.Scale = size;
        label.Color = ToColor(Hex(color));
        label.Font = Resources.LoadRequired<Font>("Fonts/VelmoraRound-Bold")!;
        return label;
    }

    public override void Seek(float seconds)
    {
        seconds *= Pace;
        ApplyLight("EVERBLOOM_WOODS", eTimeOfDay.DAY);
        SceneEnvironment.HasFog = false;
        // the widest window shows three quarters of the height
        PlaceCamera(V(0, 0.15f + 0.1f * seconds, -13.4f + 0.12f * seconds), V(0, 0.15f, 0));
        float grown = SmoothStep(0.1f, 0.9f, seconds);
        StalkNode.LocalScale = V(MathF.Max(0.001f, MathF.Min(1, grown * 6)), MathF.Max(0.001f, grown), 1);
        for (int i = 0; i < Leaves.Count; i++) Leaves[i].LocalScale = new(MathF.Max(0.001f, EaseOutBack((seconds - 0.55f - i * 0.12f) / 0.4f)));
        FlowerNode.LocalScale = new(MathF.Max(0.001f, EaseOutBack((seconds - 0.9f) / 0.55f)));
        FlowerNode.LocalAngles = V(0, 0, (1 - SmoothStep(0.9f, 1.8f, seconds)) * 70 + 3 * MathF.Sin(seconds * 2));
        for (int i = 0; i < Letters.Count; i++)
        {
            float t = (seconds - 1.0f - 0.1f * i) / 0.4f;
            Letters[i].Active = t > 0;                              // a letter is built when it first shows, so not all at once
            Letters[i].LocalScale = new(MathF.Max(0.001f, EaseOutBack(t)));
        }
        Subtitle.Node.Active = seconds > 1.9f;
        Subtitle.Color = ToColor(Hex(0xA8839E), SmoothStep(1.9f, 2.5f, seconds));
        SetFadeAlpha(SmoothStep(Length - 0.35f, Length, seconds));
    }
}
