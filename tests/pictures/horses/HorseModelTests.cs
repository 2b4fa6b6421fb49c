using System.Numerics;
using Engine;
using Velmora.Stage;

namespace Velmora.Tests.Pictures;

public class HorseModelTests
{
    public static TheoryData<string, Detail, int, int> Budgets
    {
        get
        {
            var all = new TheoryData<string, Detail, int, int>();
            foreach (var horse in Herd.All) all.Add(horse.Id, Detail.Ride, 8000, 10000);
            foreach (string id in new[] { "OAKHEART", "ORCHID" })      // the most and the fewest triangles
            {
                all.Add(id, Detail.Menu, 12000, 17000);
                all.Add(id, Detail.Stable, 16000, 22000);
            }
            return all;
        }
    }

    [Theory, MemberData(nameof(Budgets), DisableDiscoveryEnumeration = true)]
    public void Horses_keep_to_their_triangle_budget_and_have_valid_vertices(string id, Detail detail, int min, int max)
    {
        var horse = new HorseModel(Herd.Get(id), detail).Make();
        Assert.True(horse.TriangleCount >= min && horse.TriangleCount <= max,
            $"{id} {detail.Name}: {horse.TriangleCount} (skin {horse.BodyMesh.TriangleCount}, mane {horse.Mane.TriangleCount}, tail {horse.Tail.TriangleCount}, tuft {horse.Forelock.TriangleCount})");
        foreach (var part in new[] { horse.BodyMesh, horse.Mane, horse.Tail, horse.Forelock })
            foreach (var vertex in part.Vertices)
            {
                Assert.True(float.IsFinite(vertex.Position.Length()) && MathF.Abs(vertex.Normal.Length() - 1) < 0.01f,
                    $"{id}: {vertex.Position} has the normal {vertex.Normal}");
                Assert.Equal(1, Vector4.Dot(vertex.Skin.Weights, Vector4.One), 2);
            }
    }

    [Fact]
    public void Every_horse_template_works_and_plays_all_animations()
    {
        using var game = Headless.Start(options => options.Stage = [new HorseTemplates()]);
        foreach (string form in new[] { "InGame", "MainMenu" })
            foreach (var horse in form == "InGame" ? Herd.All : Herd.All[..1])
            {
                var node = EngineObject.Copy(Resources.Load<Node>($"Prefabs/Characters/{form}/{horse.Asset}{form}")!);
                var behaviour = node.Get<CharacterBehaviour>()!;
                var data = new CharacterData { m_HeadArmour = new(eArmourId.eEnhancement.HEART, true), m_CleanlinessBody = 0.5f };
                data.Initialize(horse.Id);
                behaviour.Initialize(horse.Id, data);
                Assert.True(node.FindChild("Root/HEART Head")!.Active, $"{horse.Id} does not wear its armour");
                var animator = node.Get<Animator>()!;
                foreach (string state in form == "InGame" ? new[] { "Jump", "Slide", "Lane", "Fly", "Stumble", "Run" } : ["RearUp", "Move"])
                {
                    animator.Play(state);
                    game.Frame(4);
                    var hoof = node.FindChild("Root")!.FindAll<Node>().First(it => it.Name == "Bip001 L Hand").Position;
                    Assert.True(hoof.Length() is > 0.1f and < 3, $"{horse.Id} {state}: a hoof at {hoof}");
                }
                EngineObject.Destroy(node);
                game.Frame();
            }
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void No_horse_gallops_over_a_bush()
    {
        using var game = Headless.Start(options => options.Stage = [new HorseTemplates(), new HarmlessTemplates(), new TrackMaterials()]);
        var bush = EngineObject.Copy(Resources.Load<Node>(PathItemGenerator.DEFAULT_LOADING_PATH + "NonLethal")!);
        float top = bush.Find<BoxCollider>(true)!.Bounds.Max.Y;
        foreach (var horse in Herd.All)
        {
            var node = EngineObject.Copy(Resources.Load<Node>($"Prefabs/Characters/InGame/{horse.Asset}InGame")!);
            var data = new CharacterData();
            data.Initialize(horse.Id);
            node.Get<CharacterBehaviour>()!.Initialize(horse.Id, data);
            node.Get<Animator>()!.Set("Speed", 12);
            game.Frame(60);
            for (int i = 0; i < 40; i++)
            {
                game.Frame();
                Assert.InRange(node.Find<BoxCollider>(true)!.Bounds.Min.Y, 0.1f, top);
            }
        }
    }

    /// A horse that rears by itself makes no sound.
    [Theory, InlineData("MainMenu", "RearUp"), InlineData("Stable", "Overjoyed")]
    public void Its_mouth_opens_to_call_and_not_to_rear(string form, string rearingState)
    {
        using var game = Headless.Start(options => options.Stage = [new HorseTemplates()]);
        var node = EngineObject.Copy(Resources.Load<Node>($"Prefabs/Characters/{form}/Lily{form}")!);
        var jaw = node.FindChild("Root")!.FindAll<Node>().First(it => it.Name == Bone.Names[Bone.Jaw]);
        game.Frame();
        var shut = jaw.LocalRotation;
        node.Get<Animator>()!.Play(rearingState);
        Assert.InRange(Widest(), 0, 0.01f);
        if (node.Get<MainMenuCharacterBehaviour>() is { } chosen) chosen.MoveForward(false);         // it calls as it steps forward
        else node.Get<CharacterBehaviour>()!.Greet();
        Assert.InRange(Widest(), 0.1f, 0.4f);

        float Widest()
        {
            float widest = 0;
            for (int i = 0; i < 40; i++)
            {
                game.Seconds(0.05f);
                widest = MathF.Max(widest, 2 * MathF.Acos(MathF.Min(1, MathF.Abs(Quaternion.Dot(jaw.LocalRotation, shut)))));
            }
            return widest;
        }
    }

    /// The hair of one horse shares a material, but two copies of the horse do not.
    [Fact]
    public void Copies_of_a_horse_have_their_own_dust()
    {
        using var game = Headless.Start(options => options.Stage = [new HorseTemplates()]);
        var (clean, dusty) = (CreateHorse(1), CreateHorse(0));
        Assert.Equal((0f, 1f), (Dust(clean), Dust(dusty)));

        Node CreateHorse(float cleanliness)
        {
            var node = EngineObject.Copy(Resources.Load<Node>("Prefabs/Characters/InGame/RoseInGame")!);
            var data = new CharacterData { m_CleanlinessHead = cleanliness };
            data.Initialize("ROSE");
            node.Get<CharacterBehaviour>()!.Initialize("ROSE", data);
            return node;
        }
        float Dust(Node horse) => horse.FindAll<Hair>().Select(it => it.Node.Get<Renderer>()!.SharedMaterial!)
            .Distinct().Single().GetFloat(CharacterDirtControllerComponent.SHADER_DIRT);
    }
}
