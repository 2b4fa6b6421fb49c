using VelMora.Extensions;
using Vorel.Videos;
using Vorel.VorelNetwork;
using static Velmora.DayCycleController;

namespace Velmora.Stage;

/// <summary>Short videos for the game's built-in promotion. Each shows something that no ride does.</summary>
sealed class HouseVideos : StageModule
{
    public const float Length = 6.4f;

    public override void Register(AssetRegistry registry)
    {
        foreach (var (horse, location) in FriendVideo.Cast)
        {
            registry.AddMesh(FriendVideo.MeshPathOf(horse), () => Friends.Make(Home.Of(horse).Friend).ToMesh());
            Add(registry, horse.Id.Replace("_", ""), () => FriendVideo.Build(horse, location));
        }
        for (int i = RoomVideo.FirstKind; i <= Decorations.KindCount; i++)
        {
            int kind = i;
            registry.AddMesh(RoomVideo.MeshPathOf(i), () => Decorations.Make(Herd.Get(eCharacterId.LILY), kind).ToMesh());
        }
        Add(registry, "TREE", TreeVideo.Build);
        Add(registry, "ROOM", RoomVideo.Build);
    }

    static void Add(AssetRegistry registry, string name, Action build)
    {
        registry.AddScene("HouseFilm" + name, build);
        registry.AddAsset(HouseNetwork.VideoPath + name + "_Vid_720", () =>
        {
            var video = new Video("HouseFilm" + name, Length, 1280, 720) { Name = name };
            if (Sounds.Music("VlM_Music_MM") is { } music)
                video.Tracks.Add((Languages.ISO6392.ENG, Sound.Mix(name, Length, [(music, 0, 0.6f)])));
            return video;
        });
    }
}

/// <summary>A horse's small friend jumps on its back, and off they go.</summary>
sealed class FriendVideo : VideoScene
{
    public static readonly (Breed horse, VideoScenery.Location location)[] Cast =
        [(Herd.Get("MINT"), VideoScenery.Tundra with { TimeOfDay = eTimeOfDay.DAY }), (Herd.Get("CRIMSON"), VideoScenery.Desert),
            (Herd.Get("ROSE"), VideoScenery.Fields),
            (Herd.Get("STAR_FLOWER"), VideoScenery.Desert with { TimeOfDay = eTimeOfDay.NIGHT })];

    const float JumpTime = 2.4f, LandingTime = 3.1f, DepartureTime = 3.7f, Speed = 11;
    static readonly Vector3 s_friendPosition = V(1.5f, 0.30f, 1.3f);

    [Stored] public string HorseId = "";
    [Stored] public Node Ground = null!, Friend = null!;
    [Stored] public List<Node> Flowers = [];
    [Stored] public Material Hills = null!;
    Animator? horse;
    bool isRearing;

    public static string MeshPathOf(Breed horse) => "Shapes/Videos/Friend" + Home.Of(horse).Friend.Name;

    public static void Build(Breed horse, VideoScenery.Location location)
    {
        var root = new Node("HouseFilm");
        var video = root.Add<FriendVideo>();
        video.Camera = CreateCamera(root, 34);
        video.HorseId = horse.Id;
        (_, video.Ground, video.Hills) = VideoScenery.Build(root, location);
        var lit = new Material(Shader.Find("lit untextured")!);
        video.Friend = AddMesh(root, "Friend", Resources.LoadRequired<Mesh>(MeshPathOf(horse))!, lit, s_friendPosition, 0.62f);
        var blossom = new MeshBuilder { Gloss = 0.05f }.Blossom(V(0, 0.05f, 0), V(0, 1, 0.15f), 0.20f, 6, horse.BlossomColor,
            Mix(horse.MarkColor, Vector3.One, 0.45f), Hex(0xFFD35A)).ToMesh();
        for (int i = 0; i < 22; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            video.Flowers.Add(AddMesh(video.Ground, "Flower", blossom, lit, V(sin, 0, cos) * (1.3f + 0.10f * i) + V(0.3f, 0.02f, 0.4f)));
        }
    }

