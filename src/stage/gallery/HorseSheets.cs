using Vorel.Cameras;

namespace Velmora.Stage;

/// <summary>Contact sheets of the horses, for development: --view HorseLineup --shot lineup.png.</summary>
sealed class HorseSheets : StageModule
{
    public override void Register(AssetRegistry registry)
    {
        void AddSheet(string name, int columns, int rows) => registry.AddScene(name, () =>
        {
            var sheet = new Node(name).Add<HorseSheet>();
            sheet.Columns = columns;
            sheet.Rows = rows;
        });
        AddSheet("HorseLineup", 5, 2);
        AddSheet("HorseFaces", 5, 2);
        AddSheet("HorseClose", 5, 2);
        AddSheet("HorseBehind", 5, 2);
        AddSheet("HorseMoves", 8, 7);
        AddSheet("HorseAir", 8, 6);
        AddSheet("HorseArmour", 4, 2);
        AddSheet("HorseDirt", 6, 2);
        AddSheet("HorseWings", 4, 2);
        registry.AddScene("HorseBrushes", () => new Node("HorseBrushes").Add<BrushSheet>());
        AddSheet("HorseMenu", 5, 2);
        AddSheet("HorseStable", 8, 6);
    }
}

sealed class HorseSheet : Component
{
    static readonly (string state, float speed)[] groundStates =
        [("Run", 0), ("Run", 3), ("Run", 6), ("Run", 12), ("Run", 28), ("Lane", 12), ("Stumble", 12)],
            airStates = [("Jump", 12), ("Fall", 12), ("HeavyLand", 12), ("Slide", 12), ("FlyStart", 12), ("Fly", 12)];

    [Stored] public int Columns = 5, Rows = 2;

    static readonly string[] stableStates = ["Mood", "Pleased", "Overjoyed", "No", "DressedLegs", "MouthChew"];

    readonly List<CharacterBehaviour> horses = [];

    /// <summary>Hides every other scene, such as the startup scene. False, with `mine` hidden, if a later scene is loaded.</summary>
    public static bool HideOthers(Node mine)
    {
        if (Scenes.Loaded.Last(scene => scene.Index >= 0) != mine.Scene)
        {
            mine.Active = false;
            return false;
        }
        foreach (var camera in Camera.All)
            if (camera.Node.Scene != mine.Scene) camera.Enabled = false;
        foreach (var scene in Scenes.Loaded)
            if (scene != mine.Scene && scene.Index >= 0)
                foreach (var root in scene.Roots) root.Active = false;
        return true;
    }

    protected override void OnFirstFrame()
    {
        if (!HideOthers(Node)) return;
        TrackSheet.AddRideCamera(Node);
        FrameUpdateVariables.InitializeSpeeds(16,
            Node.Name is "HorseLineup" or "HorseFaces" or "HorseClose" or "HorseArmour" or "HorseDirt" or "HorseMenu" or "HorseStable" ? 0 : 12);
        if (FrameUpdateVariables.Speed == 0) SceneEnvironment.SunDirection = V(0.45f, 0.8f, 0.55f);  // lights their faces
        if (Node.Name is "HorseStable" or "HorseFaces") AddStableCamera();
        for (int i = 0; i < Columns * Rows; i++) AddCell(i % Columns, i / Columns, i);
    }

    // Stable horses look up their camera by name, so this scene needs one too.
    void AddStableCamera()
    {
        var eye = new Node("StableEye", Node) { Active = false };
        eye.Add<Camera>().Enabled = false;
        eye.Add<ManagedCamera>().CameraName = "PerspectiveStableCamera";
        eye.Active = true;
    }

