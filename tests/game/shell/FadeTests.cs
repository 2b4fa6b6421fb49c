using Engine;
using VelMora.Extensions;

namespace Velmora.Tests.Game;

public sealed class FadeTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly MeshRenderer panel = Panel("Panel"), twin = Panel("Twin");
    readonly Pulse runner = new Node("Runner").Add<Pulse>();      // any component can run a fade
    int done;

    public void Dispose() => game.Dispose();

    static MeshRenderer Panel(string name)
    {
        var it = new Node(name).Add<MeshRenderer>();
        it.SharedMaterial = new(Shader.Find("sprite")!);
        return it;
    }

    float Alpha => panel.Material.GetColor("_Color").A;

    [Fact]
    public void A_fade_starts_from_the_current_colors_and_ends_exactly()
    {
        var fade = FadeExtensions.FadeRenderer([panel, panel, null, twin], 0.25f, 1, () => done++);
        panel.Material.Set("_Color", new Color(1, 0.5f, 0, 0.75f));      // changed after the call, but before the fade starts
        runner.Run(fade);
        Assert.Equal(0.75f, Alpha);
        game.Seconds(0.5f);
        Assert.InRange(Alpha, 0.48f, 0.52f);
        Time.Slow(runner, 0);
        game.Frame(30);
        Assert.InRange(Alpha, 0.48f, 0.52f);
        Time.Slow(runner, 1);
        game.Seconds(0.6f);
        Assert.Equal(new Color(1, 0.5f, 0, 0.25f), panel.Material.GetColor("_Color"));
        Assert.Equal((0.25f, 1), (twin.Material.GetColor("_Color").A, done));
    }

    [Fact]
    public void Without_time_or_targets_a_fade_is_over_at_once()
    {
        runner.Run(FadeExtensions.FadeInRenderer([panel], 0, () => done++));
        Assert.Equal((1, 1), (Alpha, done));
        runner.Run(FadeExtensions.FadeRenderer([], 0, 5, () => done++));
        runner.Run(FadeExtensions.FadeVorelSprite(null, 5, 0, () => done++));
        Assert.Equal(3, done);
        runner.Run(FadeExtensions.FadeRenderer((Renderer?)null, 0, 5, () => done++));      // a single missing target does not call back
        Assert.Equal(3, done);
    }

    [Fact]
    public void A_screen_may_close_while_it_fades()
    {
        runner.Run(FadeExtensions.FadeRenderer([panel, twin], 0, 0.5f, () => done++));
        game.Frame(3);
        EngineObject.Destroy(twin.Node);
        game.Seconds(0.6f);
        Assert.Equal((0, 1), (Alpha, done));
    }
}
