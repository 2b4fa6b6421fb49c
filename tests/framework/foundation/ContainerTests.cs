using Engine;
using Vorel.Types;

namespace Velmora.Tests.Framework.Foundation;

public sealed class ContainerTests : IDisposable
{
    readonly Headless game = Headless.Start(it => it.Stage.Add(new Stage()));
    public void Dispose() => game.Dispose();

    public sealed class Numbers : EditableSerializableDictionary<string, int, SerializableKeyValuePair<string, int>>;

    public sealed class Holder : Component
    {
        [Stored] public Numbers Numbers = [];
        [Stored] public Numbers Filled = [];
        [Stored] public StringGameObjectDictionary Nodes = [];
        [Stored] public MinMaxFloat Range = new(1, 2);
    }

    sealed class Stage : StageModule
    {
        public override void Register(AssetRegistry registry) => registry.AddTemplate("Holder", () =>
        {
            var root = new Node("Holder");
            var holder = root.Add<Holder>();
            holder.Numbers["one"] = 1;
            holder.Filled.KeyValuePairList = [new() { Key = "A", Value = 1 }, new() { Key = "B", Value = 2 }, new() { Key = "A", Value = 3 }];
            holder.Nodes.Fill(("child", new Node("Child", root)), ("child", root));
            holder.Range = new(3, 4);
            return root;
        });
    }

    [Fact]
    public void Copied_templates_keep_their_dictionaries()
    {
        var copy = EngineObject.Copy(Resources.Load<Node>("Holder")!);
        var holder = copy.Get<Holder>()!;
        Assert.Equal(1, holder.Numbers["one"]);
        Assert.Equal([new("A", 1), new("B", 2)], holder.Filled);
        Assert.Same(copy.Children[0], holder.Nodes["child"]);
        Assert.Same(copy, holder.Nodes["child1"]);
        Assert.Equal((3f, 4f), (holder.Range.Min, holder.Range.Max));
    }

    [Fact]
    public void Empty_and_duplicate_keys_are_made_unique()
    {
        var table = new StringColorDictionary();
        table.Fill(("", default), ("Sky", default), ("Sky", default), ("Sky2", default), ("Sky", default));
        Assert.Equal(["0", "Sky", "Sky2", "Sky23", "Sky4"], table.Keys);
    }

    [Fact]
    public void Ranges_and_queues_keep_their_bounds()
    {
        Assert.Equal([2, 3, 4], new[] { -1f, 0.5f, 7 }.Select(new MinMaxFloat(2, 4).Lerp));
        var range = new MinMaxInt(1, 3);
        Assert.Equal(1.5f, range.Lerp(0.25f));
        Assert.Equal([1, 2], Enumerable.Range(0, 100).Select(_ => range.GetRandomValue()).Distinct().Order());

        var queue = new FixedSizedQueue<int>(3);
        for (int i = 1; i <= 5; i++) queue.Enqueue(i);
        Assert.Equal([3, 4, 5], queue);
        queue.Limit = 1;
        Assert.Equal([5], queue.ToArray());
        Assert.Equal(4, new FixedSizedQueue<int>([1, 2, 3, 4]).Limit);
    }
}