    void AddCell(int column, int row, int i)
    {
        Vector3 eye = V(3.9f, 2.0f, 4.6f), target = V(0.05f, 1.38f, 0.22f), origin = V(i * 60, 0, 0);
        float fieldOfView = 33;
        var data = new CharacterData { m_CleanlinessHead = 1, m_CleanlinessBody = 1, m_CleanlinessLegs = 1 };
        var breed = Herd.All[i % 10];
        (string state, float speed, float at)? move = null;
        switch (Node.Name)
        {
            case "HorseFaces": (eye, target, fieldOfView) = (V(1.75f, 2.05f, 3.6f), V(0.02f, 1.98f, 0.98f), 23); break;
            case "HorseClose": (eye, target, fieldOfView) = (V(0.95f, 2.05f, 3.1f), V(0.02f, 1.98f, 1.0f), 21); break;
            case "HorseBehind": (eye, target, fieldOfView) = (V(0.4f, 3.9f, -6.9f), V(0, 1.3f, -0.1f), 21); break;
            case "HorseMoves" or "HorseAir":
                breed = Herd.Get(row % 2 == 0 ? "VIOLET" : "MAPLE");
                var (state, speed) = (Node.Name == "HorseMoves" ? groundStates : airStates)[row];
                move = (state, speed, column / (float)Columns);
                (eye, target, fieldOfView) = (V(6.4f, 1.6f, 1.6f), V(0, 1.25f, 0), 30);
                break;
            case "HorseArmour":
                breed = Herd.Get(new[] { "LILY", "MINT", "ROSE", "OAKHEART" }[column]);
                (eye, target, fieldOfView) = row == 0 ? (V(1.9f, 2.0f, 5.6f), V(0, 1.25f, 0.2f), 27) : (V(4.6f, 2.6f, -2.6f), V(0, 1.25f, 0), 30);
                break;
            case "HorseDirt":
                breed = Herd.Get(new[] { "LILY", "STAR_FLOWER", "MAPLE", "THORN" }[column / 3]);
                (eye, fieldOfView) = row == 0 ? (V(3.4f, 2.0f, 4.0f), 46) : (V(3.2f, 2.6f, -4.2f), 46);
                data.m_CleanlinessHead = data.m_CleanlinessBody = data.m_CleanlinessLegs = (column % 3) switch { 0 => 0.83f, 1 => 0.5f, _ => 0 };
                break;
            case "HorseWings":
                breed = Herd.Get(row == 0 ? "VIOLET" : "CRIMSON");
                move = ("Fly", 12, column / 4f);
                (eye, target, fieldOfView) = row == 0 ? (V(6.4f, 2.4f, 1.6f), V(0, 1.7f, -0.3f), 40) : (V(0.4f, 3.9f, -6.9f), V(0, 1.7f, 0), 40);
                break;
        }
        string variant = Node.Name is "HorseMenu" or "HorseClose" ? CharacterBehaviour.MAIN_MENU_ID : Node.Name is "HorseStable" or "HorseFaces"
            ? CharacterBehaviour.STABLE_ID : CharacterBehaviour.IN_GAME_ID;
        if (Node.Name == "HorseStable")
        {
            breed = Herd.Get(new[] { "LILY", "MAPLE", "ROSE", "THORN", "MINT", "OAKHEART" }[row]);
            move = (stableStates[row], 0, column / (float)Columns);
            if (row == 5) (eye, target, fieldOfView) = (V(2.4f, 1.9f, 3.6f), V(0.05f, 1.62f, 1.10f), 24);
        }
        data.Initialize(breed.Id);
        if (Node.Name == "HorseArmour") data.SetArmorSet(breed.Id, (eArmourId.eEnhancement)column);
        var horse = CreateHorse(breed, variant, data, origin, move);
        // centers each face in its view, whatever the horse's height
        if (Node.Name is "HorseFaces" or "HorseClose")
        {
            var offset = breed.Stature.Deform(BaseSkeleton.HeadPosition) - BaseSkeleton.HeadPosition;
            (eye, target) = (eye + offset, target + offset);
        }
        AddCamera(breed, origin, eye, target, fieldOfView, new(column / (float)Columns, 1 - (row + 1) / (float)Rows, 1f / Columns, 1f / Rows));
        horses.Add(horse);
    }

