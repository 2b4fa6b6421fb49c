using Engine;

namespace Velmora.Tests.Game;

/// Armor, dirt, wings and the trail follow the horse's data.
public sealed class HorsePartsTests : IDisposable
{
    readonly Headless game = Headless.Start(options => options.Stage = [new Pictures()]);
    readonly Node horse = new("StarFlowerInGame"), root;
    readonly CharacterData data = new();

    sealed class Pictures : StageModule
    {
        public override void Register(AssetRegistry registry)
        {
            foreach (string set in new[] { "01", "03" })
                registry.AddAsset($"Textures/CharacterArmour/StarFlower/StarFlowerArmourTex_{set}", () => new Texture(1, 1) { Name = set });
            registry.AddTemplate(CharacterDirtControllerComponent.PARTICLE_PATH, () =>
            {
                var cloud = new Node("Cloud");
                cloud.Add<Particles>().EmissionRate = 10;
                return cloud;
            });
        }
    }

    public HorsePartsTests()
    {
        Assert.NotEmpty(Stage.Herd.All);      // loads the stage and its shaders
        root = new Node("Root", horse);
        foreach (string name in new[] { "Petal Head", "Heart Head", "Heart Legs", "Sash" }) AddRenderer(name);
    }

    public void Dispose() => game.Dispose();

    MeshRenderer AddRenderer(string name)
    {
        var renderer = new Node(name, root).Add<MeshRenderer>();
        renderer.SharedMaterial = new(Shader.Find(CharacterArmourMesh.ARMOUR_SHADER_NAME)!);
        return renderer;
    }

    /// A horse missing from one of them would have no look, or no voice line for its endless ride.
    [Fact]
    public void Every_horse_is_in_every_list()
    {
        var all = eCharacterId.ALL.Select(it => it.Value).Order();
        Assert.Equal(all, Stage.Herd.All.Select(it => it.Id).Order());
        Assert.Equal(all, horse.Add<CarouselVoiceoverEventHandler>().CHARACTER_GENDER_DICTIONARY.Keys.Select(it => it.Value).Order());
    }

    CharacterArmour Armour()
    {
        var components = new Node("Components", horse);
        var armour = components.Add<CharacterArmour>();
        armour.m_ArmourGroups =
        [
            new() { m_Enhancement = eArmourId.eEnhancement.PETAL, m_HeadMeshes = ["Petal Head", "nothing"] },
            new() { m_Enhancement = eArmourId.eEnhancement.POWERUP },
            new() { m_Enhancement = eArmourId.eEnhancement.HEART, m_HeadMeshes = ["Heart Head"], m_LegMeshes = ["Heart Legs"] },
        ];
        armour.m_CharacterArmourDependencies = components.Add<CharacterArmourDependencies>();
        armour.m_CharacterArmourDependencies.m_MeshesWhenNotEquipped = [" sash "];
        armour.EditorSetup(eCharacterId.STAR_FLOWER);
        foreach (var part in components.FindAll<CharacterComponent>()) part.Initialize(eCharacterId.STAR_FLOWER, data);
        return armour;
    }

    void Wear(params eArmourId[] pieces)
    {
        data.EquippedArmours.Clear();
        data.EquippedArmours.AddRange(pieces);
        data.NotifyObservers(CharacterData.EVENT_DATA_UPDATED);
    }

    string Shown() => string.Join(", ", root.Children.Where(it => it.Active).Select(it => it.Name));
    Texture? TextureOf(string piece) => root.FindChild(piece)!.Get<Renderer>()!.SharedMaterial!.GetTexture("_MainTex");

    [Fact]
    public void Exactly_the_worn_pieces_are_visible_with_their_own_texture()
    {
        Armour();
        Assert.Equal("Sash", Shown());
        Wear(eArmourId.STAR_FLOWER_HEART_HEAD, eArmourId.STAR_FLOWER_HEART_LEGS);
        Assert.Equal("Heart Head, Heart Legs", Shown());
        Assert.Equal("03", TextureOf("Heart Head")!.Name);

        // when one piece is taken off, the other piece on the head keeps its texture
        Wear(eArmourId.STAR_FLOWER_PETAL_HEAD);
        Assert.Equal("Petal Head", Shown());
        Assert.Equal("01", TextureOf("Petal Head")!.Name);
        Wear(eArmourId.STAR_FLOWER_EMBER_BODY);      // it has no meshes: shows nothing, and nothing fails
        Assert.Equal("", Shown());
    }

