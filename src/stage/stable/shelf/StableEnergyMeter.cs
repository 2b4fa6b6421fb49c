namespace Velmora.Stage;

/// <summary>The horse's energy: a bar between an apple and a bolt. The horse's head marks how far it is filled.</summary>
static class StableEnergyMeter
{
    const float Width = StableAtlas.MeterWidth - 10, Height = 34;

    public static StableHappinessMeterController Make(Node scene)
    {
        var root = new Node("HappinessMeter", scene) { LocalPosition = V(0, 314, 0) };
        var it = root.Add<StableHappinessMeterController>();
        var face = it.m_Container = new Node("Face", root);
        it.m_RedOutline = Ui.Sprite(face, "Red", "MoodRed", z: 3, atlas: StableAtlas.Path);
        it.m_MaxOutlineAsset = Ui.Sprite(face, "Glow", "MoodGlow", z: 3, atlas: StableAtlas.Path);
        AddBar(it, face);
        it.m_AppleSprite = Ui.Sprite(face, "Apple", StableHappinessMeterController.INACTIVE_APPLE_SPRITE_ID, -Width / 2 - 7, 3, -3, StableAtlas.Path);
        var bolt = face.Add<EnergyBolt>();
        (bolt.FullBar, bolt.Bolt) = (it.m_MaxMeterAsset!, Ui.Sprite(face, "Bolt", "Bolt", EnergyBolt.BoltX, 0, -1, StableAtlas.Path));
        it.m_HorseHead = new Node("Head", face) { LocalPosition = V(0, 0, -4) };
        it.m_Highlight = Ui.Sprite(it.m_HorseHead, "Halo", "Halo", z: 1).Node;
        it.m_Highlight.LocalScale = V(0.75f, 0.75f, 1);
        var head = it.m_HorseHead.Add<HorseHeadIcon>().Sprite = Ui.Sprite(it.m_HorseHead, "Picture", "Head", atlas: HorseAtlases.AtlasOf(Herd.All[0]));
        TouchFeedback.Make(face, default, 70, head.Node, "Stable_ItemIn").Node.Get<BoxCollider>()!.Size = V(StableAtlas.MeterWidth + 90, 70, 1);

        it.m_ShineElement = Ui.Sprite(face, "Shine", "Shine", -Width / 2, 0, -3, RideAtlas.Path).Node.GetOrAdd<MeshRenderer>();
        it.m_ShineStart = new("ShineStart", face) { LocalPosition = V(-Width / 2 + 30, 0, -3) };
        it.m_ShineEnd = new("ShineEnd", face) { LocalPosition = V(Width / 2 - 30, 0, -3) };
        var words = new Node("Speed", root) { LocalPosition = V(0, -70, -8) };
        it.m_SpeedText = Ui.LocalizedLabel(words, "Text", "SPEED_TEXT", 0, 0, 320, 70, 44, 0xFFF2A0).Node.GetOrAdd<WorldText>();
        it.m_SpeedText.Material.Set("_OutlineWidth", 0.12f);
        it.m_SpeedText.Material.Set("_OutlineColor", ToColor(Hex(0x8A3A5A)));
        it.m_ExclamationMark = Ui.Sprite(face, "Mark", "Mark", -Width / 2 - 60, 0, -3, RideAtlas.Path).Node;
        it.m_ExclamationMark.LocalScale = default;
        it.m_FtuxBouncyScale = RideHud.AddBounce(face, 1.12f);
        it.m_Particles = [Sparkles.Burst(face, "Joy", "Star", 0xFFE06A, 0xFFFFFF, 34, 26, 260)];
        (it.m_MeterFillSFX, it.m_MeterFullSFX) = (Sounds.Effect("Stable_MeterFill"), Sounds.Effect("Stable_MeterFull"));
        (it.m_MeterScaleUpValue, it.m_MeterFilledScaledUpValue) = (V(1.12f, 1.12f, 1), V(1.2f, 1.2f, 1));
        it.m_TextPunchScale = V(0.3f, 0.3f, 0);                     // a larger punch would turn it inside out
        return it;
    }

