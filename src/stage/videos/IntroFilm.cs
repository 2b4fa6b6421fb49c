using System.Collections;
using static Velmora.DayCycleController;

namespace Velmora.Stage;

/// <summary>Why one rides: the flowers of the great tree fall asleep, and its guardians gallop through their five lands until they open again.</summary>
sealed class IntroFilm : Film
{
    public const string Scene = "IntroFilm";
    public const float Length = Home + 4.6f;
    const float Tale = 9.8f, Ride = 1.7f, Home = Tale + 5 * Ride;                   // when the tree has been shown, and when it is seen again
    const float Sleepy = 6.9f, Bud = 0.42f, Speed = 13;

    static readonly (string first, string second, FilmLand.Shot land)[] shots =
        [("OAKHEART", "ORCHID", FilmLand.Woods), ("LILY", "ROSE", FilmLand.Fields), ("MINT", "VIOLET", FilmLand.Tundra),
            ("CRIMSON", "STAR_FLOWER", FilmLand.Desert), ("MAPLE", "THORN", FilmLand.Jungle)];

    /// <summary>What the narrator says when. In no language is a line longer than its picture.</summary>
    public static readonly (string line, float at)[] Lines = [("INTRO_1", 0.5f), ("INTRO_2", Tale + 0.5f), ("INTRO_3", Home + 1)];

    [Stored] public Node m_Tree = null!, m_Heaven = null!;
    [Stored] public List<Node> m_Flowers = [];
    [Stored] public WorldText m_Title = null!;
    readonly List<(Node land, Node ground)> lands = [];
    IEnumerator work = null!;

    public static void Build()
    {
        var root = new Node(Scene);
        var film = root.Add<IntroFilm>();
        film.m_Eye = Eye(root, 40);
        (film.m_Tree, film.m_Flowers, film.m_Heaven) = IntroTree.Plant(root);

        var title = film.m_Title = new Node("Title", film.m_Eye.Node) { LocalPosition = V(0, -1.25f, 8) }.Add<WorldText>();
        title.Text = "Velmora";
        title.Anchor = Anchor.Middle;
        title.FontSize = 10;
        title.Size = 1.45f;
        title.Color = new(1, 0.97f, 0.88f);
        title.Font = Resources.Need<Font>("Fonts/VelmoraRound-Bold")!;
        title.Material.Set("_OutlineWidth", 0.13f);
        title.Material.Set("_OutlineColor", Ink(Hex(0x5A2E63)));
        film.Hang();
    }

    /// <summary>Meanwhile something else can be seen. Without it the story halts a few times in its first second.</summary>
    public static IEnumerator Prepare()
    {
        foreach (var (first, second, _) in shots)
            foreach (string horse in new[] { first, second })
            {
                FilmLand.Fetch(Herd.Get(horse));
                yield return null;
            }
        Resources.Rehearse(later: [Scene]);
    }

    protected override void OnCreated() => work = LayLands();
    protected override void OnFrame() => work.MoveNext();

    // Nobody waits for what is seen later: while the tale of the tree is told, each frame brings a land or a horse.
    IEnumerator LayLands()
    {
        foreach (var (first, second, shot) in shots)
        {
            var (land, ground, hills) = FilmLand.Lay(Node, shot);
            hills.Set("_FogHeight", Node.Position.Y);                                   // a film's stage stands anywhere
            land.Active = false;
            yield return null;
            foreach (var (horse, at) in new[] { (Herd.Get(first), V(0.1f, 0, 1.3f)), (Herd.Get(second), V(-2.3f, 0, -2.6f)) })
            {
                land.Active = true;                                                     // only there a horse comes to life
                FilmLand.Saddle(land, horse, at, speed: 12);
                land.Active = false;
                yield return null;
            }
            lands.Add((land, ground));
        }
        Resources.Rehearse();
    }

    public override void Show(float seconds)
    {
        float ride = seconds - Tale;
        int shot = ride < 0 || ride >= shots.Length * Ride ? -1 : (int)(ride / Ride);
        while (lands.Count <= shot && work.MoveNext());                                 // a film can be shown from any moment
        m_Tree.Active = shot < 0;
        m_Title.Node.Active = ride - shots.Length * Ride > 0.7f;
        for (int i = 0; i < lands.Count; i++) lands[i].land.Active = i == shot;
        if (shot >= 0) ShowRide(shot, ride - shot * Ride);
        else ShowTree(seconds, ride - shots.Length * Ride);
        float cut = ride < 0 ? seconds : shot >= 0 ? ride - shot * Ride : ride - shots.Length * Ride;
        float left = ride < 0 ? -ride : shot >= 0 ? (shot + 1) * Ride - ride : Length - seconds;
        Cover(MathF.Max(1 - Smooth(0, ride < 0 ? 0.8f : 0.34f, cut), 1 - Smooth(0, ride > 0 && shot < 0 ? 0.5f : 0.3f, left)));
    }

    void ShowRide(int shot, float t)
    {
        Shine(shots[shot].land.Biome, shots[shot].land.Hour);
        lands[shot].ground.LocalPosition = V(0, 0, 8 - Speed * t);
        float drift = t / Ride, near = shot % 2 == 0 ? 1 : -1;
        Look(V(6.6f - 0.4f * drift, 1.7f, 2.8f + near * (1.6f - 3.2f * drift)), V(-1.1f, 1.45f, 0.15f));
    }

    void ShowTree(float seconds, float end)
    {
        Shine("EVERBLOOM_WOODS", end < 0 ? eTimeOfDay.DUSK : eTimeOfDay.DAY);
        if (end >= 0) m_Eye.Sky!.Set("_Horizon", Ink(Hex(0xFFEEDF)));                // the woods' own mist is grey behind so much sky
        Surroundings.Sun = V(-0.5f, 0.75f, -0.6f);
        for (int i = 0; i < m_Flowers.Count; i++) m_Flowers[i].LocalScale = new(1 - (1 - Bud) * Sleep(i));
        m_Heaven.LocalPosition = V(0.12f * seconds, 0, 0);
        if (end < 0)
        {
            float t = Smooth(0, Tale, seconds);
            Look(V(2.5f - 2.5f * t, -1.5f + 3.5f * t, -10.5f - 2.5f * t), V(0, 0.2f + 2.1f * t, 0));
        }
        else
        {
            float t = Smooth(0, 4, end);
            Look(V(0, 2.2f, -11.5f - 4.5f * t), V(0, 2.4f - 0.5f * t, 0));
        }
        m_Title.Node.LocalScale = new(MathF.Max(0.001f, Pop((end - 0.7f) / 0.6f)));

        // They close one after the other, and open so again.
        float Sleep(int i) => end < 0 ? Smooth(0, 0.9f, seconds - Sleepy - 0.12f * i) : 1 - Pop((end - 0.3f - 0.12f * i) / 0.6f);
    }
}
