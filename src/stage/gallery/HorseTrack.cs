namespace Velmora.Stage;

/// <summary>Test track for the ridden horse. Runs a demo by itself until a key is pressed.</summary>
sealed class HorseTrackScene : StageModule
{
    public override void Register(AssetRegistry registry) => registry.AddScene("HorseTrack", () =>
    {
        var root = new Node("HorseTrack");
        var camera = new Node("Eye", root).Add<Camera>();
        camera.Node.Tag = "MainCamera";
        camera.FieldOfView = 46;
        camera.Near = 0.2f;
        camera.Far = 300;
        camera.Sky = new Material(Shader.Find("sky")!);
        var track = root.Add<HorseTrack>();
        track.Camera = camera;

        Vector3 grass = Hex(0x7DBB4A), road = Hex(0xD8B07A);
        AddMesh("Grass", new MeshBuilder { Gloss = 0 }.Lathe(default, [(0, -0.02f, grass), (160, -0.03f, grass * 1.1f)], 40), default);
        var strip = new MeshBuilder { Gloss = 0 };
        for (int i = 0; i < 60; i++) strip.Box(V(0, -0.05f, i * 4 - 30), V(4.4f, 0.05f, 2), road * (0.97f + 0.06f * (i & 1)));
        track.Moving = [AddMesh("Road", strip, default)];
        for (int i = 0; i < 40; i++)
        {
            var post = new MeshBuilder { Gloss = 0 }.Lathe(default, [(0.14f, 0, Hex(0x8A5A38)), (0.12f, 1.1f, Hex(0xB98556)), (0, 1.2f, Hex(0xD0A070))], 7);
            track.Moving.Add(AddMesh("Post", post, V((i & 1) == 0 ? 5 : -5, 0, i * 4)));
        }

        Node AddMesh(string name, MeshBuilder mesh, Vector3 at)
        {
            var it = new Node(name, root) { LocalPosition = at }.Add<MeshRenderer>();
            (it.Mesh, it.SharedMaterial) = (mesh.ToMesh(), new Material(Shader.Find("lit untextured")!));
            return it.Node;
        }
    });
}

/// <summary>Keyboard control: W/S change speed; arrows change lanes, jump and slide; Return: hit; Alt: wings; Shift: next armor; Ctrl: next dirt
/// level; A/D: other horse.</summary>
sealed class HorseTrack : Component
{
    const float MaxSpeed = 20, LaneWidth = 2.6f, JumpHeight = 2, FlightHeight = 3.6f;

    [Stored] public Camera Camera = null!;
    [Stored] public List<Node> Moving = [];

    InGameCharacterBehaviour horse = null!;
    CharacterData data = new();
    Node anchor = null!;
    int breedIndex = 7, lane, armour = -1, dirt;
    float speed, laneStartX, laneProgress = 1, jumpProgress = -1, flightOffset, demoTime;
    bool isSliding, isFlying, isPlayerInControl;

    protected override void OnCreated()
    {
        anchor = new Node("Rider", Node);
        SceneEnvironment.HasFog = true;
        SceneEnvironment.FogColor = new(0.84f, 0.93f, 0.96f);
        FrameUpdateVariables.InitializeSpeeds(MaxSpeed, 0);
    }

    protected override void OnFirstFrame()
    {
        if (!HorseSheet.HideOthers(Node)) return;
        SwitchHorse(0);
    }

    void SwitchHorse(int step)
    {
        breedIndex = (breedIndex + step + Herd.All.Length) % Herd.All.Length;
        if (horse != null) Destroy(horse.Node);
        horse = Copy(Resources.LoadRequired<Node>($"Prefabs/Characters/InGame/{Herd.All[breedIndex].Asset}InGame")!, anchor).Get<InGameCharacterBehaviour>()!;
        Equip();
        horse.Initialize(Herd.All[breedIndex].Id, data);
    }

    void Equip()
    {
        eCharacterId id = Herd.All[breedIndex].Id;
        data.m_CleanlinessHead = data.m_CleanlinessBody = data.m_CleanlinessLegs = 1 - dirt * 0.5f;
        data.Initialize(id);
        if (armour >= 0) data.SetArmorSet(id, (eArmourId.eEnhancement)armour);
        data.m_BrushId = eBrushId.ALL[(breedIndex * 2 + armour + 3) % eBrushId.ALL.Count];
        data.NotifyObservers(CharacterData.EVENT_DATA_UPDATED);
    }

    protected override void OnFrame()
    {
        foreach (var key in Enum.GetValues<Keys>())
            if (Input.JustPressed(key)) isPlayerInControl = true;
        if (isPlayerInControl) HandleInput();
        else Demonstrate();

        FrameUpdateVariables.SpeedUp(speed - FrameUpdateVariables.Speed);
        foreach (var it in Moving)
        {
            float wrapDistance = it.Name == "Road" ? 8 : 160, z = it.LocalPosition.Z - FrameUpdateVariables.Displacement;
            it.LocalPosition = it.LocalPosition with { Z = z < (it.Name == "Road" ? -8 : -20) ? z + wrapDistance : z };
        }
        Ride();
    }