    protected override void OnFirstFrame()
    {
        Hills.Set("_FogHeight", Node.Position.Y);
        horse = VideoScenery.AddHorse(Node, Herd.Get(HorseId), default);
    }

    public override void Seek(float seconds)
    {
        var location = Array.Find(Cast, it => it.horse.Id == HorseId).location;
        ApplyLight(location.Biome, location.TimeOfDay);
        SceneEnvironment.SunDirection = V(0.75f, 0.7f, 0.35f);      // from behind the camera, to show the color of the coat
        float runTime = MathF.Max(0, seconds - DepartureTime), distance = runTime * runTime * 0.9f;
        Ground.LocalPosition = V(0, 0, -MathF.Min(runTime, 0.8f) * Speed * 0.5f - MathF.Max(0, runTime - 0.8f) * Speed);
        for (int i = 0; i < Flowers.Count; i++) Flowers[i].LocalScale = new(MathF.Max(0.001f, EaseOutBack((seconds - LandingTime - 0.025f * i) / 0.35f)));
        if (horse != null)
        {
            if (!isRearing && seconds >= LandingTime - 0.9f) horse.Trigger("ChooseMe");
            isRearing = seconds >= LandingTime - 0.9f;
            horse.Set("Speed", 12 * SmoothStep(DepartureTime - 0.1f, DepartureTime + 0.7f, seconds));
            horse.Node.LocalPosition = V(0, 0, distance * 0.35f);
            horse.Node.LocalAngles = V(0, 62 * (1 - SmoothStep(DepartureTime - 0.7f, DepartureTime + 0.2f, seconds)), 0);
        }
        ShowFriend(seconds);
        float cameraProgress = SmoothStep(1.2f, 3.4f, seconds);
        PlaceCamera(Vector3.Lerp(V(5.3f, 1.6f, 4.0f), V(7.2f, 1.7f, 2.6f), cameraProgress),
            Vector3.Lerp(V(0.5f, 1.1f, 0.9f), V(-0.4f, 1.25f, 0.6f + distance * 0.3f), cameraProgress));
    }

    // Hops on the spot, then onto the back, and moves along with it.
    void ShowFriend(float seconds)
    {
        float hopHeight = seconds < JumpTime ? MathF.Abs(MathF.Sin(seconds * 4)) * 0.25f : 0,
            jumpProgress = Math.Clamp((seconds - JumpTime) / (LandingTime - JumpTime), 0, 1);
        var seat = (horse?.Node.FindTransform("Bip001 Spine1")?.Position ?? Node.ToWorld(V(0, 1.4f, 0))) + V(0, 0.52f, 0);
        Friend.LocalPosition = s_friendPosition + V(0, hopHeight, 0);
        if (jumpProgress > 0) Friend.Position = Vector3.Lerp(Node.ToWorld(s_friendPosition), seat, jumpProgress)
            + V(0, 1.3f * 4 * jumpProgress * (1 - jumpProgress), 0);
        Friend.LocalAngles = V(0, -115 + 40 * jumpProgress, 0);
    }
}

/// <summary>The great tree's flowers open one branch after the other, and a horse gallops around it over the clouds.</summary>
sealed class TreeVideo : VideoScene
{
    [Stored] public Node Clouds = null!, HorsePivot = null!;
    [Stored] public List<Node> Flowers = [];

