using System.Xml.Linq;
using Engine;
using Vorel.Flow;
using Vorel.Sprites;
using Vorel.UI.Components;
using Vorel.UI.Components.Text;

namespace Velmora.Tests.Pictures;

/// <summary>Pictures, texts, ways, sounds, materials and shapes are asked for by name. A name that nobody knows is found here.</summary>
public class NamesTests
{
    static readonly string[] languages = ["EN", "DE", "ES", "FR"];

    readonly SortedSet<string> wrong = [];
    Dictionary<string, HashSet<string>> texts = [];
    HashSet<string> ways = [];

    [Fact]
    public void Every_name_on_every_screen_is_known()
    {
        using var game = WholeGame.Start();
        game.Until(() => FlowManager.Current is { Views.Count: > 0 }, 60);
        var flow = FlowManager.Instance;
        ActionNode[] actions = [.. flow.FlowActions.Values, .. flow.Views.Values.SelectMany(view => view.Actions.Values)];
        ways = [.. actions.Select(action => action.Key!)];
        texts = languages.ToDictionary(language => language,
            language => XDocument.Parse(Resources.Load<TextAsset>($"XML/LocalizedStrings/{language}/strings")!.Text)
            .Descendants("Key").Select(key => key.Value).ToHashSet());

        var all = texts.Values.SelectMany(keys => keys).ToHashSet();
        foreach (string language in languages) wrong.UnionWith(all.Except(texts[language]).Select(key => $"{language} lacks {key}"));
        foreach (var action in actions)
            if (action.View != null && !flow.Views.ContainsKey(action.View)) wrong.Add($"Flow.xml, {action.Key}: no screen is called {action.View}");
        var scenes = Catalogue.Current.SceneList.Select(scene => scene.name).ToHashSet();
        foreach (var (key, view) in flow.Views)
        {
            if (view.Name != null && !scenes.Contains(view.Name)) wrong.Add($"Flow.xml, {key}: no scene is called {view.Name}");
            if (view.DefaultAction != null && !ways.Contains(view.DefaultAction)) wrong.Add($"Flow.xml, {key}: no way is called {view.DefaultAction}");
        }

        foreach (string path in Catalogue.Current.Paths.ToArray())
            if (Catalogue.Current.MakersOf(path).Any(maker => maker.Kind == typeof(Node)) && Resources.Load<Node>(path) is { } template) Look(path, template);
        foreach (string name in scenes)
        {
            if (name == "Initialization" || name.StartsWith("Trial") || name.EndsWith("Trial")) continue;
            Scenes.LoadNow(name);
            if (Node.Named(name) is not { } root) continue;
            Look(name, root);
            EngineObject.DestroyNow(root);
        }
        LookAtRecordings();
        wrong.UnionWith(game.Errors);                                                     // sounds, materials, shapes; attributes of the flow
        Assert.True(wrong.Count == 0, string.Join("\n", wrong));
    }

    // Each has its line in the table, and a scene or template that names it. Music is asked for by its place, and so is what begins with VlM_ or VRL_.
    void LookAtRecordings()
    {
        using var table = new StreamReader(typeof(NamesTests).Assembly.GetManifestResourceStream("effects.tsv")!);
        string[] lines = [.. table.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries).Skip(1).Select(line => line.Split('\t')[0])];
        string[] files = [.. new[] { "Audio/SFX", "Audio/Music" }.SelectMany(folder => Directory.GetFiles(Path.Combine(Host.ContentFolder, folder))
            .Select(file => $"{folder}/{Path.GetFileNameWithoutExtension(file)}"))];
        var named = Resources.Made<Sound>().Select(sound => "Audio/SFX/" + sound.Name).ToHashSet();
        wrong.UnionWith(lines.Except(files).Select(name => name + " was not made"));
        wrong.UnionWith(files.Except(lines).Select(name => name + " has no line in effects.tsv"));
        wrong.UnionWith(files.Where(name => name.StartsWith("Audio/SFX/") && !name.Contains("/V") && !named.Contains(name)).Select(name => name + " is named by nobody"));
    }

    void Look(string where, Node root)
    {
        foreach (var it in root.All<VorelSprite>(inactive: true)) Shown(it, it._currentSprite);
        foreach (var it in root.All<UIButton>(inactive: true))
        {
            if (it.Sprite is not { } sprite) continue;
            Shown(sprite, it.ButtonUpSpriteName);
            Shown(sprite, it.ButtonDownSpriteName);
            Shown(sprite, it.ButtonDisableSpriteName);
        }
        foreach (var it in root.All<LocalizedText>(inactive: true))
            if (it.LocalizedKey != "")
                wrong.UnionWith(languages.Where(language => !texts[language].Contains(it.LocalizedKey))
                    .Select(language => $"{where}, {it.Node.Name}: {language} lacks {it.LocalizedKey}"));
        foreach (var it in root.All<ActionUIButton>(inactive: true))
            if (!string.IsNullOrEmpty(it.ActionKey) && !ways.Contains(it.ActionKey)) wrong.Add($"{where}, {it.Node.Name}: no way is called {it.ActionKey}");

        void Shown(VorelSprite sprite, string? name)
        {
            if (!string.IsNullOrEmpty(name) && sprite._atlasData is { } atlas && !atlas.Sprites.Contains(name))
                wrong.Add($"{where}, {sprite.Node.Name}: {atlas.Name} has no {name}");
        }
    }
}
