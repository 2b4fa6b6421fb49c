using Engine;
using Velmora.Stage;

namespace Velmora.Tests.Pictures;

public class StrawTests
{
    /// Straw hangs anywhere in the mane, but not in front of an eye.
    [Theory, InlineData("Lily"), InlineData("Rose"), InlineData("Violet")]
    public void No_straw_hangs_over_a_face(string horse)
    {
        using var game = Headless.Start(options => (options.Stage, options.FixedStep) = ([new HorseTemplates()], 1 / 60.0));
        var node = EngineObject.Copy(Resources.Load<Node>(string.Format(CharacterBehaviour.RESOURCE_PATH_FORMAT, CharacterBehaviour.IN_GAME_ID, horse))!);
        var data = new CharacterData();
        data.Initialize(horse.ToUpperInvariant());
        node.Get<CharacterBehaviour>()!.Initialize(horse.ToUpperInvariant(), data);
        game.Frame(2);
        var straw = new Node("Straw", node) { Active = false };
        straw.Add<Particles>().PlaysAtStart = false;
        var bit = straw.Add<GroomingDebrisTrigger>();
        foreach (var hair in node.FindAll<CharacterHairComponent>(includeInactive: true)) _ = new VertexParticleHandler(hair, bit, 600, 0, null);
        var bits = node.FindAll<GroomingDebrisTrigger>().Where(it => it != bit).Select(it => it.Node.Position).ToArray();
        var head = node.FindChild("Root")!.FindAll<Node>().First(it => it.Name == "Bip001 Head").Position;
        Assert.True(bits.Length > 300, $"only {bits.Length} bits");
        Assert.DoesNotContain(bits, at => at.Z > head.Z + 0.2f && MathF.Abs(at.Y - head.Y) < 0.3f);
    }
}