    static CharacterBehaviour CreateHorse(Breed breed, string variant, CharacterData data, Vector3 at, (string state, float speed, float at)? move)
    {
        var node = Copy(Resources.LoadRequired<Node>(string.Format(CharacterBehaviour.RESOURCE_PATH_FORMAT, variant, breed.Asset))!);
        node.Position = at;
        var horse = node.Get<CharacterBehaviour>()!;
        horse.Initialize(breed.Id, data);
        if (move is not { } pose) return horse;
        var animator = node.Get<Animator>()!;
        animator.Set("Speed", pose.speed);
        animator.Set("Direction", 2.6f);
        animator.Play(pose.state, 0, pose.at);
        animator.Speed = 0;
        if (pose.state != "Fly" || horse is not InGameCharacterBehaviour rider) return horse;
        rider.FlightOffset = 1;
        node.FindAll<WingBeat>(true).First().Start = pose.at;
        var wings = horse.GetCharacterComponent<CharacterWings>()!;
        wings.Enable(true);
        wings.SetWingAlpha(1);
        return horse;
    }

    void AddCamera(Breed breed, Vector3 origin, Vector3 eye, Vector3 target, float fieldOfView, Rect viewport)
    {
        var tone = Mix(Mix(breed.CoatColor, breed.HairTipColor, 0.4f), Vector3.One, 0.72f);
        var floor = new Node("Floor", Node).Add<MeshRenderer>();
        floor.Node.Position = origin;
        floor.Mesh = new MeshBuilder { Gloss = 0 }.Lathe(default, [(0, 0, tone * 0.9f), (14, -0.01f, tone * 0.95f)], 24).ToMesh();
        floor.SharedMaterial = new Material(Shader.Find("unlit")!);
        var camera = new Node("Eye", Node).Add<Camera>();
        camera.Node.Position = origin + eye;
        camera.Node.LookAt(origin + target);
        camera.FieldOfView = fieldOfView;
        camera.Viewport = viewport;
        camera.ClearMode = ClearMode.Color;
        camera.ClearColor = ToColor(tone);
        camera.Far = 40;
    }

    protected override void OnFrame()
    {
        // the wind of a ride at this speed, but independent of the position in the world
        var wind = V(6 * MathF.Cos(Time.Now * 2), -12, -50) * (FrameUpdateVariables.Speed / FrameUpdateVariables.MaxSpeed);
        foreach (var horse in horses) horse.Node.Get<CharacterHair>()?.UpdateMovement(wind, Rng.InSphere * wind * 0.3f);
    }

    protected override void OnLateFrame()
    {
        foreach (var horse in horses) (horse as InGameCharacterBehaviour)?.LateUpdateBehaviour();
    }
}

/// <summary>All brush trails side by side, at full speed.</summary>
sealed class BrushSheet : Component
{
    protected override void OnFirstFrame()
    {
        if (!HorseSheet.HideOthers(Node)) return;
        var camera = new Node("Eye", Node) { LocalPosition = V(0, 1.5f, -14) }.Add<Camera>();
        camera.FieldOfView = 40;
        camera.ClearMode = ClearMode.Color;
        camera.ClearColor = new(0.55f, 0.68f, 0.60f);
        for (int i = 0; i < eBrushId.ALL.Count; i++)
        {
            var brush = eBrushId.ALL[i];
            bool isColored = eBrushId.COLOURED_VARIANTS.Contains(brush);
            string name = isColored ? CharacterBrushTrail.COLOURED_TRAIL_ID : char.ToUpperInvariant(brush.Value[0]) + brush.Value[1..].ToLowerInvariant();
            var trail = Copy(Resources.LoadRequired<Node>($"{CharacterBrushTrail.RESOURCE_PATH_BRUSH_TRAIL}/{name}BrushTrail")!, Node).Get<BrushTrail>()!;
            trail.Node.Position = V(i % 5 * 3.2f - 6.4f, 5.2f - i / 5 * 2.4f, 3);
            if (trail is ColouredBrushTrail coloredTrail) coloredTrail.Initialize(brush, 1);
            else trail.Initialize(1);
            trail.UpdateIntensity(1);
            trail.ActivateSuperTrail(true);
        }
    }
}
