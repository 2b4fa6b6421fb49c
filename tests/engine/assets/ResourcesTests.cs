namespace Velmora.Tests.Engine;

public sealed class ResourcesTests
{
    sealed class Stage : StageModule
    {
        public override void Register(Catalogue c)
        {
            c.Scene("Initialization", () => new Node("First").Add<Diary>());
            c.Scene("Menu", () => new Node("Menu").Add<Diary>());
            c.Asset("Texts/Hello", () => new TextAsset("hello"));
            c.Asset("Texts/B/World", () => new TextAsset("world"));
            c.Template("Prefabs/Loop", () => Resources.Load<Node>("Prefabs/Loop") ?? new Node("Loop"));
            c.Template("Prefabs/Diary", () => { var node = new Node("D"); node.Add<Diary>(); return node; });
        }
    }

    [Fact]
    public void Paths_lead_to_one_object_each_and_never_outside()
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
        Assert.Equal("D", Resources.Load<Diary>("Prefabs/Diary")!.Node.Name);
        foreach (string path in new[] { "../engine", "/etc/hosts", "Texts/../Texts/Hello", "C:\\x" }) Assert.Null(Resources.Load<TextAsset>(path));
        var soon = Resources.LoadSoon<TextAsset>("Texts/B/World");
        Assert.False(soon.IsOver);
        game.Frame();
        Assert.Equal("world", soon.Result!.Text);
        Assert.NotNull(Resources.Load<Node>("Prefabs/Loop"));
        Assert.Contains("needed to make itself", Assert.Single(game.Errors));
    }

    [Fact]
    public void Who_holds_a_piece_of_a_destroyed_tree_holds_no_more_than_that()
    {
        using var game = Headless.Start(o => o.Stage = [new Stage()]);
        var (piece, other) = Fell();
        game.Frame();
        Resources.UnloadUnused(isCovered: true);
        game.Frame();
        Assert.False(piece.Exists);
        Assert.False(other.TryGetTarget(out _));

        [System.Runtime.CompilerServices.MethodImpl(System.Runtime.CompilerServices.MethodImplOptions.NoInlining)]
        static (Node, WeakReference<Node>) Fell()
        {
            var top = new Node("Top");
            for (int i = 0; i < 40; i++) new Node("Branch", top).Add<Diary>();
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
    public void A_damaged_file_is_read_and_named_once()
    {
        string folder = Directory.CreateTempSubdirectory().FullName;
        File.WriteAllText(Path.Join(folder, "Broken.ttf"), "no font");
        using var game = Headless.Start();
        Catalogue.Current.EnterFiles(folder);
        for (int i = 0; i < 3; i++) Assert.Null(Resources.Load<Font>("Broken"));
        Assert.Contains("Broken.ttf", Assert.Single(game.Errors));
        Directory.Delete(folder, true);
    }

    [Fact]
    public void Scenes_arrive_and_leave_as_a_whole()
    {
        Diary.Lines.Clear();
        using var game = Headless.Start(o => o.Stage = [new Stage()]);
        Assert.Equal("First.created First.enabled", Diary.Take());
        var first = Scenes.Active;
        Scenes.Arrived += scene => Diary.Lines.Add("arrived:" + scene.Name);
        var load = Scenes.Load("Menu");
        Assert.Equal("", Diary.Take());
        game.Frame();
        Assert.True(load.IsOver);
        Assert.Equal("Menu.created Menu.enabled arrived:Menu First.first Menu.first First.frame Menu.frame First.late Menu.late", Diary.Take());
        Assert.Equal((0, "Initialization", first), (first.Index, first.Name, Scenes.Active));
        Scenes.Active = Scenes.Loaded[1];
        var stays = new Node("Stays");
        stays.Persist();
        new Node("Goes");
        var unload = Scenes.Unload(Scenes.Loaded[1]);
        Assert.Same(first, Scenes.Active);
        Assert.True(Node.Named("Goes") != null);
        game.Frame();
        Assert.True(unload.IsOver && Node.Named("Goes") == null && Node.Named("Menu") == null && stays != null);
        Assert.Single(Scenes.Loaded);
    }

    static readonly List<string> moments = [];
    [At(Moment.AfterFirstScene)] static void After() => moments.Add("after");
    [At(Moment.FirstSceneBuilt)] static void Built() => moments.Add("built" + Diary.Lines.Count + (Node.Named("First") != null));
    [At(Moment.BeforeFirstScene, 2)] static void Before() => moments.Add("before2");
    [At(Moment.BeforeFirstScene, 1)] static void Earlier() => moments.Add("before1");

    [Fact]
    public void The_start_goes_through_its_moments()
    {
        Diary.Lines.Clear();
        moments.Clear();
        using var game = Headless.Start(o => o.Stage = [new Stage()]);
        Assert.Equal("before1 before2 built0True after", string.Join(" ", moments));
    }
}
