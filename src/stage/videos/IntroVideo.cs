using System.Collections;
using static Velmora.DayCycleController;

namespace Velmora.Stage;

/// <summary>The reason to ride: the flowers of the great tree fall asleep, and its guardians gallop through their five lands
/// until the flowers open again.</summary>
sealed class IntroVideo : VideoScene
{
    public const string Scene = "IntroFilm";
    public const float Length = ReturnTime + 4.6f;
    const float TaleLength = 9.8f, ShotLength = 1.7f, ReturnTime = TaleLength + 5 * ShotLength;  // when the tree has been shown, and when it is seen again
    const float SleepTime = 6.9f, BudScale = 0.42f, Speed = 13;

    static readonly (string first, string second, VideoScenery.Location location)[] shots =
        [("OAKHEART", "ORCHID", VideoScenery.Woods), ("LILY", "ROSE", VideoScenery.Fields), ("MINT", "VIOLET", VideoScenery.Tundra),
            ("CRIMSON", "STAR_FLOWER", VideoScenery.Desert), ("MAPLE", "THORN", VideoScenery.Jungle)];

    /// <summary>The narrator's lines, and when they start. In every language, each ends before the next one starts.</summary>
    public static readonly (string line, float start)[] Lines = [("INTRO_1", 0.5f), ("INTRO_2", TaleLength + 0.5f), ("INTRO_3", ReturnTime + 1)];

    [Stored] public Node Tree = null!, Clouds = null!;
    [Stored] public List<Node> Flowers = [];
    [Stored] public WorldText Title = null!;
    readonly List<(Node land, Node ground)> lands = [];
    IEnumerator loading = null!;

    public static void Build()
    {
        var root = new Node(Scene);
        var video = root.Add<IntroVideo>();
        video.Camera = CreateCamera(root, 40);
        (video.Tree, video.Flowers, video.Clouds) = GreatTree.Build(root);

        var title = video.Title = new Node("Title", video.Camera.Node) { LocalPosition = V(0, -1.25f, 8) }.Add<WorldText>();
        title.Text = "Velmora";
        title.Alignment = Alignment.Center;
        title.FontSize = 10;
        title.Scale = 1.45f;
        title.Color = new(1, 0.97f, 0.88f);
        title.Font = Resources.LoadRequired<Font>("Fonts/VelmoraRound-Bold")!;
        title.Material.Set("_OutlineWidth", 0.13f);
        title.Material.Set("_OutlineColor", ToColor(Hex(0x5A2E63)));
        video.AddFadeOverlay();
    }

    /// <summary>Loads the horses and shaders while something else is on the screen. Without this, the video stutters in its first second.</summary>
    public static IEnumerator Prepare()
    {
        foreach (var (first, second, _) in shots)
            foreach (string horse in new[] { first, second })
            {
                VideoScenery.LoadHorse(Herd.Get(horse));
                yield return null;
            }
        Resources.WarmUp(later: [Scene]);
    }

    protected override void OnCreated() => loading = BuildLands();
    protected override void OnFrame() => loading.MoveNext();

    // Builds one land or horse per frame while the tree is shown, so that nobody waits for what comes later.
    IEnumerator BuildLands()
    {
        foreach (var (first, second, location) in shots)
        {
            var (land, ground, hills) = VideoScenery.Build(Node, location);
            hills.Set("_FogHeight", Node.Position.Y);                                   // the stage of a video can be at any height
            land.Active = false;
            yield return null;
            foreach (var (horse, position) in new[] { (Herd.Get(first), V(0.1f, 0, 1.3f)), (Herd.Get(second), V(-2.3f, 0, -2.6f)) })
            {
                land.Active = true;                                                     // a horse only starts below an active node
                VideoScenery.AddHorse(land, horse, position, speed: 12);
                land.Active = false;
                yield return null;
            }
            lands.Add((land, ground));
        }
        Resources.WarmUp();
    }

    public override void Seek(float seconds)
    {
        float rideTime = seconds - TaleLength;
        int shot = rideTime < 0 || rideTime >= shots.Length * ShotLength ? -1 : (int)(rideTime / ShotLength);
        while (lands.Count <= shot && loading.MoveNext());                              // a video can start at any point
        Tree.Active = shot < 0;
        Title.Node.Active = rideTime - shots.Length * ShotLength > 0.7f;
        for (int i = 0; i < lands.Count; i++) lands[i].land.Active = i == shot;
        if (shot >= 0) ShowRide(shot, rideTime - shot * ShotLength);
        else ShowTree(seconds, rideTime - shots.Length * ShotLength);
        float sinceCut = rideTime < 0 ? seconds : shot >= 0 ? rideTime - shot * ShotLength : rideTime - shots.Length * ShotLength;
        float untilCut = rideTime < 0 ? -rideTime : shot >= 0 ? (shot + 1) * ShotLength - rideTime : Length - seconds;
        SetFadeAlpha(MathF.Max(1 - SmoothStep(0, rideTime < 0 ? 0.8f : 0.34f, sinceCut), 1 - SmoothStep(0, rideTime > 0 && shot < 0 ? 0.5f : 0.3f, untilCut)));
    }

    void ShowRide(int shot, float t)
    {
        ApplyLight(shots[shot].location.Biome, shots[shot].location.TimeOfDay);
        lands[shot].ground.LocalPosition = V(0, 0, 8 - Speed * t);
        float drift = t / ShotLength, direction = shot % 2 == 0 ? 1 : -1;
        PlaceCamera(V(6.6f - 0.4f * drift, 1.7f, 2.8f + direction * (1.6f - 3.2f * drift)), V(-1.1f, 1.45f, 0.15f));
    }

    void ShowTree(float seconds, float sinceReturn)
    {
        ApplyLight("EVERBLOOM_WOODS", sinceReturn < 0 ? eTimeOfDay.DUSK : eTimeOfDay.DAY);
        if (sinceReturn >= 0) Camera.Sky!.Set("_Horizon", ToColor(Hex(0xFFEEDF)));    // the fog of the woods looks gray behind so much sky
        SceneEnvironment.SunDirection = V(-0.5f, 0.75f, -0.6f);
        for (int i = 0; i < Flowers.Count; i++) Flowers[i].LocalScale = new(1 - (1 - BudScale) * ClosedRatio(i));
        Clouds.LocalPosition = V(0.12f * seconds, 0, 0);
        if (sinceReturn < 0)
        {
            float t = SmoothStep(0, TaleLength, seconds);
            PlaceCamera(V(2.5f - 2.5f * t, -1.5f + 3.5f * t, -10.5f - 2.5f * t), V(0, 0.2f + 2.1f * t, 0));
        }
        else
        {
            float t = SmoothStep(0, 4, sinceReturn);
            PlaceCamera(V(0, 2.2f, -11.5f - 4.5f * t), V(0, 2.4f - 0.5f * t, 0));
        }
        Title.Node.LocalScale = new(MathF.Max(0.001f, EaseOutBack((sinceReturn - 0.7f) / 0.6f)));

        // The flowers close one after the other, and open again in the same way.
        float ClosedRatio(int i) => sinceReturn < 0 ? SmoothStep(0, 0.9f, seconds - SleepTime - 0.12f * i)
            : 1 - EaseOutBack((sinceReturn - 0.3f - 0.12f * i) / 0.6f);
    }
}