    [Fact]
    public void Armour_fades_out_and_in_from_where_it_was()
    {
        var armour = Armour();
        Wear(eArmourId.STAR_FLOWER_HEART_HEAD);
        var material = root.FindChild("Heart Head")!.Get<Renderer>()!.SharedMaterial!;
        armour.FadeArmours(false, 1, true);
        game.Seconds(0.5f);
        Assert.Equal(CharacterArmourMesh.ARMOUR_FADE_SHADER_NAME, material.Shader.Name);
        Assert.InRange(material.GetFloat("_Ratio"), 0.45f, 0.55f);
        armour.FadeArmours(true, 1, true);
        game.Seconds(0.3f);
        Assert.InRange(material.GetFloat("_Ratio"), 0.75f, 0.85f);
        armour.FadeArmours(false, 1, true);
        game.Seconds(1);
        Assert.Equal("Heart Head, Sash", Shown());
        armour.FadeArmours(true, 1, true);
        game.Seconds(1.1f);
        Assert.Equal("Heart Head", Shown());
        Assert.Equal(CharacterArmourMesh.ARMOUR_SHADER_NAME, material.Shader.Name);
    }

    [Fact]
    public void Dirt_shows_where_the_horse_is_dirty_and_dust_rises_from_a_very_dirty_one()
    {
        var body = AddRenderer("StarFlower");
        body.SharedMaterial = new(Shader.Find("horse")!);
        var hair = AddRenderer("StarFlower_Hair");
        hair.SharedMaterial = new(Shader.Find("horse hair")!);
        var dirt = new Node("Components", horse).Add<CharacterDirtControllerComponent>();
        dirt.m_BodyAnchor = "StarFlower";
        dirt.m_UseDirtClouds = true;
        SetCleanliness(1, 0.5f, 0);
        dirt.Initialize(eCharacterId.STAR_FLOWER, data);
        const float max = 180 / 255f;
        Assert.True(body.Material.GetColor("_Color2").AlmostEquals(new Color(0.5f * max, max, 0, max)));
        Assert.Equal(0, hair.SharedMaterial!.GetFloat("_Dirt"));
        Assert.Null(body.Node.Find<Particles>());

        SetCleanliness(0.1f, 0.1f, 0.1f);
        dirt.Refresh();
        var cloud = body.Node.Find<Particles>()!;
        Assert.Equal((8, true), (cloud.EmissionRate.Max, cloud.IsPlaying));  // three quarters of ten, rounded to even
        SetCleanliness(0.4f, 0.4f, 0.4f);
        dirt.Refresh();
        Assert.False(cloud.IsPlaying);
    }

    void SetCleanliness(float head, float body, float legs)
    {
        (data.m_CleanlinessHead, data.m_CleanlinessBody, data.m_CleanlinessLegs) = (head, body, legs);
        data.Initialize(eCharacterId.STAR_FLOWER);
    }

    [Fact]
    public void Brush_strokes_are_measured_across_the_screen()
    {
        var box = new Node("Box").Add<CharacterChannelDirtController>();
        box.BeginBrush(new(0.1f, 0.1f, 5));
        Assert.Equal(0.15f, box.UpdateBrush(new(0.4f, 0.5f, 0)), 4);
    }

    [Fact]
    public void Wings_start_hidden_and_are_optional()
    {
        horse.Add<CharacterWings>().Initialize(eCharacterId.STAR_FLOWER, data);
        horse.Get<CharacterWings>()!.Enable(true);
        var wings = AddRenderer("Wings");
        var other = horse.Add<CharacterWings>();
        other.Initialize(eCharacterId.STAR_FLOWER, data);
        Assert.False(wings.Node.Active);
        Assert.Equal(0, wings.Material.GetColor("_Color").A);
        other.Enable(true);
        other.SetWingAlpha(0.5f);
        Assert.Equal((true, 0.5f), (wings.Node.Active, wings.Material.GetColor("_Color").A));
    }
}
