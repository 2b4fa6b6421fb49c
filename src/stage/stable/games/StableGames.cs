using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>Brushing, feeding, and the embers that reward them.</summary>
sealed class StableGames
{
    public readonly BrushGameController Brush;
    public readonly FoodGameController Food;
    public readonly EmberMiniGameController Embers;
    public readonly CharacterHairGroomingController Grooming;

    public StableGames(Node scene, Shelf shelf, StableHappinessMeterController mood, Camera camera, Node horse)
    {
        Embers = MakeEmbers(new Node("Embers", scene) { LocalPosition = V(0, 0, -60) });
        Grooming = MakeGrooming(horse, camera);
        var bounds = new Node("Bounds", scene) { LocalPosition = V(0, 0, 0) }.Add<FlatCollider>();
        bounds.Size = new(900, 700);
        bounds.Offset = new(0, 10);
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
        Ui.Sprite(Food.m_GodRayAnchor, "Picture", "Rays", atlas: RideAtlas.Path).Node.LocalScale = V(0.72f, 0.72f, 1);
        Food.m_GodRayAnchor.Active = false;
        (Food.m_CrunchyFoodSFX, Food.m_SoftFoodSFX) = (Sounds.Effect("Stable_EatCrunchy"), Sounds.Effect("Stable_EatSoft"));
        Food.m_RefusalSFX = Sounds.Effect("Horse_Snort");
        Food.m_ChracterFullEnergyJingle = Sounds.Music("VlM_Jingle_FullEnergy");

        (shelf.Brushes.m_BrushGameController, shelf.Brushes.m_BrushLocation) = (Brush, start);
        (shelf.Food.m_FoodController, shelf.Food.m_FoodDefaultLocation) = (Food, fruitStart);

        T Make<T>(string name, Node begin) where T : StableTouchableGameController, new()
        {
            var it = new Node(name, scene) { LocalPosition = begin.LocalPosition with { Z = StableTouchableGameController.CONTROLLER_DEPTH } }.Add<T>();
            var hand = it.m_Collider = it.Node.Add<FlatCollider>();
            hand.Size = new(170, 150);
            it.Node.Add<FocusableItem>().IsDraggable = true;
            it.m_SceneBounds = bounds;
            it.m_HappinessMeter = mood;
            it.m_EmberMiniGameController = Embers;
            it.m_CharacterCamera = camera;
            it.m_ReturnToTrayBoxColliders = [shelf.Area];
            it.m_SpawnLocation = begin;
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
        it.m_DebrisTrigger = new Node("Sweep", it.m_TouchPoint).Add<SphereCollider>();
        ((SphereCollider)it.m_DebrisTrigger).Radius = 0.3f;
        var straw = new Node("Straw", horse);
        var bits = straw.Add<Particles>();
        bits.PlaysAtStart = false;
        bits.InWorldSpace = false;
        bits.EmissionRate = 0;
        bits.Lifetime = ParticleValue.Between(1.2f, 1.8f);
        bits.Gravity = 0.25f;
        bits.MaxParticles = 6;
        bits.EmissionShape = Particles.Shape.Sphere;
        bits.Radius = 0.012f;                                           // in the hair, not beside it
        bits.StartSpeed = 0.05f;
        bits.StartSize = ParticleValue.Between(0.07f, 0.13f);
        (bits.StartAngle, bits.Spin) = (ParticleValue.Between(0, 360), ParticleValue.Between(-160, 160));
        bits.Tint(0xE0A840, 0xFFE9A0);
        bits.Fade(0.8f);
        bits.SharedMaterial = BrushTrails.MakeMaterial("Feather", false);
        it.m_DebrisParticles = straw.Add<GroomingDebrisTrigger>();
        straw.Active = false;
        return it;
    }

    static EmberMiniGameController MakeEmbers(Node root)
    {
        var it = root.Add<EmberMiniGameController>();
        it.m_EmberAnchor = new Node("Anchor", root);
        it.m_StartPosEmbers = new Node("Home", it.m_EmberAnchor) { LocalPosition = V(40, -60, 0) };
        (it.m_LeftPosBox, it.m_RightPosBox) = (Corner("Left", -330, 0), Corner("Right", 400, 0));
        (it.m_BottomPosBox, it.m_TopPosBox) = (Corner("Bottom", 0, -160), Corner("Top", 0, 214));
        it.m_BlockedAreas = [Keep("Face", 185, 150, 460, 200), Keep("Neck", 130, 15, 560, 90), Keep("Wheel", -330, -90, 360, 300)];   // of the largest horse
        it.m_GameTimeLimit = 6;
        it.m_Ember = Ember(it.m_EmberAnchor);
        it.m_IPhoneEmberScale = V(1.25f, 1.25f, 1);                  // larger for a small screen, without hiding the happy horse
        it.m_PulseHint = StableGuide.Pulse(root, "EmberHint");
        it.m_ParticleCollect = Sparkles.Burst(root, "Arrives", "Glint", 0xFFB040, 0xFFF6C0, 14, 18, 170, 0.6f);
        it.m_CollectSFX = Sounds.All("Stable_EmberTap");
        return it;

        FlatCollider Keep(string name, float x, float y, float width, float height)
        {
            var place = Corner(name, x, y).Add<FlatCollider>();
            place.Size = new(width, height);
            return place;
        }

        Node Corner(string name, float x, float y) => new(name, root) { LocalPosition = V(x, y, 0) };
    }

    static MiniGameEmber Ember(Node home)
    {
        var node = new Node("Ember", home);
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
        node.Active = false;
        return it;
    }
}
