using System.Xml.Linq;
using Engine;
using Vorel.Flow;
using Vorel.Sprites;
using Vorel.UI.Components;
using Vorel.UI.Components.Text;

namespace Velmora.Tests.Pictures;

/// <summary>Textures, texts, paths, sounds, materials and meshes are requested by name. This test finds names that do not exist.</summary>
public class NamesTests
{
    static readonly string[] languages = ["EN", "DE", "ES", "FR"];

    readonly SortedSet<string> errors = [];
    Dictionary<string, HashSet<string>> texts = [];
    HashSet<string> actionKeys = [];

    [Fact]
    public void Every_name_on_every_screen_is_known()
    {
        using var game = WholeGame.Start();
        game.Until(() => FlowManager.Current is { Views.Count: > 0 }, 60);
        var flow = FlowManager.Instance;
        ActionNode[] actions = [.. flow.FlowActions.Values, .. flow.Views.Values.SelectMany(view => view.Actions.Values)];
        actionKeys = [.. actions.Select(action => action.Key!)];
        texts = languages.ToDictionary(language => language,
            language => XDocument.Parse(Resources.Load<TextAsset>($"XML/LocalizedStrings/{language}/strings")!.Text)
            .Descendants("Key").Select(key => key.Value).ToHashSet());

        var all = texts.Values.SelectMany(keys => keys).ToHashSet();
        foreach (string language in languages) errors.UnionWith(all.Except(texts[language]).Select(key => $"{language} lacks {key}"));
        foreach (var action in actions)
            if (action.View != null && !flow.Views.ContainsKey(action.View)) errors.Add($"Flow.xml, {action.Key}: no view is called {action.View}");
        var scenes = AssetRegistry.Current.SceneList.Select(scene => scene.name).ToHashSet();
        foreach (var (key, view) in flow.Views)
        {
            if (view.Name != null && !scenes.Contains(view.Name)) errors.Add($"Flow.xml, {key}: no scene is called {view.Name}");
            if (view.DefaultAction != null && !actionKeys.Contains(view.DefaultAction)) errors.Add($"Flow.xml, {key}: no action is called {view.DefaultAction}");
        }

        foreach (string path in AssetRegistry.Current.Paths.ToArray())
            if (AssetRegistry.Current.FactoriesOf(path).Any(maker => maker.Type == typeof(Node)) && Resources.Load<Node>(path) is { } template)
                CheckNames(path, template);
        foreach (string name in scenes)
        {
            if (name == "Initialization" || name.StartsWith("Trial") || name.EndsWith("Trial")) continue;
            Scenes.LoadNow(name);
            if (Node.FindByName(name) is not { } root) continue;
            CheckNames(name, root);
            EngineObject.DestroyNow(root);
        }
        CheckSoundFiles();
        errors.UnionWith(game.Errors);                                                    // sounds, materials, meshes; flow attributes
        Assert.True(errors.Count == 0, string.Join("\n", errors));
    }

    // Each sound has a line in the table, and a scene or template that names it.
    // Music is requested by place, and so is everything that starts with VlM_ or VRL_.
    void CheckSoundFiles()
    {
        using var table = new StreamReader(typeof(NamesTests).Assembly.GetManifestResourceStream("effects.tsv")!);
        string[] lines = [.. table.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries).Skip(1).Select(line => line.Split('\t')[0])];
        string[] files = [.. new[] { "Audio/SFX", "Audio/Music" }.SelectMany(folder => Directory.GetFiles(Path.Combine(Host.ContentFolder, folder))
            .Select(file => $"{folder}/{Path.GetFileNameWithoutExtension(file)}"))];
        var named = Resources.GetLoaded<Sound>().Select(sound => "Audio/SFX/" + sound.Name).ToHashSet();
        errors.UnionWith(lines.Except(files).Select(name => name + " was not made"));
        errors.UnionWith(files.Except(lines).Select(name => name + " has no line in effects.tsv"));
        errors.UnionWith(files.Where(name => name.StartsWith("Audio/SFX/") && !name.Contains("/V") && !named.Contains(name))
            .Select(name => name + " is used by no Sound"));
    }

    void CheckNames(string where, Node root)
    {
        foreach (var it in root.FindAll<VorelSprite>(includeInactive: true)) CheckSprite(it, it._currentSprite);
        foreach (var it in root.FindAll<UIButton>(includeInactive: true))
        {
            if (it.Sprite is not { } sprite) continue;
            CheckSprite(sprite, it.ButtonUpSpriteName);
            CheckSprite(sprite, it.ButtonDownSpriteName);
            CheckSprite(sprite, it.ButtonDisableSpriteName);
        }
        foreach (var it in root.FindAll<LocalizedText>(includeInactive: true))
            if (it.LocalizedKey != "")
                errors.UnionWith(languages.Where(language => !texts[language].Contains(it.LocalizedKey))
                    .Select(language => $"{where}, {it.Node.Name}: {language} lacks {it.LocalizedKey}"));
        foreach (var it in root.FindAll<ActionUIButton>(includeInactive: true))
            if (!string.IsNullOrEmpty(it.ActionKey) && !actionKeys.Contains(it.ActionKey)) errors.Add($"{where}, {it.Node.Name}: no action is called {it.ActionKey}");

        void CheckSprite(VorelSprite sprite, string? name)
        {
            if (!string.IsNullOrEmpty(name) && sprite._atlasData is { } atlas && !atlas.Sprites.Contains(name))
                errors.Add($"{where}, {sprite.Node.Name}: {atlas.Name} has no {name}");
        }
    }
}
