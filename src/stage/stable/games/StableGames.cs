using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>Brushing, feeding, and the embers that reward them.</summary>
sealed class StableGames
{
    public readonly BrushGameController Brush;
    public readonly FoodGameController Food;
    public readonly EmberMiniGameController Embers;
    public readonly CharacterHairGroomingController Grooming;

    public StableGames(Node scene, Shelf shelf, StableHappinessMeterController meter, Camera camera, Node horse)
    {
        Embers = MakeEmbers(new Node("Embers", scene) { LocalPosition = V(0, 0, -60) });
        Grooming = MakeGrooming(horse, camera);
        var start = new Node("Start", scene) { LocalPosition = V(250, -40, 0) };
        var fruitStart = new Node("FruitStart", scene) { LocalPosition = V(250, 20, 0) };

        Brush = Make<BrushGameController>("BrushGame", start);
        Brush.m_GroomingController = Grooming;
        Brush.m_RevealParticleAnchor = new("Reveal", Brush.Node) { LocalPosition = V(0, 0, -4) };
        Brush.m_FollowParticleAnchor = new("Follow", Brush.Node) { LocalPosition = V(0, -20, 4) };
        Brush.m_BrushSFX = Sounds.Effect("Stable_Brush");
        Brush.m_CleanHorseJingle = Sounds.Music("VlM_Jingle_CleanHorse");
        Brush.m_ParticleSFXStart = Sounds.Effect("Stable_Sparkle_Start");
        Brush.m_ParticleSFXLoop = Sounds.Effect("Stable_Sparkle_Loop");
        Brush.m_ParticleSFXEnd = Sounds.Effect("Stable_Sparkle_End");
        Brush.m_BrushSFXWaitTime = 0.2f;
        Brush.m_MinBrushDistanceToEquip = 900;

        Food = Make<FoodGameController>("FoodGame", fruitStart);
        Food.m_BodyPart = "Bip001 Head";
        Food.m_CharacterAnchor = horse;
        Food.m_MinimumDistance = 220;
        Food.m_TurnSpeed = 18;
        Food.m_SparkleParticleSystem = Sparkles.Burst(scene, "FruitSparkle", "Star", 0xFFE27A, 0xFFFFFF, 16, 20, 230);
        Food.m_GodRayAnchor = new Node("Rays", scene) { LocalPosition = V(0, 0, 8) };
        var rays = Ui.Sprite(Food.m_GodRayAnchor, "Picture", "Rays", atlas: RideAtlas.Path);
        (rays.Node.LocalScale, rays.Color) = (V(1.2f, 1.2f, 1), ToColor(Hex(0xFFB040)));      // longer than the largest fruit, darker than the meadow
        Food.m_GodRayAnchor.Active = false;
        (Food.m_CrunchyFoodSFX, Food.m_SoftFoodSFX) = (Sounds.Effect("Stable_EatCrunchy"), Sounds.Effect("Stable_EatSoft"));
        Food.m_RefusalSFX = Sounds.Effect("Horse_Snort");
        Food.m_ChracterFullEnergyJingle = Sounds.Music("VlM_Jingle_FullEnergy");

        (shelf.Brushes.m_BrushGameController, shelf.Brushes.m_BrushLocation) = (Brush, start);
        (shelf.Food.m_FoodController, shelf.Food.m_FoodDefaultLocation) = (Food, fruitStart);

        T Make<T>(string name, Node spawnLocation) where T : StableTouchableGameController, new()
        {
            var it = new Node(name, scene) { LocalPosition = spawnLocation.LocalPosition with { Z = StableTouchableGameController.CONTROLLER_DEPTH } }.Add<T>();
            var collider = it.m_Collider = it.Node.Add<FlatCollider>();
            collider.Size = new(170, 150);
            it.Node.Add<FocusableItem>().IsDraggable = true;
            it.m_HappinessMeter = meter;
            it.m_EmberMiniGameController = Embers;
            it.m_CharacterCamera = camera;
            it.m_ReturnToTrayBoxColliders = [shelf.ReturnArea];
            it.m_SpawnLocation = spawnLocation;
            it.m_RevealSmokeCloud = Sparkles.Cloud(scene, name + "Cloud", 70);
            (it.m_ItemSnapSFX, it.m_ItemInSFX) = (Sounds.Effect("Stable_ItemSnap"), Sounds.Effect("Stable_ItemIn"));
            return it;
        }
    }