    /// <summary>The same bar in the popup that sells fruit, with a preview of what it would add.</summary>
    public static PopupHappinessMeterController MakePreview(Node page, float x, float y)
    {
        var root = new Node("PopupMeter", page) { LocalPosition = V(x, y, -2) };
        var it = root.Add<PopupHappinessMeterController>();
        it.m_PredictingMeterAsset = Fill(root, "Promise", -0.5f);
        it.m_PredictingMeterAsset.SharedMaterial!.Tint = new(1, 1, 1, 0.5f);
        it.m_Color = new(1, 1, 1, 0.35f);
        it.m_Speed = 5;
        AddBar(it, root);
        Ui.Sprite(root, "Apple", StableHappinessMeterController.INACTIVE_APPLE_SPRITE_ID, -Width / 2 - 7, 3, -3, StableAtlas.Path);
        Ui.Sprite(root, "Bolt", "Bolt", Width / 2 + 29, 0, -1, StableAtlas.Path);
        return it;
    }

    static void AddBar(HappinessMeterController it, Node face)
    {
        Ui.Sprite(face, "Empty", "MoodEmpty", z: 1, atlas: StableAtlas.Path);
        it.m_NotFullMeterAsset = Fill(face, "Fill", -1);
        it.m_MaxMeterAsset = Ui.Sprite(face, "Full", "MoodFull", z: -1.2f, atlas: StableAtlas.Path).Node;
        Ui.Sprite(face, "Glint", "MoodGlint", 0, 8, -1.6f, StableAtlas.Path);
    }

    static MeshRenderer Fill(Node face, string name, float z)
    {
        var it = Ui.Quad(new(name, face) { LocalPosition = V(0, 0, z), LocalScale = V(Width, Height, 1) }, "Velmora/Filled Bar");
        it.SharedMaterial!.Set("_Aspect", Width / Height);
        return it;
    }
}

/// <summary>Lights the bolt when the bar is full, and moves it aside for the head that has arrived there.</summary>
sealed class EnergyBolt : Component
{
    public const float BoltX = StableAtlas.MeterWidth / 2 + 24;
    const float FullOffset = 34, Speed = 6;

    [Stored] public Node FullBar = null!;
    [Stored] public Vorel.Sprites.VorelSprite Bolt = null!;
    float progress;
    bool isLit;

    protected override void OnFrame()
    {
        if (isLit != FullBar.Active) Bolt.SwitchSprite((isLit = FullBar.Active) ? "BoltLit" : "Bolt");
        float target = isLit ? 1 : 0;
        if (progress == target) return;
        progress = Math.Clamp(progress + (isLit ? Speed : -Speed) * Time.Delta, 0, 1);
        Bolt.Node.LocalPosition = Bolt.Node.LocalPosition with { X = BoltX + FullOffset * SmoothStep(0, 1, progress) };
    }
}

/// <summary>Shows the head of the horse that lives here.</summary>
sealed class HorseHeadIcon : Component
{
    [Stored] public Vorel.Sprites.VorelSprite Sprite = null!;

    public static Breed? BreedOf(StableCharacterBehaviour horse) => Array.Find(Herd.All, it => horse.Node.Name.StartsWith(it.Asset, StringComparison.Ordinal));

    /// <summary>Waits, because the horse is created after the meter.</summary>
    protected override void OnFrame()
    {
        if (Node.FindEverywhere<StableCharacterBehaviour>().FirstOrDefault() is not { } horse) return;
        Enabled = false;
        if (BreedOf(horse) is not { } breed) return;
        Sprite.SwitchCollectionAndSprite(Resources.LoadRequired<Vorel.Sprites.VorelSpriteAtlasData>(HorseAtlases.AtlasOf(breed)), "Head");
    }
}
