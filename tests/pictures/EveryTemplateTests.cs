using Engine;
using Vorel.Flow;

namespace Velmora.Tests.Pictures;

/// Everything that the stage offers can be created, copied and shown.
public class EveryTemplateTests(Xunit.Abstractions.ITestOutputHelper output)
{
    [Fact]
    public void Every_template_can_be_made_and_copied()
    {
        using var game = WholeGame.Start();
        game.Until(() => FlowManager.Current is { CurrentView: not null, IsBusy: false }, 60);
        FlowManager.Instance.TriggerAction("GO_TO_GAME_SCENE");                            // some templates look for the ride's camera
        game.Until(() => FlowManager.Instance.CurrentView?.Key == "GAME_SCENE" && !FlowManager.Instance.IsBusy, 60);
        int templateCount = 0, vertexCount = 0;
        List<string> errors = [];
        foreach (string path in AssetRegistry.Current.Paths.ToArray())
        {
            if (!AssetRegistry.Current.FactoriesOf(path).Any(maker => maker.Type == typeof(Node))) continue;
            int before = game.Errors.Count;
            var template = Resources.Load<Node>(path);
            if (template == null) { errors.Add(path + ": null"); continue; }
            templateCount++;
            foreach (var it in template.FindAll<MeshRenderer>(includeInactive: true))
            {
                vertexCount += it.Mesh?.Positions.Length ?? 0;
                if (it.Mesh is { } mesh && mesh.Positions.Concat(mesh.Normals ?? []).Any(v => !float.IsFinite(v.LengthSquared())))
                    errors.Add($"{path}: {it.Node.Name} has a position or normal that is not finite");
            }
            var copy = EngineObject.Copy(template);
            game.Frame(2);
            EngineObject.Destroy(copy);
            game.Frame();
            if (game.Errors.Count > before) errors.Add($"{path}: {game.Errors[before]}");
        }
        output.WriteLine($"{templateCount} templates, {vertexCount} points");
        foreach (string line in errors) output.WriteLine(line[..Math.Min(line.Length, 300)]);
        Assert.Empty(errors);
    }
}