    void HandleInput()
    {
        speed = Math.Clamp(speed + (Input.IsDown(Keys.W) ? 6 : Input.IsDown(Keys.S) ? -9 : 0) * Time.Delta, 0, MaxSpeed);
        if (Input.JustPressed(Keys.Left)) ChangeLane(-1);
        if (Input.JustPressed(Keys.Right)) ChangeLane(1);
        if (Input.JustPressed(Keys.Up) || Input.JustPressed(Keys.Space)) Jump();
        if (Input.JustPressed(Keys.Return)) horse.TriggerCollision();
        if (Input.JustPressed(Keys.Alt)) ToggleFlight();
        isSliding = Input.IsDown(Keys.Down);
        if (Input.JustPressed(Keys.A)) SwitchHorse(-1);
        if (Input.JustPressed(Keys.D)) SwitchHorse(1);
        if (Input.JustPressed(Keys.Shift)) { armour = armour == 3 ? -1 : armour + 1; Equip(); }
        if (Input.JustPressed(Keys.Ctrl)) { dirt = (dirt + 1) % 3; Equip(); }
    }

    // Stand, trot, gallop, lanes, jump, slide, hit, flight; then starts again with the next horse in other armor.
    void Demonstrate()
    {
        float previousTime = demoTime;
        demoTime += Time.Delta;
        bool At(float time) => previousTime < time && demoTime >= time;
        speed = demoTime < 1.5f ? 0 : Maths.Towards(speed, demoTime < 4 ? 6 : demoTime > 21 ? 0 : 14, Time.Delta * 6);
        if (At(7)) ChangeLane(1);
        if (At(8)) ChangeLane(-1);
        if (At(9)) Jump();
        isSliding = demoTime is > 10.6f and < 12;
        if (At(13)) horse.TriggerCollision();
        if (At(15) || At(20)) ToggleFlight();
        if (!At(24)) return;
        demoTime = 0;
        armour = armour == 3 ? -1 : armour + 1;
        dirt = (dirt + 1) % 3;
        SwitchHorse(1);
    }

    void ChangeLane(int side)
    {
        int newLane = Math.Clamp(lane + side, -1, 1);
        if (newLane == lane) return;
        (laneStartX, laneProgress, lane) = (anchor.LocalPosition.X, 0, newLane);
        horse.TriggerLaneChange(newLane * LaneWidth - laneStartX);
    }

    void Jump()
    {
        if (jumpProgress >= 0 || isFlying) return;
        jumpProgress = 0;
        horse.TriggerJumpStart();
    }

    void ToggleFlight()
    {
        isFlying = !isFlying;
        var wings = horse.GetCharacterComponent<CharacterWings>()!;
        if (isFlying) { horse.StartFlight(); wings.Enable(true); wings.SetWingAlpha(1); }
        else horse.EndFlight();
    }

    void Ride()
    {
        float height = 0;
        if (jumpProgress >= 0)
        {
            jumpProgress += Time.Delta / horse.JumpTime;
            height = JumpHeight * 4 * jumpProgress * (1 - jumpProgress);
            if (jumpProgress >= 1) { jumpProgress = -1; height = 0; horse.TriggerJumpLand(); }
        }
        laneProgress = MathF.Min(1, laneProgress + Time.Delta / horse.LaneChangeTime);
        horse.IsChangingLanes = laneProgress < 1;
        flightOffset = Maths.Towards(flightOffset, isFlying ? FlightHeight : 0, Time.Delta * 2);
        if (flightOffset == 0 && !isFlying) horse.GetCharacterComponent<CharacterWings>()!.Enable(false);
        horse.FlightOffset = flightOffset;
        anchor.LocalPosition = V(Maths.Lerp(laneStartX, lane * LaneWidth, SmoothStep(0, 1, laneProgress)), MathF.Max(0, height) + flightOffset, 0);
        horse.UpdateBehaviour(lane * LaneWidth, isSliding, jumpProgress >= 0);
        horse.GetCharacterComponent<CharacterBrushTrail>()!.UpdateBrushEffect(speed / MaxSpeed, speed > 13);
        Camera.Node.Position = V(anchor.LocalPosition.X * 0.6f + (speed < 1 ? 4 : 0.4f), 3.1f + flightOffset * 0.6f, speed < 1 ? -4.5f : -7.2f);
        Camera.Node.LookAt(V(anchor.LocalPosition.X * 0.8f, 1.5f + flightOffset * 0.8f, 1));
    }

    protected override void OnLateFrame()
    {
        horse.LateUpdateBehaviour();
        // the shadow stays on the ground
        if (horse.Node.Find<HorseShadow>() is { } shadow) shadow.Ground = Node;
    }
}
