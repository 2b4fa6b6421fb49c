namespace Velmora.Tests.Engine;

public class ParticleTests
{
    static Particles Fountain()
    {
        var it = new Node("Fountain").Add<Particles>();
        it.EmissionRate = 60;
        it.Lifetime = 1;
        it.StartSpeed = 1;
        return it;
    }

    [Fact]
    public void Stopping_only_ends_the_emission()
    {
        using var game = Headless.Start();
        var it = Fountain();
        game.Seconds(2);
        Assert.InRange(it.Count, 58, 62);
        it.Stop();
        Assert.False(it.IsPlaying);
        Assert.True(it.IsAlive);
        game.Seconds(1.1f);
        Assert.False(it.IsAlive);
        it.Play();
        game.Seconds(0.5f);
        it.Pause();
        int count = it.Count;
        game.Seconds(3);
        Assert.True(it.IsPlaying);
        Assert.Equal(count, it.Count);
    }

    [Fact]
    public void A_burst_comes_once_per_loop()
    {
        using var game = Headless.Start();
        var it = Fountain();
        it.EmissionRate = 0;
        it.Lifetime = 100;
        it.Duration = 1;
        it.Bursts = [(0, 5, 5), (0.5f, 3, 3)];
        game.Seconds(0.25f);
        Assert.Equal(5, it.Count);
        game.Seconds(0.5f);
        Assert.Equal(8, it.Count);
        game.Seconds(2);
        Assert.Equal(24, it.Count);
    }

    [Fact]
    public void A_burst_can_be_repeated_while_its_last_particles_still_fly()
    {
        using var game = Headless.Start();
        var it = Fountain();
        (it.EmissionRate, it.Loops, it.Duration, it.Bursts) = (0, false, 0.1f, [(0, 5, 5)]);
        game.Seconds(0.5f);
        it.Play();
        game.Seconds(0.1f);
        Assert.Equal(10, it.Count);
    }

    [Fact]
    public void Live_particles_can_be_modified()
    {
        using var game = Headless.Start();
        var it = Fountain();
        (it.EmissionRate, it.StartSpeed) = (0, 0);
        it.Emit(3);
        foreach (ref var p in it.Live) p.Velocity = new(60, 0, 0);
        var before = it.Live[0].Position;
        game.Frame();
        Assert.Equal(1, it.Live[0].Position.X - before.X, 3);
    }
}