    public static void Build()
    {
        var root = new Node("HouseFilm");
        var video = root.Add<TreeVideo>();
        video.Camera = CreateCamera(root, 42);
        (_, video.Flowers, video.Clouds) = GreatTree.Build(root);
        video.HorsePivot = new Node("Way", root);
        var lit = new Material(Shader.Find("lit untextured")!);
        for (int i = 0; i < 12; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 12);
            AddMesh(root, "Cloud", Resources.LoadRequired<Mesh>(GreatTree.Cloud)!, lit, V(5.6f * sin, -2.9f, 0.5f + 5.6f * cos), 0.62f);
        }
    }

    protected override void OnFirstFrame()
    {
        var horse = VideoScenery.AddHorse(HorsePivot, Herd.Get(eCharacterId.LILY), V(-5.6f, -2.3f, 0), speed: 12).Node;
        horse.LocalScale = new(0.95f);
    }

    public override void Seek(float seconds)
    {
        ApplyLight("EVERBLOOM_WOODS", DayCycleController.eTimeOfDay.SUNRISE);
        SceneEnvironment.SunDirection = V(-0.5f, 0.75f, -0.6f);
        for (int i = 0; i < Flowers.Count; i++) Flowers[i].LocalScale = new(MathF.Max(0.001f, EaseOutBack((seconds - 1 - 0.32f * i) / 0.7f)));
        Clouds.LocalPosition = V(0.12f * seconds, 0, 0);
        (HorsePivot.LocalPosition, HorsePivot.LocalAngles) = (V(0, 0, 0.5f), V(0, -20 - 52 * seconds, 0));
        float t = SmoothStep(0, HouseVideos.Length, seconds);
        PlaceCamera(V(3.5f - 5 * t, -0.6f + 2.4f * t, -13.5f - 1.5f * t), V(0, 0.6f + 1.0f * t, 0));
    }
}

/// <summary>An empty stable fills with one decoration after the other, and its horse can hardly believe it.</summary>
sealed class RoomVideo : VideoScene
{
    public const int FirstKind = 2;                                 // the room already has a rug
    const float FirstTime = 0.9f, Interval = 0.48f;

    // Where each kind stands or hangs.
    static readonly (float x, float y, float z, float size)[] placements =
        [(-1.75f, 2.35f, 1.2f, 0.9f), (1.35f, 0.36f, -0.5f, 0.85f), (-1.25f, 0.33f, -0.45f, 0.75f), (1.15f, 2.45f, 1.2f, 0.8f), (2.0f, 1.75f, 1.6f, 0.9f),
            (-2.0f, 0.45f, 0.7f, 0.9f), (2.15f, 0.42f, 0.6f, 0.9f)];

    [Stored] public List<Node> Decorations = [];
    Animator? horse;
    float previousTime;

    public static string MeshPathOf(int kind) => "Shapes/Videos/Room" + kind;

    public static void Build()
    {
        var root = new Node("HouseFilm");
        var video = root.Add<RoomVideo>();
        video.Camera = CreateCamera(root, 30);
        StableRoom.Build(new Node("Place", root));
        var lit = new Material(Shader.Find("lit untextured")!);
        for (int i = 0; i < placements.Length; i++)
            video.Decorations.Add(AddMesh(root, "Thing", Resources.LoadRequired<Mesh>(MeshPathOf(FirstKind + i))!, lit,
                V(placements[i].x, placements[i].y, placements[i].z)));
    }

    protected override void OnFirstFrame()
    {
        horse = VideoScenery.AddHorse(Node, Herd.Get(eCharacterId.LILY), V(-0.24f, 0, 0.35f), CharacterBehaviour.STABLE_ID);
        horse.Node.LocalAngles = V(0, 150, 0);
    }

    public override void Seek(float seconds)
    {
        StableCameraRig.ApplyLight();
        for (int i = 0; i < Decorations.Count; i++)
            Decorations[i].LocalScale = new(placements[i].size * MathF.Max(0.001f, EaseOutBack((seconds - FirstTime - Interval * i) / 0.4f)));
        if (previousTime < 1.6f && seconds >= 1.6f) horse?.Trigger("PositiveReaction");
        if (previousTime < 4.1f && seconds >= 4.1f) horse?.Trigger("Reaction02");
        previousTime = seconds;
        float t = SmoothStep(0, HouseVideos.Length, seconds);
        PlaceCamera(V(0.5f - t, 1.9f, -7.2f - 0.8f * t), V(0, 1.32f, 0));
    }
}
