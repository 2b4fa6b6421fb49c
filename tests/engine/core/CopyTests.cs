namespace Velmora.Tests.Engine;

// What a copy includes, what it leaves out, and where its references point.
public sealed class CopyTests : IDisposable
{
    readonly Headless game = Headless.Start();
    public void Dispose() => game.Dispose();

    [Record]
    public class Entry
    {
        public int Number;
        public Node? Target;
        public List<string> Words = [];
    }

    [Record]
    public sealed class Table : IStored
    {
        [Stored] public List<Entry> Entries = [];
        public readonly Dictionary<int, Entry> ByNumber = [];

        public void BeforeStore() => Entries = [.. ByNumber.Values];
        public void AfterLoad()
        {
            ByNumber.Clear();
            foreach (var entry in Entries) ByNumber[entry.Number] = entry;
        }
    }

    public sealed class Holder : Component
    {
        [Stored] public int Number;
        [Stored] public Node? Inside, Outside;
        [Stored] public Holder[] Others = [];
        [Stored] public (string name, Node? node) Pair;
        [Stored] public Table Table = new();
        [Stored] public List<Vector3> Positions = [];
        [Stored] public Color? Tint;
        public int Unstored = 5;
        public readonly Signal Fired = new();
        public int Heard;
        public void Hear() => Heard++;
    }

    sealed class Stage : StageModule
    {
        public override void Register(AssetRegistry registry) => registry.AddTemplate("Prefabs/Holder", () =>
        {
            var root = new Node("Holder");
            var child = new Node("Child", root) { LocalPosition = new(1, 2, 3), Tag = "t", Layer = 4 };
            var holder = root.Add<Holder>();
            var other = child.Add<Holder>();
            holder.Number = 7;
            holder.Inside = child;
            holder.Others = [holder, other];
            holder.Pair = ("x", child);
            holder.Table.Entries = [new() { Number = 1, Target = child, Words = ["a"] }, new() { Number = 2 }];
            holder.Positions = [new(1, 1, 1)];
            holder.Tint = new(1, 0, 0);
            holder.Fired.Add(other.Hear);
            other.Enabled = false;
            return root;
        });
    }

    [Fact]
    public void A_copy_has_the_stored_values_and_points_into_itself()
    {
        game.Dispose();
        using var staged = Headless.Start(o => o.Stage = [new Stage()]);
        var template = Resources.Load<Node>("Prefabs/Holder")!;
        Assert.Null(template.Scene);
        var parent = new Node("Parent") { Position = new(10, 0, 0) };
        template.Get<Holder>()!.Outside = parent;

        var copy = EngineObject.Copy(template, parent);
        var (holder, child) = (copy.Get<Holder>()!, copy.Children[0]);
        var other = child.Get<Holder>()!;
        Assert.Equal("Holder(Clone)", copy.Name);
        Assert.Equal((new Vector3(1, 2, 3), "t", 4, false), (child.LocalPosition, child.Tag, child.Layer, other.Enabled));
        Assert.Equal(11, child.Position.X);
        Assert.Equal(7, holder.Number);
        Assert.Same(child, holder.Inside);
        Assert.Same(parent, holder.Outside);
        Assert.Equal([holder, other], holder.Others);
        Assert.Same(child, holder.Pair.node);
        Assert.Equal(new Color(1, 0, 0), holder.Tint);
        Assert.Same(child, holder.Table.ByNumber[1].Target);
        Assert.NotSame(template.Get<Holder>()!.Table.ByNumber[1].Words, holder.Table.ByNumber[1].Words);

        // Copies keep stored listeners but no runtime state, and so do copies of copies.
        holder.Fired.Add(holder.Hear);
        holder.Unstored = 9;
        holder.Positions.Add(default);
        holder.Fired.Fire();
        Assert.Equal((1, 1), (holder.Heard, other.Heard));
        var second = EngineObject.Copy(holder);
        second.Fired.Fire();
        Assert.Equal((0, 1, 1), (second.Heard, second.Node.Children[0].Get<Holder>()!.Heard, other.Heard));
        Assert.Equal((5, 2), (second.Unstored, second.Positions.Count));
        Assert.Single(template.Get<Holder>()!.Positions);
    }

    sealed class Careless : StageModule
    {
        public override void Register(AssetRegistry registry) => registry.AddTemplate("Careless", () =>
        {
            var root = new Node("Careless");
            var holder = root.Add<Holder>();
            holder.Unstored = 6;
            holder.Fired.Add(() => holder.Number++);
            return root;
        });
    }

    [Fact]
    public void A_template_that_cannot_be_copied_completely_is_reported()
    {
        game.Dispose();
        using var staged = Headless.Start(o => o.Stage = [new Careless()]);
        Resources.Load<Node>("Careless");
        Assert.Contains(staged.Errors, error => error.Contains("Holder.Unstored is set but not [Stored]"));
        Assert.Contains(staged.Errors, error => error.Contains("closure"));
        Assert.Equal(2, staged.Errors.Count);
    }

    [Fact]
    public void The_engines_components_keep_their_properties()
    {
        var node = new Node("a");
        var box = node.Add<BoxCollider>();
        (box.Size, box.IsTrigger) = (new(2, 3, 4), true);
        var material = new Material(Shader.Find("unlit")!);
        var renderer = node.Add<MeshRenderer>();
        (renderer.Mesh, renderer.SharedMaterial) = (Mesh.Quad, material);
        Assert.NotSame(material, renderer.Material);
        var copy = EngineObject.Copy(node);
        Assert.Equal((new Vector3(2, 3, 4), true), (copy.Get<BoxCollider>()!.Size, copy.Get<BoxCollider>()!.IsTrigger));
        Assert.Same(Mesh.Quad, copy.Get<MeshRenderer>()!.Mesh);
        Assert.Same(material, copy.Get<MeshRenderer>()!.SharedMaterial);
    }

    public sealed class Settings : DataAsset
    {
        [Stored] public int Number = 1;
        [Stored] public List<int> Numbers = [];
        public string Hooks = "";
        protected override void OnCreated() => Hooks += "c";
        protected override void OnEnabled() => Hooks += "e";
        protected override void OnDisabled() => Hooks += "d";
        protected override void OnDestroyed() => Hooks += "x";
    }

    [Fact]
    public void Data_assets_are_copied_and_have_hooks()
    {
        var settings = DataAsset.Make<Settings>();
        settings.Numbers.Add(3);
        var copy = EngineObject.Copy(settings);
        copy.Numbers.Add(4);
        Assert.Equal(("ce", "ce", 1), (settings.Hooks, copy.Hooks, settings.Numbers.Count));
        EngineObject.Destroy(copy);
        Assert.True(copy is not { Exists: true } && copy!.Hooks == "cedx");
    }
}