    // Where the finger touches the hair, and the straw that it combs out.
    static CharacterHairGroomingController MakeGrooming(Node horse, Camera camera)
    {
        var it = horse.Add<CharacterHairGroomingController>();
        it.m_CharacterCamera = camera;
        it.m_TouchPoint = new Node("TouchPoint", horse) { LocalPosition = V(0, 1.2f, -0.5f) };
        it.m_ContactPoint = new Node("Comb", it.m_TouchPoint).Add<CapsuleCollider>();
        it.m_ContactPoint.Radius = 0.16f;
        it.m_ContactPoint.Height = 0.6f;
        it.m_DebrisTrigger = new Node("Sweep", it.m_ContactPoint.Node).Add<SphereCollider>();
        ((SphereCollider)it.m_DebrisTrigger).Radius = 0.3f;
        var straw = new Node("Straw", horse);
        var particles = straw.Add<Particles>();
        particles.PlaysAtStart = false;
        particles.InWorldSpace = false;
        particles.EmissionRate = 0;
        particles.Lifetime = ParticleValue.Between(1.2f, 1.8f);
        particles.Gravity = 0.25f;
        particles.MaxParticles = 6;
        particles.EmissionShape = Particles.Shape.Sphere;
        particles.Radius = 0.012f;                                      // in the hair, not beside it
        particles.StartSpeed = 0.05f;
        particles.StartSize = ParticleValue.Between(0.09f, 0.16f);
        (particles.StartAngle, particles.Spin) = (ParticleValue.Between(0, 360), ParticleValue.Between(-160, 160));
        particles.Tint(0x6AA032, 0xFFE9A0);                             // from leaves to straw
        particles.Fade(0.8f);
        particles.SharedMaterial = BrushTrails.MakeMaterial("Feather", false);
        it.m_DebrisParticles = straw.Add<GroomingDebrisTrigger>();
        straw.Active = false;
        return it;
    }

    static EmberMiniGameController MakeEmbers(Node root)
    {
        var it = root.Add<EmberMiniGameController>();
        it.m_EmberAnchor = new Node("Anchor", root);
        it.m_StartPosEmbers = new Node("Home", it.m_EmberAnchor) { LocalPosition = V(40, -60, 0) };
        (it.m_LeftPosBox, it.m_RightPosBox) = (Anchor("Left", -330, 0), Anchor("Right", 400, 0));
        (it.m_BottomPosBox, it.m_TopPosBox) = (Anchor("Bottom", 0, -160), Anchor("Top", 0, 214));
        // face and neck of the largest horse, the wheel, and the word below the meter
        it.m_BlockedAreas = [BlockedArea("Face", 185, 150, 460, 200), BlockedArea("Neck", 130, 15, 560, 90), BlockedArea("Wheel", -330, -90, 360, 300),
            BlockedArea("Speed", 0, 235, 330, 130)];
        it.m_GameTimeLimit = 6;
        it.m_Ember = MakeEmber(it.m_EmberAnchor);
        it.m_IPhoneEmberScale = V(1.25f, 1.25f, 1);                  // larger for a small screen, without hiding the happy horse
        it.m_PulseHint = StableGuide.MakeTapHint(root, "EmberHint");
        it.m_ParticleCollect = Sparkles.Burst(root, "Arrives", "Glint", 0xFFB040, 0xFFF6C0, 14, 18, 170, 0.6f);
        it.m_CollectSFX = Sounds.All("Stable_EmberTap");
        return it;

        FlatCollider BlockedArea(string name, float x, float y, float width, float height)
        {
            var area = Anchor(name, x, y).Add<FlatCollider>();
            area.Size = new(width, height);
            return area;
        }

        Node Anchor(string name, float x, float y) => new(name, root) { LocalPosition = V(x, y, 0) };
    }

    static MiniGameEmber MakeEmber(Node anchor)
    {
        var node = new Node("Ember", anchor);
        var it = node.Add<MiniGameEmber>();
        it.m_MoveSpeed = 900;
        it.m_StartScale = Vector3.One;
        it.m_Button = Ui.Button(node, "Orb", "EmberOrb", atlas: RideAtlas.Path, size: 170);
        it.m_Button.ButtonDownSpriteName = "EmberOrb";
        it.m_Button.ButtonDisableSpriteName = "EmberOrb";
        it.m_Button.MuteSFX = true;
        it.m_Hover = node.Add<Hover>();
        it.m_Hover.m_VerticalFloatDistance = 12;
        it.m_Hover.m_HorizontalFloatDistance = 5;
        it.m_Hover.m_RevertToInitialPositionOnStop = false;
        it.m_ParticleTrails = [Sparkles.Stream(new Node("Trail", node) { LocalPosition = V(0, 0, 3) }, "Glint", 0xFF9A2A, 0xFFF2A8, 20, 40, 20, true)];
        it.m_ParticleTap = [Sparkles.Burst(node, "Tapped", "Star", 0xFFC040, 0xFFFFE0, 14, 20, 260, 0.6f)];
        var ring = it.m_EmberCircle = Ripples.Make(new Node("Circle", node) { LocalPosition = V(0, 0, -12) }, 190, 0.45f);
        (ring.InWorldSpace, ring.Bursts) = (true, [(0, 1, 1)]);      // a single one, which stays where the ember was caught
        ring.Tint(0xFFC040, 0xFFC040);
        node.Active = false;
        return it;
    }
}
