namespace Velmora.Tests.Engine;

// Contacts, including those on the way between two frames, and ray casts.
public sealed class ContactTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly Node horse = new("horse");
    readonly List<string> lines = [];

    public ContactTests()
    {
        horse.Add<KinematicBody>();
        horse.Add<ContactLog>().Lines = lines;
        new Node("spine", horse).Add<BoxCollider>().Size = new(1.3f, 1.25f, 0.6f);
    }

    public void Dispose() => game.Dispose();

    sealed class ContactLog : Component
    {
        public List<string> Lines = null!;
        public Action<Collider>? Callback;
        protected override void OnContact(Collider mine, Collider other)
        {
            Lines.Add($"{Node.Name}:{mine.Name}+{other.Name}");
            Callback?.Invoke(other);
        }
        protected override void OnContactEnd(Collider mine, Collider other) =>
            Lines.Add($"{Node.Name}:{mine.Name}-{(other is not { Exists: true } ? "gone" : other.Name)}");
    }

    Node Item(string name, Vector3 position)
    {
        var item = new Node(name) { Position = position };
        item.Add<BoxCollider>().Size = new(0.5f);
        return item;
    }

    [Fact]
    public void A_fast_horse_misses_nothing_on_its_way()
    {
        var late = Item("late", new(0, 0, 2.2f));
        late.Add<ContactLog>().Lines = lines;
        Item("early", new(0, 0, 1.4f));
        Item("aside", new(2, 0, 1.4f));
        game.Frame();
        Assert.Empty(lines);
        horse.Position = new(0, 0, 5);
        game.Frame();
        Assert.Equal("horse:spine+early horse:spine+late late:late+spine", string.Join(" ", lines));
        lines.Clear();
        game.Frame();
        Assert.Equal("horse:spine-late late:late-spine horse:spine-early", string.Join(" ", lines));
    }

    [Fact]
    public void A_ray_hits_a_flattened_box_only_where_it_has_an_area()
    {
        var board = Item("board", default);
        List<Hit> hits = [];
        foreach (var (size, found) in ((Vector3, int)[])[(Vector3.One, 1), (new(1, 1, 0), 1), (new(0, 0, 1), 0), (new(1, 0, 1), 0), (default, 0)])
        {
            board.LocalScale = size;
            CollisionWorld.RayCast(new(new(0.2f, 0.1f, -5), Vector3.UnitZ), -1, hits);
            Assert.Equal(found, hits.Count(it => it.Collider.Node == board));
        }
    }

    [Fact]
    public void A_teleport_hits_nothing()
    {
        Item("a", new(0, 0, 3));
        game.Frame();
        horse.Get<KinematicBody>()!.MarkTeleported();
        horse.Position = new(0, 0, 6);
        game.Frame();
        horse.Position = new(0, 0, -50);
        game.Frame();
        Assert.Empty(lines);
    }

    [Fact]
    public void Enabling_begins_and_disabling_or_destroying_ends_a_contact()
    {
        var item = Item("a", default);
        item.Active = false;
        game.Frame();
        item.Active = true;
        game.Frame(3);
        item.Get<BoxCollider>()!.Enabled = false;
        item.Get<BoxCollider>()!.Enabled = true;
        game.Frame();
        EngineObject.Destroy(item);
        game.Frame(2);
        Assert.Equal("horse:spine+a horse:spine-a horse:spine+a horse:spine-gone", string.Join(" ", lines));
    }

    [Fact]
    public void A_handler_may_remove_the_next_collider_and_bodies_ignore_each_other()
    {
        Node first = Item("a", new(0, 0, 0)), second = Item("b", new(0, 0, 0.1f));
        horse.Get<ContactLog>()!.Callback = other => (other.Node == first ? second : first).Active = false;
        Item("c", default).Add<KinematicBody>();
        game.Frame();
        Assert.Equal("horse:spine+a", string.Join(" ", lines));
    }

    public static TheoryData<Vector3, bool> Positions => new()
    {
        { new(1.4f, 0, 0), true }, { new(1.6f, 0, 0), false }, { new(1.3f, 1.3f, 0), true }, { new(1.45f, 1.45f, 0), false },
    };

    [Theory, MemberData(nameof(Positions))]
    public void Spheres_are_not_tested_as_boxes(Vector3 position, bool touches)
    {
        var (ball, box) = (new Node("ball") { Position = position }.Add<SphereCollider>(), new Node("box").Add<BoxCollider>());
        box.Size = new(2);
        Assert.Equal(touches, RoundedBox.Overlap(ball.WorldShape, box.WorldShape));
        Assert.Equal(touches, RoundedBox.Overlap(box.WorldShape, ball.WorldShape));
    }

    [Fact]
    public void Rays_find_solids_nearest_first_and_fingers_find_flat_ones()
    {
        var hits = new List<Hit>();
        horse.Active = false;
        var mesh = new Node("mesh") { Position = new(0, 0, 9) }.Add<MeshCollider>();
        mesh.Mesh = Mesh.Quad;
        new Node("ball") { Position = new(0, 0, 5), LocalScale = new(2) }.Add<SphereCollider>();
        Item("first", new(0, 0, 2));
        Item("second", new(0, 0, 2));
        var hidden = Item("hidden", new(0, 0, 1));
        hidden.Layer = Layers.IndexOf("Untouchable");
        var capsule = new Node("capsule") { Position = new(0, 1.4f, 7) }.Add<CapsuleCollider>();
        capsule.Height = 3;
        capsule.Radius = 0.5f;
        CollisionWorld.RayCast(new(default, new(0, 0, 2)), Layers.TouchableMask, hits);
        Assert.Equal("first 1.75 second 1.75 ball 4 capsule 6.7 mesh 9",
            string.Join(" ", hits.Select(hit => $"{hit.Collider.Name} {MathF.Round(hit.Distance, 2)}")));

        var flat = new Node("flat") { Position = new(100, 50, 7), LocalAngles = new(0, 0, 90) }.Add<FlatCollider>();
        flat.Size = new(80, 20);
        var corner = new Node("corner").Add<FlatCollider>();
        corner.Polygon = [new(0, 0), new(100, 0), new(0, 100)];
        var found = new List<Collider>();
        foreach (var (point, names) in new[] { (new Vector2(100, 85), "flat"), (new Vector2(135, 50), ""),
            (new Vector2(20, 20), "corner"), (new Vector2(80, 80), "") })
        {
            CollisionWorld.IntersectPoint(point, -1, found);
            Assert.Equal(names, string.Join(" ", found.Select(it => it.Name)));
        }
    }
}
