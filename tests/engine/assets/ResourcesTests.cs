namespace Velmora.Tests.Engine;

public sealed class ResourcesTests
{
    sealed class Stage : StageModule
    {
        public override void Register(AssetRegistry registry)
        {
            registry.AddScene("Initialization", () => new Node("First").Add<LifecycleLog>());
            registry.AddScene("Menu", () => new Node("Menu").Add<LifecycleLog>());
            registry.AddAsset("Texts/Hello", () => new TextAsset("hello"));
            registry.AddAsset("Texts/B/World", () => new TextAsset("world"));
            registry.AddTemplate("Prefabs/Loop", () => Resources.Load<Node>("Prefabs/Loop") ?? new Node("Loop"));
            registry.AddTemplate("Prefabs/Diary", () => { var node = new Node("D"); node.Add<LifecycleLog>(); return node; });
        }
    }

    [Fact]
    public void Each_path_loads_one_object_and_none_leads_out_of_the_content_folder()
    {
        using var game = Headless.Start(o => o.Stage = [new Stage()]);
        var text = Resources.Load<TextAsset>("Texts/Hello")!;
        Assert.Equal(("hello", "Hello"), (text.Text, text.Name));
        Assert.Same(text, Resources.Load<TextAsset>("Texts/Hello.json"));
        Resources.Unload(text);
        Assert.Same(text, Resources.Load<TextAsset>("Texts/Hello"));
        Assert.Null(Resources.Load<TextAsset>("texts/hello"));
        Assert.Null(Resources.Load<Node>("Texts/Hello"));
        Assert.Equal(["hello", "world"], Resources.LoadAll<TextAsset>("Texts/").Select(it => it.Text));
        Assert.Equal("D", Resources.Load<LifecycleLog>("Prefabs/Diary")!.Node.Name);
        foreach (string path in new[] { "../engine", "/etc/hosts", "Texts/../Texts/Hello", "C:\\x" }) Assert.Null(Resources.Load<TextAsset>(path));
        var soon = Resources.LoadAsync<TextAsset>("Texts/B/World");
        Assert.False(soon.IsOver);
        game.Frame();
        Assert.Equal("world", soon.Result!.Text);
        Assert.NotNull(Resources.Load<Node>("Prefabs/Loop"));
        Assert.Contains("depends on itself", Assert.Single(game.Errors));
    }

    [Fact]
    public void A_reference_to_one_destroyed_node_does_not_keep_its_tree_alive()
    {
        using var game = Headless.Start(o => o.Stage = [new Stage()]);
        var (child, other) = CreateAndDestroyTree();
        game.Frame();
        Resources.UnloadUnused(isCovered: true);
        game.Frame();
        Assert.False(child.Exists);
        Assert.False(other.TryGetTarget(out _));

        [System.Runtime.CompilerServices.MethodImpl(System.Runtime.CompilerServices.MethodImplOptions.NoInlining)]
        static (Node, WeakReference<Node>) CreateAndDestroyTree()
        {
            var top = new Node("Top");
            for (int i = 0; i < 40; i++) new Node("Branch", top).Add<LifecycleLog>();
            EngineObject.Destroy(top);
            return (top.Children[0], new(top.Children[1]));
        }
    }

    [Fact]
    public void The_games_files_are_text_assets()
    {
        using var game = Headless.Start();
        var all = Resources.LoadAll<TextAsset>("Configs");
        Assert.NotEmpty(all);
        Assert.StartsWith("{", all[0].Text.TrimStart());
    }

    [Fact]
    public void A_damaged_file_is_read_and_logged_once()
    {
        string folder = Directory.CreateTempSubdirectory().FullName;
        File.WriteAllText(Path.Join(folder, "Broken.ttf"), "no font");
        using var game = Headless.Start();
        AssetRegistry.Current.AddFiles(folder);
        for (int i = 0; i < 3; i++) Assert.Null(Resources.Load<Font>("Broken"));
        Assert.Contains("Broken.ttf", Assert.Single(game.Errors));
        Directory.Delete(folder, true);
    }

    [Fact]
    public void Scenes_load_and_unload_as_a_whole()
    {
        LifecycleLog.Lines.Clear();
        using var game = Headless.Start(o => o.Stage = [new Stage()]);
        Assert.Equal("First.created First.enabled", LifecycleLog.Take());
        var first = Scenes.Active;
        Scenes.SceneLoaded += scene => LifecycleLog.Lines.Add("arrived:" + scene.Name);
        var load = Scenes.Load("Menu");
        Assert.Equal("", LifecycleLog.Take());
        game.Frame();
        Assert.True(load.IsOver);
        Assert.Equal("Menu.created Menu.enabled arrived:Menu First.first Menu.first First.frame Menu.frame First.late Menu.late", LifecycleLog.Take());
        Assert.Equal((0, "Initialization", first), (first.Index, first.Name, Scenes.Active));
        Scenes.Active = Scenes.Loaded[1];
        var stays = new Node("Stays");
        stays.Persist();
        new Node("Goes");
        var unload = Scenes.Unload(Scenes.Loaded[1]);
        Assert.Same(first, Scenes.Active);
        Assert.True(Node.FindByName("Goes") != null);
        game.Frame();
        Assert.True(unload.IsOver && Node.FindByName("Goes") == null && Node.FindByName("Menu") == null && stays != null);
        Assert.Single(Scenes.Loaded);
    }

    static readonly List<string> calls = [];
    [Startup(StartupPhase.AfterFirstScene)] static void After() => calls.Add("after");
    [Startup(StartupPhase.FirstSceneBuilt)] static void Built() => calls.Add("built" + LifecycleLog.Lines.Count + (Node.FindByName("First") != null));
    [Startup(StartupPhase.BeforeFirstScene, 2)] static void Before() => calls.Add("before2");
    [Startup(StartupPhase.BeforeFirstScene, 1)] static void Earlier() => calls.Add("before1");

    [Fact]
    public void Startup_methods_run_in_order()
    {
        LifecycleLog.Lines.Clear();
        calls.Clear();
        using var game = Headless.Start(o => o.Stage = [new Stage()]);
        Assert.Equal("before1 before2 built0True after", string.Join(" ", calls));
    }
}
