using System.Collections;
using System.Diagnostics;
using Xunit.Abstractions;

namespace Velmora.Tests.Engine;

// A steady frame allocates nothing and is cheap.
public sealed class SpeedTests(ITestOutputHelper output) : IDisposable
{
    readonly Headless game = Headless.Start();
    public void Dispose() => game.Dispose();

    /// In milliseconds. A busy machine can only slow it down, so the best of several attempts counts.
    double Fastest(Action work, double enough)
    {
        double best = double.MaxValue;
        for (int i = 0; i < 20 && best > enough; i++)
        {
            var watch = Stopwatch.StartNew();
            work();
            best = Math.Min(best, watch.Elapsed.TotalMilliseconds);
        }
        output.WriteLine($"{best:0.000} ms");
        return best;
    }

    sealed class Idle : Component { protected override void OnFrame() { } }

    sealed class Walker : Component
    {
        IEnumerator Forever() { while (true) yield return null; }
        protected override void OnFirstFrame() => Run(Forever());
        protected override void OnFrame() => Node.Rotate(new(0, 90 * Time.Delta, 0));
        protected override void OnContact(Collider mine, Collider other) { }
    }

    [Fact]
    public void A_busy_world_allocates_nothing()
    {
        var gallop = new AnimationClip("Gallop", 0.5f, true);
        for (int i = 0; i < 40; i++) gallop.Rotate($"Bone{i}", (0, default), (0.25f, new(30, 0, 0)), (0.5f, default));
        var machine = new StateMachine().AddFloat("Speed").AddState("Run", gallop);
        for (int horse = 0; horse < 4; horse++)
        {
            var root = new Node("horse");
            root.Add<KinematicBody>();
            root.Add<Walker>();
            root.Add<Animator>().StateMachine = machine;
            for (int i = 0; i < 40; i++) new Node($"Bone{i}", root) { LocalPosition = new(i, 0, 0) };
            root.Children[3].Add<BoxCollider>();
            Tween.Rotate(root, new(0, 360, 0), 1).Repeat(-1);
        }
        for (int i = 0; i < 400; i++) new Node("item") { Position = new(i % 40, 0, i / 40) }.Add<BoxCollider>().Size = new(0.3f);
        game.Frame(200);
        long before = GC.GetAllocatedBytesForCurrentThread();
        game.Frame(600);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void Empty_frame_hooks_cost_next_to_nothing()
    {
        for (int i = 0; i < 5000; i++) new Node().Add<Idle>();
        game.Frame(300);
        Assert.InRange(Fastest(() => game.Frame(), enough: 1), 0, 1);
    }

    sealed class Loaded : Component
    {
        [Stored] public int A = 1, B = 2, C = 3;
        [Stored] public Node? Target;
        [Stored] public List<CopyTests.Entry> Entries = [.. Enumerable.Range(0, 5).Select(i => new CopyTests.Entry { Number = i })];
    }

    [Fact]
    public void Copies_are_quick_enough_for_the_ride()
    {
        var root = new Node("root") { Active = false };
        for (int i = 0; i < 100; i++) new Node("child", root).Add<Loaded>().Target = root;
        for (int i = 0; i < 50; i++) EngineObject.Destroy(EngineObject.Copy(root));
        game.Frame();
        Assert.InRange(Fastest(() => EngineObject.Destroy(EngineObject.Copy(root)), enough: 20), 0, 20);              // 100 nodes with 500 records
    }
}
