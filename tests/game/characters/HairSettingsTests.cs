using Engine;
using Vorel.Json;

namespace Velmora.Tests.Game;

public sealed class HairSettingsTests : IDisposable
{
    const string File = """
        { "Lily": { "Lilly_Hair": {
            "MaxDistanceModifier": 0.5, "Coefficients": [[0.1, 0.4], [7], ["0.2", "0.8"], [0, 1], [0, 1], [0, 1], [0, 1]], "Damping": "0.25", "UseGravity": false,
            "CapsuleColliders": [
                { "Bone": "Neck", "ColliderCenter": [0, "0.5", 0], "ColliderRadius": 0.2, "ColliderHeight": 1.5, "ColliderDirection": 1 },
                { "Bone": "Neck", "ColliderCenter": [0, 0.501, 0], "ColliderRadius": 0.2 },
                { "Bone": "Neck", "ColliderRadius": 0.203 }, { "Bone": "Tail" } ] } }, "Odd": 5 }
        """;

    readonly Headless game = Headless.Start(options => options.Stage = [new Settings()]);
    readonly Node horse = new("LilyInGameSetup(Clone)"), neck, mane;

    sealed class Settings : StageModule
    {
        public override void Register(AssetRegistry registry) => registry.AddAsset(CharacterHairManager.RESOURCES_FILE_PATH, () => new TextAsset(File));
    }

    public HairSettingsTests()
    {
        var body = new Node("Root", horse);
        neck = new Node("Bip001 Neck", body);
        mane = new Node("Lilly_Hair", body);
        mane.Add<SkinRenderer>().Mesh = Mesh.Quad;
    }

    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData(false, 0.2f, 0.1f), InlineData(true, 0.06f, 0.03f)]
    public void The_distance_modifier_applies_when_built_and_again_in_play(bool isStable, float built, float played)
    {
        if (isStable) horse.Name = "LilyStable";
        CharacterHair hair = isStable ? horse.Add<StableCharacterHair>() : horse.Add<InGameCharacterHair>();
        hair.EditorSetup();
        var cloth = mane.Get<Hair>()!;
        Assert.False(cloth.Enabled);
        // the invalid entry is skipped
        Assert.Equal([(built, 0.1f), (built * 2, 0.2f)], cloth.Coefficients.Take(2).Select(it => (MathF.Round(it.maxDistance, 5), it.maxDepth)));
        Assert.Equal(3, cloth.Coefficients.Length);      // a quad has four vertices
        Assert.Equal((0.25f, false), (cloth.Damping, cloth.HasGravity));

        hair.Initialize(true);
        Assert.Equal(played, cloth.Coefficients[0].maxDistance, 5);
        Assert.True(cloth.Enabled);

        game.Frame();
        Vorel.Pausing.PauseManager.Instance.Pause();
        Assert.Equal(1, cloth.Damping);
        Vorel.Pausing.PauseManager.Instance.Resume();
        Assert.Equal(0.25f, cloth.Damping);
    }

    [Fact]
    public void Colliders_are_shared_when_they_are_alike()
    {
        horse.Add<InGameCharacterHair>().EditorSetup();
        var capsules = mane.Get<Hair>()!.Capsules;
        Assert.Equal(3, capsules.Length);
        Assert.Same(capsules[0], capsules[1]);
        Assert.Equal(2, neck.FindAll<CapsuleCollider>().Length);
        Assert.Equal(1.5f, capsules[2].Height);      // values that an entry lacks are taken from the previous one
    }

    [Fact]
    public void The_wind_comes_from_ahead_and_needs_a_ride()
    {
        var hair = horse.Add<InGameCharacterHair>();
        hair.EditorSetup();
        hair.Initialize(true);
        hair.UpdateMovement();
        Assert.True(float.IsFinite(mane.Get<Hair>()!.Wind.Length()));
        FrameUpdateVariables.InitializeSpeeds(10, 10);
        hair.UpdateMovement();
        Assert.InRange(hair.WindOrigin.Y, 11, 13);
        Assert.InRange(hair.WindOrigin.Z, 48, 52);
    }

    [Fact]
    public void The_slowest_machines_do_not_simulate_hair()
    {
        Prefs.Set("ANDROID_QUALITY", 0);
        var hair = horse.Add<InGameCharacterHair>();
        hair.EditorSetup();
        hair.Initialize(true);
        game.Frame();
        Assert.Null(mane.Get<Hair>());
        Assert.Null(mane.Get<CharacterHairComponent>());
        hair.UpdateMovement();
    }

    [Fact]
    public void Colliders_are_written_as_they_are_read()
    {
        var pair = new CharacterHairComponent.sSphereColliderPairValues
            { m_Bone01 = "Head", m_ColliderCenter01 = new(0, 0.5f, -1), m_Bone02 = "Neck", m_ColliderRadius02 = 0.25f };
        var copy = new CharacterHairComponent.sSphereColliderPairValues();
        copy.Deserialize(pair.Serialize().ToJson().HashtableFromJson());
        Assert.Equal(pair, copy);
    }
}
